import { formatMoneyWithCurrency } from "@/model/money/money";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { formatNumber } from "@/model/text/numbers";
import { russianNumber } from "@/model/text/russianNumber";
import { dots } from "@/model/text/texts";
import { parseDateTimeInput } from "@/model/time/dateInput";
import { formatDate } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import type { Line } from "@/ui/Lines";
import { type MaintenanceStatus, maintenanceHint } from "../maintenance";

export const MAINTENANCE_PLAN = {
  /** One shift a day, where the readings tell no rate. */
  DEFAULT_HOURS_PER_DAY: 8,
  READINGS_DAYS: 365,
  /** Between the first and the last reading. */
  MIN_SPAN_DAYS: 14,
  MAX_HOURS_PER_DAY: 24,
  MAX_DAYS: 90,
  MAX_BATCH: 50,
} as const;

const DAY_MS = 86_400_000;

/** A machine whose next maintenance falls due soon. */
export interface MaintenancePlanRow {
  equipment: { id: string; inventoryNumber: string; manufacturer: string; model: string };
  /** YYYY-MM-DD. */
  dueDate: string;
  maintenance: MaintenanceStatus;
  hoursPerDay: number;
  rateSource: string;
  site: { name: string } | null;
  lastReadingAt: string | null;
  /** Kopecks without VAT. */
  expectedCost: number | null;
  openMaintenance: Pick<RequestDetail, "id" | "number"> | null;
}

export function maintenanceBudget(rows: readonly Pick<MaintenancePlanRow, "expectedCost">[]) {
  const known = rows.flatMap(({ expectedCost }) => expectedCost ?? []);
  return {
    count: rows.length,
    total: known.reduce((sum, cost) => sum + cost, 0),
    unknown: rows.length - known.length,
  };
}

/** How fast a machine's engine hours grow, where two readings lie far enough apart to tell. */
export function hoursPerDay(readings: readonly { at: string | Date; hours: number }[]): number | null {
  const inOrder = readings
    .map(({ at, hours }) => ({ time: new Date(at).getTime(), hours }))
    .sort((a, b) => a.time - b.time);
  const [first, last] = [inOrder[0], inOrder.at(-1)];
  if (!first || !last) return null;
  const days = (last.time - first.time) / DAY_MS;
  const growth = last.hours - first.hours;
  if (days < MAINTENANCE_PLAN.MIN_SPAN_DAYS || growth <= 0) return null;
  return Math.min(Math.round((growth / days) * 10) / 10, MAINTENANCE_PLAN.MAX_HOURS_PER_DAY);
}

export function forecastDate(remaining: number, rate: number, from: Date): Date {
  return remaining <= 0 ? from : new Date(from.getTime() + Math.ceil(remaining / rate) * DAY_MS);
}

/** Whole roubles: the sum is an estimate. */
export const roundedAmount = (kopecks: number) =>
  formatMoneyWithCurrency(Math.round(kopecks / 100) * 100).replace(",00", "");

const STATE_TONES = { OVERDUE: "crit", SOON: "warn", OK: "smoke" } as const;

/** A machine of the plan, below its name and day. */
export function planLines(row: MaintenancePlanRow): Line[] {
  const { maintenance, rateSource, site, lastReadingAt, expectedCost, openMaintenance } = row;
  return [
    {
      text: `ТО на ${formatNumber(maintenance.dueAt)} мото·ч — ${maintenanceHint(maintenance)}`,
      tone: STATE_TONES[maintenance.state],
      kind: "secondary",
    },
    {
      text: dots(
        `${russianNumber(row.hoursPerDay, 3)} ч/сут ${rateSource === "READINGS" ? "по показаниям" : "— оценка"}`,
        site?.name ?? "объект неизвестен — создайте заявку вручную",
      ),
      kind: "caption",
    },
    {
      text: lastReadingAt ? `Последний замер ${formatDate(lastReadingAt)}` : "Нет датированных показаний",
      kind: "caption",
    },
    expectedCost !== null && { text: `Ожидаемо ~${roundedAmount(expectedCost)}`, kind: "caption" },
    openMaintenance && { text: `Заявка ${openMaintenance.number} →`, tone: "blazeText" },
  ];
}

/** Ten in the morning of the due day, in the company's time zone. */
export const maintenanceItems = (rows: readonly MaintenancePlanRow[], ids: readonly string[]) =>
  rows
    .filter(({ equipment }) => ids.includes(equipment.id))
    .map(({ equipment, dueDate }) => ({
      equipmentId: equipment.id,
      plannedAt: parseDateTimeInput(`${formatIsoDate(dueDate)} 10:00`),
    }));

export interface CreatedMaintenance {
  created: { number: string }[];
  skipped: { reason: string }[];
}

/** The new requests for these machines, once each has one. */
export function createdFor(
  ids: readonly string[],
  now: readonly MaintenancePlanRow[],
  before: readonly MaintenancePlanRow[] = [],
): CreatedMaintenance | undefined {
  const openOf = (rows: readonly MaintenancePlanRow[], id: string) =>
    rows.find(({ equipment }) => equipment.id === id)?.openMaintenance;
  const created = ids.flatMap((id) => (!openOf(before, id) && openOf(now, id)) || []);
  return created.length === ids.length ? { created, skipped: [] } : undefined;
}

/** Title and text of what the user is told of a creation. */
export function creationNote({ created, skipped }: CreatedMaintenance): [title: string, text: string] {
  const numbers = created.map(({ number }) => number).join(", ");
  const lines = [
    ...(created.length > 0
      ? [`Создано заявок на ТО: ${created.length} (${numbers}). Назначьте инженеров.`]
      : []),
    ...skipped.map(({ reason }) => reason),
  ];
  return [created.length > 0 ? "Готово" : "Не создано", lines.join("\n")];
}
