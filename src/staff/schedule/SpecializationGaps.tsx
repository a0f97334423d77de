/*
 * Shows a button with the number of requests at risk and, once opened, those requests grouped by
 * gap, each leading to its own page. Whether it is open is decided by the parent.
 */
import { router } from "expo-router";
import { Text } from "react-native";
import { requestPath } from "@/model/requests/requestLinks";
import type { SpecializationGap } from "@/model/staff/schedule";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { gapReason, gapTitle } from "./scheduleRules";

/**
 * The component keeps no state: `toggle` asks the parent to flip `isOpen`.
 */
interface Props {
  gaps: readonly SpecializationGap[];
  isOpen: boolean;
  toggle(): void;
}

/** Requests for which no engineer with the right knowledge has time. */
export function SpecializationGaps({ gaps, isOpen, toggle }: Props) {
  const { text } = useTheme();
  // Adds up requests, not gaps: two gaps with 2 and 3 requests show 5.
  const count = gaps.reduce((sum, { requests }) => sum + requests.length, 0);
  // The title of a gap is also its key, so two gaps of one week must differ in day, brand or
  // permits.
  return (
    <>
      <PrimaryButton
        secondary
        title={isOpen ? "Свернуть специализации" : `Загрузка по специализациям · ${count}`}
        onPress={toggle}
      />
      {isOpen && gaps.length === 0 && (
        <Text style={text.secondary}>Заявок с риском назначения на этой неделе нет.</Text>
      )}
      {isOpen &&
        gaps.map((gap) => (
          <Section key={gapTitle(gap)} title={gapTitle(gap)}>
            {gap.requests.map((request) => (
              <GapRequest key={request.id} request={request} />
            ))}
          </Section>
        ))}
    </>
  );
}

function GapRequest({ request }: { request: SpecializationGap["requests"][number] }) {
  const { text } = useTheme();
  return (
    <>
      <PrimaryButton
        secondary
        title={`${request.number} · ${request.title}`}
        onPress={() => router.push(requestPath(request.id))}
      />
      <Text style={text.caption}>{gapReason(request)}</Text>
    </>
  );
}
