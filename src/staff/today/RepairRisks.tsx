/*
 * Loads the repairs at risk by itself and shows each as a button that leads to the request, with
 * the lines from riskLines below it. When the server counts more repairs than it sent, a caption
 * gives both numbers.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { Text } from "react-native";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { repairRisks } from "./todayQueries";
import { riskLines } from "./todayRules";

/** Repairs that will be ready later than planned. */
export function RepairRisks() {
  const { text } = useTheme();
  // Mounting the component is what starts this query, which then repeats every minute. TodayScreen
  // therefore leaves the whole component out for a user who does not get the block.
  const risks = useQuery(repairRisks());
  const total = risks.data?.total;
  // `!total` covers undefined, before the first answer, as well as 0, so neither case draws an
  // empty section. A failed reading goes on, because Loaded below has to offer the retry.
  if (!total && !risks.isError) return null;
  return (
    <Section title={dots("Ремонты под риском", total !== undefined && String(total))}>
      <Loaded of={risks} retry="Повторить загрузку">
        {({ items }) => (
          <Entries of={items}>
            {(risk) => (
              <>
                <PrimaryButton
                  secondary
                  title={`${risk.number} · ${risk.title} · ${risk.equipment}`}
                  onPress={() => router.push(requestPath(risk.id))}
                />
                <Lines of={riskLines(risk)} />
              </>
            )}
          </Entries>
        )}
      </Loaded>
      {risks.data && risks.data.total > risks.data.items.length && (
        <Text style={text.caption}>
          {`Показаны первые ${risks.data.items.length} заявок из ${risks.data.total}`}
        </Text>
      )}
    </Section>
  );
}
