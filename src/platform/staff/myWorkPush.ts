/*
 * Builds the push that sums up an engineer's work over a period. The title counts closed requests,
 * and the body joins hours, the dispatcher's corrections, the rating if there is one, and a
 * pointer to the full view.
 */
import { engineerRatingsText, type RatingSummary } from "@/model/exchange/ratings";
import { plural } from "@/model/text/texts";

interface WorkTotals {
  closed: number;
  /** Acts that the dispatcher corrected, and what he corrected in them. */
  corrected: number;
  correctedHours: number;
  correctedParts: number;
  correctedReport: number;
  /**
   * Written with a decimal comma: 7.5 becomes "7,5".
   */
  hours: number;
}

function correctionsText(totals: WorkTotals): string {
  const { closed, corrected, correctedHours, correctedParts, correctedReport } = totals;
  if (corrected === 0) return "Диспетчер не поправил ни одного акта.";
  // A zero count is falsy and drops out. With 5 closed, 2 corrected and 1 correction of hours, the
  // text is "Поправлено актов: 2 из 5 (нормо-часы — 1)."
  const kinds = [
    correctedHours && `нормо-часы — ${correctedHours}`,
    correctedParts && `запчасти — ${correctedParts}`,
    correctedReport && `отчёт — ${correctedReport}`,
  ].filter(Boolean);
  // Without any kind to name, the brackets go too.
  const details = kinds.length > 0 ? ` (${kinds.join(", ")})` : "";
  return `Поправлено актов: ${corrected} из ${closed}${details}.`;
}

/** Tells an engineer what he closed in a period; nothing when he closed nothing. */
export function myWorkPush(
  period: string,
  totals: WorkTotals,
  rating: RatingSummary | null,
): { title: string; body: string } | null {
  const { closed, hours } = totals;
  if (closed === 0) return null;
  return {
    title: `Итоги: ${period} — ${closed} ${plural(closed, "заявка", "заявки", "заявок")}`,
    body: [
      `Нормо-часы в актах — ${String(hours).replace(".", ",")} ч.`,
      correctionsText(totals),
      ...(rating ? [`${engineerRatingsText(rating)}.`] : []),
      "Подробно — «Профиль» → «Моя работа».",
    ].join(" "),
  };
}
