import { russianNumber } from "@/model/text/russianNumber";
import { plural } from "@/model/text/texts";
import { monthName } from "@/model/time/months";

/** The month before a date's own in UTC, as YYYY-MM. */
export function previousMonth(date: Date): string {
  return new Date(Date.UTC(date.getUTCFullYear(), date.getUTCMonth() - 1)).toISOString().slice(0, 7);
}

/** With ordinary spaces and a comma, as texts outside the app need it. */
const plain = (value: number) => russianNumber(value).replaceAll("\u00A0", " ");

/** 1 235 ₽, 10 тыс. ₽, 12,3 млн ₽ */
export function roughRubles(kopecks: number): string {
  const roubles = Math.round(kopecks / 100);
  if (roubles >= 1_000_000) return `${plain(Math.round(roubles / 100_000) / 10)} млн ₽`;
  return roubles < 10_000 ? `${plain(roubles)} ₽` : `${plain(Math.round(roubles / 1000))} тыс. ₽`;
}

export interface MonthlyReport {
  /** YYYY-MM */
  month: string;
  requests: { created: number; closed: number; onTimePercent: number | null };
  /** In kopecks. */
  costs: { total: number };
  /** In roubles. */
  claims: { compensation: number } | null;
  /** Machines that fail often. */
  trouble: readonly unknown[];
}

/** Tells a company how its month went; nothing when nothing happened. */
export function monthlyReportPush(report: MonthlyReport): { title: string; body: string } | null {
  const { month, requests, costs, claims, trouble } = report;
  const { created, closed, onTimePercent } = requests;
  if (created === 0 && closed === 0 && costs.total === 0) return null;
  const parts = [
    `${created} ${plural(created, "заявка", "заявки", "заявок")}`,
    `закрыто ${closed}`,
    onTimePercent !== null && `${onTimePercent} % в срок`,
    costs.total > 0 && `затраты ${roughRubles(costs.total)}`,
  ];
  const compensation = claims?.compensation ?? 0;
  const machines = plural(trouble.length, "машина", "машины", "машин");
  return {
    title: `Отчёт за ${monthName(month)}`,
    body: [
      parts.filter(Boolean).join(", "),
      compensation > 0 && `По рекламациям возмещено ${roughRubles(Math.round(compensation * 100))}`,
      trouble.length > 0 && `Часто отказывают: ${trouble.length} ${machines}`,
    ]
      .filter(Boolean)
      .join(". "),
  };
}
