/*
 * Holds the rules for parts sent back to a supplier, apart from screens and requests. Some
 * functions turn a shipment into lines, steps and starting texts; others turn typed texts into the
 * fields to send, or null while these are not valid. isChangedSo then compares sent fields with a
 * later shipment, using keptOf to find where each action's fields are kept. The names and actions
 * sent must therefore stay in step with keptOf.
 */
import { round2 } from "@/model/money/rounding";
import type { StockLot } from "@/model/parts/stockLots";
import type { SupplierReturnDispute, SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { numberError, parseDecimal, withComma } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateInput, parseDateInput } from "@/model/time/dateInput";
import { formatDate } from "@/model/time/dates";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";

/**
 * A resolved dispute counts as none for the awaited amount, the steps and the starting texts,
 * which lets a new one be opened after it.
 */
const openDispute = ({ dispute }: SupplierReturnShipment): SupplierReturnDispute | null =>
  dispute && !dispute.resolvedAt ? dispute : null;

export function shipmentLines(shipment: SupplierReturnShipment, unit: string): Line[] {
  const { shipmentNumber, sentAt, sent, accepted } = shipment;
  // What is disputed is not awaited: 10 sent, 7 accepted and 2 in dispute leave 1. The floor of 0
  // matters when more is accepted while a dispute is still open, as 10 - 10 - 2 would give -2.
  const waiting = Math.max(0, round2(sent - accepted - (openDispute(shipment)?.quantity ?? 0)));
  return [
    dots("Отправка поставщику", shipmentNumber ?? "номер не указан", formatDate(sentAt)),
    dots(
      `Отправлено ${formatNumber(sent)}`,
      `принято ${formatNumber(accepted)}`,
      `ждём подтверждения ${formatNumber(waiting)} ${unit}`,
    ),
  ];
}

export function disputeLines({
  quantity,
  dueOn,
  reason,
  resolvedAt,
  resolution,
}: SupplierReturnDispute): Line[] {
  return [
    dots(
      resolvedAt ? "Спор закрыт" : "Спорное количество",
      formatNumber(quantity),
      `срок ${formatDateInput(dueOn)}`,
      reason,
    ),
    !!resolution && dots("Решение", resolution),
  ];
}

export type DisputeAction = "OPEN" | "RESOLVE";

/** What can be done about a discrepancy now. */
export function disputeSteps(shipment: SupplierReturnShipment): { action: DisputeAction; title: string }[] {
  // Refining sends the same OPEN action as a first dispute; just the title differs. RESOLVE
  // doesn't look at the counts, so a dispute can still be closed after everything was accepted.
  const isOpen = openDispute(shipment) !== null;
  return [
    ...(shipment.accepted < shipment.sent
      ? [{ action: "OPEN" as const, title: isOpen ? "Уточнить спор" : "Зафиксировать расхождение" }]
      : []),
    ...(isOpen ? [{ action: "RESOLVE" as const, title: "Закрыть спор" }] : []),
  ];
}

/** What the form of such a step begins with. */
export function disputeTexts(action: DisputeAction, shipment: SupplierReturnShipment) {
  // RESOLVE ignores the open dispute, so its reason starts empty and its quantity is merely sent
  // minus accepted.
  const open = action === "OPEN" ? openDispute(shipment) : null;
  return {
    quantity: withComma(open?.quantity ?? round2(shipment.sent - shipment.accepted)),
    dueOn: open ? formatDateInput(open.dueOn) : "",
    reason: open?.reason ?? "",
  };
}

/** What is wrong with how much the supplier took in, of what was sent to him. */
export const acceptedError = ({ sent }: Pick<SupplierReturnShipment, "sent">, text: string) =>
  numberError(text, { hundredths: true, most: sent });

/** The same for what is disputed. */
export const disputedError = ({ sent }: Pick<SupplierReturnShipment, "sent">, text: string) =>
  numberError(text, { positive: true, hundredths: true, most: sent });

/** The fields to send; nothing while they can't be sent. */
export function disputeFields(
  action: DisputeAction,
  shipment: Pick<SupplierReturnShipment, "sent">,
  { quantity, dueOn: typedDay, reason }: Typed<"quantity" | "dueOn" | "reason">,
): Record<string, string> | null {
  // Both actions need a reason. RESOLVE returns before the day and quantity are parsed, since its
  // form doesn't show them.
  if (tooShort(reason)) return null;
  if (action === "RESOLVE") return { action, reason };
  const dueOn = parseDateInput(typedDay);
  // The limits are checked before parsing, because the parsed number alone wouldn't tell that it
  // exceeds what was sent. It goes out rewritten: "7 900,5" becomes "7900,5".
  const disputed = disputedError(shipment, quantity) ? null : parseDecimal(quantity);
  return disputed !== null && dueOn ? { action, quantity: withComma(disputed), dueOn, reason } : null;
}

/** What the supplier confirms of a shipment; nothing while it can't be sent. */
export function confirmationFields(
  shipment: Pick<SupplierReturnShipment, "sent">,
  { shipmentNumber, accepted: typed }: Typed<"shipmentNumber" | "accepted">,
) {
  // The result is compared with null below, since a plain truth test would take an accepted count
  // of 0 for a missing one.
  const accepted = acceptedError(shipment, typed) ? null : parseDecimal(typed);
  return shipmentNumber.trim() && accepted !== null
    ? { shipmentNumber, accepted: withComma(accepted) }
    : null;
}

/**
 * Searches the returns of all given lots, and gives undefined when none has this operation.
 */
export const shipmentIn = (lots: readonly StockLot[], operationId: string) =>
  lots
    .flatMap(({ supplierReturns = [] }) => supplierReturns)
    .find((shipment) => shipment.operationId === operationId);

/** Whether a shipment has changed since the press, and has what was sent about it. */
export function isChangedSo(
  now: SupplierReturnShipment,
  before: SupplierReturnShipment,
  { action, ...sent }: Readonly<Record<string, string>>,
): boolean {
  // With no fields besides the action, every() below is true for anything, so keptOf itself has to
  // return undefined when such a step hasn't happened.
  const kept = keptOf(now, action);
  // Both halves are needed: a new version may come from another change, and equal fields may have
  // been there before.
  return (
    now.version !== before.version &&
    !!kept &&
    Object.entries(sent).every(([name, text]) => {
      const value = kept[name as never] as string | number | undefined;
      // The type of the kept value decides: a number is compared with the parsed text, so "2,0"
      // equals 2, and anything else with the trimmed text. A field that isn't kept is undefined
      // and fails.
      return typeof value === "number" ? value === parseDecimal(text) : value === text.trim();
    })
  );
}

/** Where a shipment keeps what such a step says, by the names under which it was sent. */
function keptOf(shipment: SupplierReturnShipment, action: string | undefined): object | undefined {
  const { dispute, settlement } = shipment;
  const task = settlement?.followUp;
  // The last entry is taken for the newest, here and for installments, so both lists must run from
  // oldest to newest.
  const moved = settlement?.changes?.at(-1);
  switch (action) {
    case undefined:
      return shipment;
    case "OPEN":
      return dispute;
    case "RESOLVE":
      // The outcome is sent as "reason" but kept as "resolution", and is renamed so that the names
      // match.
      return { reason: dispute?.resolution };
    case "ESCALATE":
      return settlement?.escalation;
    case "RESCHEDULE":
      return { dueOn: moved?.to, reason: moved?.reason };
    case "INSTALLMENT":
      return settlement?.installments?.at(-1);
    case "ASSIGN":
    case "DONE":
      return task;
    case "APPROVE":
      return task?.approvedAt ? task : undefined;
    case "REWORK":
      return { dueOn: task?.dueOn, comment: task?.reworkComment };
    default:
      // PLAN ends up here. A new action whose fields are kept elsewhere needs its own case, or its
      // change won't be recognised.
      return settlement;
  }
}
