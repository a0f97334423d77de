/*
 * Reads the visits proposed to a fleet, for one machine or for all, and shows them in titled
 * groups of cards. The same component serves a machine, the fleet's home and a screen of its own;
 * the two props decide how much it says and what it folds.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { Text } from "react-native";
import { useCan, useSession } from "@/core/session";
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
  const { user } = useSession();
  // Needs both the right and a fleet's account. The query is switched off by the same condition
  // that hides the section.
  const enabled = useCan()("dashboard:read") && user?.companyMode === "FLEET_OWNER";
  // Kept apart from its result, because each card's side is built from this query too.
  const query = fleetWarrantyVisits(user?.fleetBranchName, equipmentId);
  const visits = useQuery({ ...query, enabled });
  if (!enabled) return null;
  // On the fleet's home only what waits for an answer takes room from the sections below.
  const isAmongOthers = !standalone && !equipmentId;
  // Without standalone this is no object, and spreading it below adds nothing.
  const texts = standalone && {
    wait: "Загрузка…",
    failed: "Не удалось загрузить гарантийные выезды.",
    retry: "Повторить",
    empty: "Гарантийных выездов пока нет.",
  };
  // The texts come after empty, so on a screen of its own they replace the null. Among other
  // sections a group folds unless it awaits the fleet or one of its visits has canGrantCrew; a
  // group that only lets the fleet grant a crew therefore stays open.
  return (
    <Loaded of={visits} empty={null} {...texts}>
      {(all) => (
        <Section ofCards title="Гарантийные выезды сервисов">
          {fleetGroups(all).map((group) => (
            <Group
              key={group.title}
              title={`${group.title} · ${group.visits.length}`}
              isFolded={
                isAmongOthers && !group.awaitsFleet && !group.visits.some(({ canGrantCrew }) => canGrantCrew)
              }
            >
              {group.visits.map((visit) => (
                <Section key={visit.requestId} awaits={visit.canAnswer || visit.canAnswerMove}>
                  <VisitCard visit={visit} side={fleetSide(visit.requestId, query)} />
                </Section>
              ))}
            </Group>
          ))}
        </Section>
      )}
    </Loaded>
  );
}

/**
 * Both forms show the same title, count included; only the fold hides the visits.
 */
function Group({ title, isFolded, children }: { title: string; isFolded: boolean; children: ReactNode }) {
  const { text } = useTheme();
  if (isFolded) return <Fold title={title}>{children}</Fold>;
  return (
    <>
      <Text role="heading" style={text.heading}>
        {title}
      </Text>
      {children}
    </>
  );
}
