/*
 * Words a branch's figures for a month at two levels: three short lines for the closed entry, and
 * lines with links to the machines and requests behind them. Both take the same record, so summary
 * and details stay in step.
 */
import { requestPath } from "@/model/requests/requestLinks";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import type { BranchFigures } from "./indicatorRecords";
import { hoursText } from "./indicatorTexts";

export function branchLines(branch: BranchFigures): string[] {
  const { maintenance, completedOnTime, averageClaimHours, downtimeHours } = branch;
  const count = maintenance.length;
  // The check for an empty list avoids dividing 0 by 0. With 7 of 9 done on time the share is 77.8
  // and reads "78 % · 7 из 9".
  const onTime = count
    ? `${Math.round((completedOnTime * 100) / count)} % · ${completedOnTime} из ${count}`
    : "—";
  return [
    `Простой · ${hoursText(downtimeHours)}`,
    `ТО в срок · ${onTime}`,
    `Первый ответ на рекламацию · ${averageClaimHours === null ? "—" : hoursText(averageClaimHours)}`,
  ];
}

/** The machines and requests behind the figures. */
export function branchDetails({ downtime, maintenance, claims }: BranchFigures): Line[][] {
  // One inner array is one block on the screen, in the order of the summary: downtime,
  // maintenance, claims.
  return [
    ...downtime.map(({ equipmentId, label, hours }): Line[] => [
      { text: `${label} · ${hoursText(hours)} простоя`, to: `/equipment/${equipmentId}` },
    ]),
    ...maintenance.map((work): Line[] => [
      { text: `ТО · ${work.number}`, to: requestPath(work.requestId) },
      { text: `${outcome(work)} · срок ${formatDateTime(work.plannedAt)}`, kind: "secondary" },
    ]),
    ...claims.map(({ requestId, number, hours }): Line[] => [
      { text: `Рекламация · ${number} · ${hoursText(hours)} до ответа`, to: requestPath(requestId) },
    ]),
  ];
}

function outcome({ onTime, completedAt }: BranchFigures["maintenance"][number]): string {
  // The flag decides before the completion time is looked at, so that time only separates late
  // work from unfinished work.
  if (onTime) return "В срок";
  return completedAt ? "После срока" : "Не завершено";
}
