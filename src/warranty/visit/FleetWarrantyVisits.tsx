import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { useCan, useSession } from "@/core/session";
import { Entry, endLists } from "@/ui/Entry";
import { Fold } from "@/ui/Fold";
import { Loaded } from "@/ui/Loaded";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { fleetWarrantyVisits } from "../warrantyVisit";
import { VisitCard } from "./VisitCard";
import { fleetGroups } from "./visitRules";
import { fleetSide } from "./visitSides";

interface Props {
  /** Of this machine alone. */
  equipmentId?: string;
  /** On a screen of its own it also says what there is not. */
  standalone?: boolean;
}

/** The visits that services propose to a fleet's machines. */
export function FleetWarrantyVisits({ equipmentId, standalone }: Props) {
  const { text } = useTheme();
  const { user } = useSession();
  const enabled = useCan()("dashboard:read") && user?.companyMode === "FLEET_OWNER";
  const query = fleetWarrantyVisits(user?.fleetBranchName, equipmentId);
  const visits = useQuery({ ...query, enabled });
  if (!enabled) return null;
  // On the fleet's home only what waits for an answer takes room from the sections below.
  const isAmongOthers = !standalone && !equipmentId;
  const texts = standalone && {
    wait: "Загрузка…",
    failed: "Не удалось загрузить гарантийные выезды.",
    retry: "Повторить",
    empty: "Гарантийных выездов пока нет.",
  };
  return (
    <Loaded of={visits} empty={null} {...texts}>
      {(all) => (
        <Section
          title="Гарантийные выезды сервисов"
          awaits={all.some(({ canAnswer, canAnswerMove }) => canAnswer || canAnswerMove)}
        >
          {fleetGroups(all).map((group) => {
            const title = `${group.title} · ${group.visits.length}`;
            const cards = group.visits.map((visit) => (
              <Entry key={visit.requestId}>
                <VisitCard visit={visit} side={fleetSide(visit.requestId, query)} />
              </Entry>
            ));
            if (isAmongOthers && !group.awaitsFleet) {
              return (
                <Fold key={group.title} title={title}>
                  {endLists(cards)}
                </Fold>
              );
            }
            return [
              <Text key={group.title} role="heading" style={text.heading}>
                {title}
              </Text>,
              ...cards,
            ];
          })}
        </Section>
      )}
    </Loaded>
  );
}
