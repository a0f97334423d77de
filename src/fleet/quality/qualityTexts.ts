/*
 * Puts performers and repair checks into words. `checkLists` sorts the checks of a branch into
 * titled lists, `checkLines` describes a single check in one of them, and `replacedText` accounts
 * for the checks that belong to no list.
 */
import { REPAIR_QUALITY_LABELS, type RepairQuality } from "@/model/fleet/fleetCodes";
import { requestPath } from "@/model/requests/requestLinks";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import { repairQualityCounts } from "../repairQuality";
import type { Performer, RepairCheckRow } from "./qualityRecords";

/**
 * Only null means there are no results yet; a share of 0 is a result and is printed as 0%.
 */
export function performerText({ name, checked, repeats, firstPass }: Performer): string {
  const share = firstPass === null ? "нет результатов проверок" : `с первого раза ${firstPass}%`;
  return `${name} · проверено ремонтов ${checked} · повторов ${repeats} · ${share}`;
}

/**
 * A repeated failure has been checked too, so it stands in the first list and the last. One
 * confirmed, one repeated and one pending check give the counts 2, 1 and 1, which add up to more
 * than the three checks.
 */
const LISTS: { title: string; results: readonly RepairQuality[] }[] = [
  { title: "Проверено", results: ["CONFIRMED", "REPEAT"] },
  { title: "Ждёт проверки", results: ["PENDING"] },
  { title: "Повторная поломка", results: ["REPEAT"] },
];

/** The checks of a branch by what they have shown, with the number of each; one check may stand in two lists. */
export const checkLists = (rows: readonly RepairCheckRow[]) =>
  LISTS.map(({ title, results }) => {
    const listed = rows.filter(({ result }) => results.includes(result));
    return { title: `${title} · ${listed.length}`, rows: listed };
  });

/** Checks that count no longer, and have no list. */
export function replacedText(rows: readonly RepairCheckRow[]): string | null {
  const { SUPERSEDED } = repairQualityCounts(rows);
  return SUPERSEDED > 0 ? `Заменено новой проверкой · ${SUPERSEDED}` : null;
}

/**
 * A check without a request leaves null in its place, so the other lines stay as they are.
 */
export function checkLines({ equipmentId, equipment, request, returnedAt, result }: RepairCheckRow): Line[] {
  return [
    { text: equipment, to: `/equipment/${equipmentId}` },
    request && { text: request.number, to: requestPath(request.id) },
    { text: `${formatDateTime(returnedAt)} · ${REPAIR_QUALITY_LABELS[result]}`, kind: "secondary" },
  ];
}
