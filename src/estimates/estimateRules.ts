/*
 * Decides what may happen to an estimate and puts the differences between versions into words. A
 * diff is built first by pairing the lines of two versions, and its result then goes to the text
 * function, which adds names and breakdowns. Everything here is a pure function over its
 * arguments. The record types are imported as types only, because estimateRecords takes runtime
 * values from here and a real import would make a cycle.
 */
import type { Role } from "@/model/company/companies";
import { formatRub } from "@/model/money/roubles";
import { round2 } from "@/model/money/rounding";
import { type CodeOf, codes } from "@/model/text/codes";
import { formatNumber } from "@/model/text/numbers";
import type { AgreementBudget, Estimate, EstimateLine, StoredEstimateLine } from "./estimateRecords";

const statuses = codes({
  SENT: "Ждёт согласования",
  APPROVED: "Согласована",
  REJECTED: "Отклонена",
  REVISED: "Заменена новой",
});
/**
 * These codes also feed the enum of the record schema, so a status added above is accepted there
 * too.
 */
export const ESTIMATE_STATUSES = statuses.codes;
export const ESTIMATE_STATUS_LABELS = statuses.labels;
export type EstimateStatus = CodeOf<typeof ESTIMATE_STATUSES>;

/** A text of blanks says nothing. */
export function estimateBlank(value: unknown): unknown {
  // Runs before the schema's own checks: "  " becomes null and passes as a cleared field, while a
  // value that is no string goes on unchanged for the schema to judge.
  return typeof value === "string" && value.trim() === "" ? null : value;
}

type MaybeAmount = number | null | undefined;

/** Whether the customer wants an estimate before works of this amount. */
export function estimateRequired(amount: MaybeAmount, threshold: MaybeAmount): boolean {
  // Strictly above: an amount equal to the threshold needs no estimate, and neither does a missing
  // amount or threshold. Zero is a real value here, hence the null checks instead of truthiness.
  return amount != null && threshold != null && amount > threshold;
}

/** `limit`: the customer company's, up to which its dispatchers decide. */
export function canApproveEstimate(role: Role, total: number, limit: number | null): boolean {
  if (role === "DISPATCHER") return limit === null || total <= limit;
  return role === "MANAGER" || role === "ADMIN";
}

/** The version that the estimate at `index` came after; the list begins with the newest. */
export function previousEstimate(estimates: readonly Estimate[], index: number): Estimate | undefined {
  const estimate = estimates[index];
  if (!estimate) return undefined;
  const { replacesOptionId, option, external, contractor } = estimate;
  // A named predecessor is looked up in the whole list, not just among the older entries.
  if (replacesOptionId) return estimates.find(({ id }) => id === replacesOptionId);
  if (option) return undefined;
  // Two outside estimates both have a null contractor, so their ids compare as undefined and they
  // follow each other.
  return estimates
    .slice(index + 1)
    .find((older) => !older.option && older.external === external && older.contractor?.id === contractor?.id);
}

interface EstimateVersionDiff {
  added: StoredEstimateLine[];
  removed: StoredEstimateLine[];
  changed: { from: StoredEstimateLine; to: StoredEstimateLine }[];
  /** In roubles, the newer total minus the older one. */
  totalDelta: number;
}

/** Lines that were only moved are the same; those with the same article or name are one changed line. */
export function estimateVersionDiff(
  previous: Pick<Estimate, "lines" | "total">,
  next: Pick<Estimate, "lines" | "total">,
): EstimateVersionDiff {
  // A copy, because matched lines are spliced out of it and the caller's version must stay whole.
  const removed = [...previous.lines];
  // Finds a counterpart and uses it up, so one older line can't answer for two newer ones.
  const take = (isCounterpart: (line: StoredEstimateLine) => boolean) => {
    const place = removed.findIndex(isCounterpart);
    return place < 0 ? undefined : removed.splice(place, 1)[0];
  };
  // Exact matches have to go first. With works of 2 h and 3 h under one name before, and just the
  // 3 h one after, pairing by name at once would report a change from 2 h to 3 h and a removed 3 h
  // line.
  const rest = next.lines.filter((line) => !take((older) => contentOf(older) === contentOf(line)));
  const added: StoredEstimateLine[] = [];
  const changed: EstimateVersionDiff["changed"] = [];
  for (const line of rest) {
    const from = take((older) => identityOf(older) === identityOf(line));
    if (from) changed.push({ from, to: line });
    else added.push(line);
  }
  // What nobody took in either pass is what was removed.
  return { added, removed, changed, totalDelta: round2(next.total - previous.total) };
}

/**
 * A missing article and a null one give the same text. The total is left out, since it follows
 * from the other fields.
 */
function contentOf(line: EstimateLine): string {
  return JSON.stringify(
    line.kind === "WORK"
      ? [line.kind, line.name, line.hours, line.rate]
      : [line.kind, line.name, line.article ?? null, line.quantity, line.unit, line.price],
  );
}

/**
 * A blank article falls back to the name. "РВД-1" and " рвд-1 " both give "PART:рвд-1"; the kind
 * in front keeps a work and a part of one name apart.
 */
function identityOf(line: EstimateLine): string {
  const article = line.kind === "PART" && line.article?.trim();
  return `${line.kind}:${(article || line.name).trim().toLowerCase()}`;
}

/** "3 ч × 1 500 ₽ = 4 500 ₽" */
export function estimateLineBreakdown(line: StoredEstimateLine): string {
  const [amount, price] =
    line.kind === "WORK"
      ? [`${formatNumber(line.hours)} ч`, line.rate]
      : [`${formatNumber(line.quantity)} ${line.unit}`, line.price];
  return `${amount} × ${formatRub(price)} = ${formatRub(line.total)}`;
}

export function estimateChangeLines({ added, removed, changed }: EstimateVersionDiff): string[] {
  const described = (line: StoredEstimateLine) => `${line.name} · ${estimateLineBreakdown(line)}`;
  return [
    ...added.map((line) => `Добавили ${described(line)}`),
    ...removed.map((line) => `Убрали ${described(line)}`),
    ...changed.map(({ from, to }) => {
      const name = from.name === to.name ? to.name : `${from.name} → ${to.name}`;
      return `Изменили ${name} · ${estimateLineBreakdown(from)} → ${estimateLineBreakdown(to)}`;
    }),
  ];
}

/**
 * Below zero the sign is dropped, as the wording already says the limit is exceeded: -1500 reads
 * as 1 500 ₽. Exactly zero still counts as a remainder.
 */
export function estimateAgreementBudgetLabel({ remainingAfter, openUnpriced }: AgreementBudget): string {
  const limit =
    remainingAfter < 0
      ? `Превышение лимита по этой смете: ${formatRub(-remainingAfter)}`
      : `Остаток после согласования: ${formatRub(remainingAfter)}`;
  return openUnpriced > 0 ? `${limit} · открытых заявок без суммы: ${openUnpriced}` : limit;
}
