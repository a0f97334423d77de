import { hasKept } from "@/core/taken";
import type { Question } from "@/device/dialogType";
import { round2 } from "@/model/money/rounding";
import type { StockCustody, StockCustodyInput, StockCustodyRow } from "@/model/parts/requestStockBodies";
import { STOCK_DISCREPANCY_LABELS, type StockCustodyAction } from "@/model/parts/stockCodes";
import { followUpPartKey } from "@/model/requests/followUpRules";
import type { FollowUpVisit } from "@/model/requests/followUpVisits";
import { NOT_BELOW_ZERO, numberError, parseDecimal, readNumber } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";
import { quantityError } from "../quantityError";

/** How a change names the row. */
export const partOf = ({ partId, warehouseId, lotId }: StockCustodyRow) => ({ partId, warehouseId, lotId });

export type PlainAction = Exclude<StockCustodyAction, "CORRECT_ISSUE">;

export const offeredActions = (row: StockCustodyRow): PlainAction[] => [
  ...(row.canIssue ? ["ISSUE" as const] : []),
  ...(row.canReceive ? ["RECEIVE" as const] : []),
  ...(row.canReturn ? ["REQUEST_RETURN" as const] : []),
  ...(row.canAcceptReturn ? ["ACCEPT_RETURN" as const] : []),
];

export function mayMove({ actionLimits }: StockCustodyRow, action: PlainAction, text: string): boolean {
  const quantity = readNumber(text);
  // Nothing typed means all there is.
  if (quantity === null) return true;
  return quantity !== undefined && quantity > 0 && quantity <= (actionLimits?.[action] ?? Infinity);
}

/** What is wrong with a quantity that none of these actions takes. */
export function quantityErrorOf(row: StockCustodyRow, actions: readonly PlainAction[], text: string) {
  const limits = actions.map((action) => row.actionLimits?.[action] ?? Number.POSITIVE_INFINITY);
  return quantityError(text, Math.max(...limits));
}

/** Asked before all goes back: an emptied field may be one that was sent a moment ago. */
export function returnQuestion({ rows }: StockCustody, body: StockCustodyInput): Question | false {
  if (body.action !== "REQUEST_RETURN" || body.quantity !== undefined) return false;
  const row = rows.find((one) => followUpPartKey(one) === followUpPartKey(body));
  const limit = row?.actionLimits?.REQUEST_RETURN;
  const all = limit === undefined ? "" : `: ${formatNumber(limit)} ${row?.unit}`;
  return { title: `Вернуть всё${all}?`, yes: "Вернуть" };
}

export function rowLines(row: StockCustodyRow, isVisit: boolean): Line[] {
  const { name, warehouse, lot, unit, reserved, issued, received, requestedReturn, returned } = row;
  const toIssue = Math.max(0, round2(reserved - issued + returned));
  const { discrepancy } = row;
  return [
    dots(name, warehouse, lot && `партия ${lot}`),
    isVisit && {
      text: `В плане ${formatNumber(reserved)} · осталось выдать ${formatNumber(toIssue)} ${unit}`,
      kind: "secondary",
    },
    {
      text: `${dots(
        `Выдано ${formatNumber(issued)}`,
        `получено ${formatNumber(received)}`,
        `к возврату ${formatNumber(requestedReturn)}`,
        `принято на склад ${formatNumber(returned)}`,
      )} ${unit}`,
      kind: "secondary",
    },
    discrepancy && {
      text: dots(
        STOCK_DISCREPANCY_LABELS[discrepancy.kind],
        `не подтверждено ${formatNumber(discrepancy.pending)} ${unit}`,
        discrepancy.note,
      ),
      tone: "warn",
    },
  ];
}

/** The visits to come, for which the warehouse has parts to prepare. */
export const visitsToPrepare = (requestId: string, visits: readonly FollowUpVisit[]) =>
  visits.filter(
    ({ id, cancelledAt, report, plannedParts }) =>
      id !== requestId && !cancelledAt && !report && !!plannedParts?.length,
  );

type Inspection = NonNullable<StockCustodyInput["inspection"]>;

interface InspectionTexts {
  damaged: string;
  reason: string;
}

export const isDamaged = ({ damaged }: InspectionTexts) => (readNumber(damaged) ?? 0) > 0;

/** Without damage there is nothing to add; damage takes a reason and a photo. */
export function isInspected(typed: InspectionTexts, photoId: string | null): boolean {
  const damaged = readNumber(typed.damaged, { empty: 0 });
  return damaged === 0 || (isDamaged(typed) && !tooShort(typed.reason) && photoId !== null);
}

export function inspectionFrom(typed: InspectionTexts, photoId: string | null): Inspection | undefined {
  const damaged = readNumber(typed.damaged) ?? 0;
  return damaged > 0 && photoId ? { damaged, reason: typed.reason.trim(), photoId } : undefined;
}

/** Less can only come of what is still to be received. */
export const canDispute = ({ canReceive, actionLimits }: StockCustodyRow): boolean =>
  canReceive && !!actionLimits?.RECEIVE;

/** What is wrong with what an engineer says he got of the stated lot: it has to be less than was issued. */
export function receivedError({ actionLimits }: StockCustodyRow, text: string): string | undefined {
  const limit = actionLimits?.RECEIVE ?? 0;
  const isAll = (parseDecimal(text) ?? -1) >= limit;
  return (
    numberError(text, NOT_BELOW_ZERO) ??
    (isAll ? `Меньше ${formatNumber(limit)}. Детали другой партии не считаются` : undefined)
  );
}

/** What he got; null until it can be recorded. */
export function disputedQuantity(row: StockCustodyRow, received: string, note: string): number | null {
  return !tooShort(note) && !receivedError(row, received) ? parseDecimal(received) : null;
}

/** Whether a row has got such an event since the press. */
export function isMovedSo(
  now: StockCustody,
  before: StockCustody | undefined,
  body: StockCustodyInput,
): boolean {
  const eventsIn = (custody: StockCustody | undefined) =>
    custody?.rows.find((row) => followUpPartKey(row) === followUpPartKey(body))?.events ?? [];
  const added = eventsIn(now).slice(eventsIn(before).length);
  return (
    !!before &&
    added.some(
      ({ action, quantity, discrepancy, inspection }) =>
        action === body.action &&
        (body.quantity === undefined || quantity === body.quantity) &&
        hasKept(discrepancy, body.discrepancy ?? {}) &&
        hasKept(inspection, body.inspection ?? {}),
    )
  );
}
