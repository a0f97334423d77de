import { hasKept } from "@/core/taken";
import { readNumber } from "@/model/text/decimals";
import { readDay } from "@/model/time/dateInput";
import { formatDate } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import type { Typed } from "@/ui/formStore";
import { tooShort } from "@/ui/tooShort";
import type { EquipmentHistoryRow } from "../card/historyRecords";
import { engineHoursError } from "../engineHoursError";

type PastRepairTyped = Typed<
  "date" | "type" | "report" | "problem" | "siteId" | "engineHours" | "executor" | "parts"
>;

const REPORT_MIN = 5;

/** The sites where the machine may have been repaired: those of its client, or the company's own. */
export function sitesOfClient<S extends { clientId?: string | null }>(
  sites: readonly S[],
  clientId: string,
): S[] {
  return sites.filter((site) => (site.clientId ?? "") === clientId);
}

/** The chosen site, or the only one there is. */
export const siteInForce = (chosen: string, offered: readonly { id: string }[]): string | undefined =>
  chosen || (offered.length === 1 ? offered[0]?.id : undefined);

export const pastRepairLacks = (typed: PastRepairTyped, offered: readonly { id: string }[]) => [
  !readDay(typed.date) && "дата работ",
  tooShort(typed.report, REPORT_MIN, "что сделано"),
  !siteInForce(typed.siteId, offered) && "объект",
];

/** What is sent, or nothing while the form can't be. */
export function pastRepairBody(typed: PastRepairTyped, offered: readonly { id: string }[]) {
  const date = readDay(typed.date);
  const siteId = siteInForce(typed.siteId, offered);
  const engineHours = readNumber(typed.engineHours);
  if (engineHours === undefined || engineHoursError(typed)) return null;
  if (!date || !siteId || typed.report.trim().length < REPORT_MIN) return null;
  const filled = (text: string) => (text.trim() ? text : undefined);
  return {
    date,
    type: typed.type,
    report: typed.report,
    siteId,
    problem: filled(typed.problem),
    parts: filled(typed.parts),
    executor: filled(typed.executor),
    engineHours: engineHours ?? undefined,
  };
}

export type PastRepairBody = NonNullable<ReturnType<typeof pastRepairBody>>;

/** Whether this is the repair that was sent, as far as the history shows it. */
export const isSaved = (row: EquipmentHistoryRow, { date, type, report, engineHours }: PastRepairBody) =>
  formatDate(row.closedAt ?? row.createdAt) === formatIsoDate(date) &&
  hasKept(row, {
    type,
    engineerReport: report,
    equipmentHoursAtWork: engineHours,
  });
