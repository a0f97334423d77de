import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { useCan, useSession } from "@/core/session";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { warrantyVisit } from "../warrantyVisit";
import { Proposal } from "./Proposal";
import { VisitCard } from "./VisitCard";
import { serviceSide } from "./visitSides";

interface Props {
  /** The request's. */
  id: string;
  plannedAt: string | null;
}

/** Where a service proposes a visit under the maker's warranty, and follows what the others say to it. */
export function ServiceWarrantyVisit({ id, plannedAt }: Props) {
  const { text } = useTheme();
  const { user } = useSession();
  const enabled = useCan()("request:update") && user?.companyMode === "SERVICE_CENTER";
  const { data } = useQuery({ ...warrantyVisit(id), refetchInterval: 30_000, enabled });
  if (!enabled || !data) return null;
  const { visit, canPropose } = data;
  return (
    <Section title="Согласование гарантийного выезда" awaits={visit?.canReviewReport}>
      {/* Proposed anew, it is another visit: what was typed and made for the last one is over. */}
      {visit && <VisitCard key={visit.previousAttempts.length} visit={visit} side={serviceSide(id)} />}
      {canPropose && <Proposal requestId={id} plannedAt={plannedAt} />}
      {!visit && !canPropose && (
        <Text style={text.secondary}>
          Для нового гарантийного выезда укажите заводской номер в карточке машины.
        </Text>
      )}
    </Section>
  );
}
