/*
 * Turns the receipt and return forms of an order into request bodies, and recognizes afterwards
 * whether such a request took effect. For a receipt, cameAs takes the lines still awaited,
 * collects the noted discrepancies through draftsOf and fills untouched quantities from
 * presetCame. A null body means that the form can't be sent yet. After sending, hasArrived and
 * hasGrown compare the order before and after, so the caller has to keep the earlier quote.
 */
import { hasKept } from "@/core/taken";
import type { PickedPhoto } from "@/media/takePhoto";
import { round2 } from "@/model/money/rounding";
import type { PartReceiptInput, PartReturnInput } from "@/model/parts/quoteBodies";
import { RECEIPT_DISCREPANCY_LIMIT, type ReceiptDiscrepancyKind } from "@/model/parts/quoteCodes";
import type { PartOrder, PartOrderLine, PartQuote } from "@/model/parts/quoteRecords";
import { NOT_BELOW_ZERO, numberError, readNumber, withComma } from "@/model/text/decimals";
import type { Typed } from "@/ui/formStore";
import { tooShort } from "@/ui/tooShort";
import { held, outstanding } from "../orderRules";
import { type DiscrepancyDraft, receiptEvidence } from "../receiptEvidence";

/** How many pieces came or go back; a blank field means none. */
export const typedCount = (text = "") =>
  numberError(text, NOT_BELOW_ZERO) ? undefined : readNumber(text, { empty: 0 });

/** The names of a line's fields. */
export const receiptFields = (lineId: string) => ({
  came: `came ${lineId}`,
  lotCode: `lot ${lineId}`,
  kind: `${KIND}${lineId}`,
  quantity: `quantity ${lineId}`,
  reason: `reason ${lineId}`,
});
/**
 * The receiptFields function reads this only when called, by which time the module has loaded.
 * draftsOf finds noted lines by this prefix, so no other field name may begin with it.
 */
const KIND = "kind ";

export const awaitedLines = ({ lines }: PartOrder) => lines.filter((line) => outstanding(line) > 0);

/** What is left to come, without the pieces that are missing, broken or wrong. */
export function presetCame(line: PartOrderLine, typed: Typed<string>): string {
  const { kind, quantity } = receiptFields(line.quoteLineId);
  // An unreadable number of lacking pieces takes nothing off. With 3 outstanding and 1 broken the
  // preset is "2"; with 5 broken it stays at "0".
  const lacking = typed[kind] ? (typedCount(typed[quantity]) ?? 0) : 0;
  return withComma(Math.max(0, round2(outstanding(line) - lacking)));
}

/** By line, in the order in which the user noted them. */
function draftsOf(
  awaited: readonly PartOrderLine[],
  typed: Typed<string>,
  photos: Readonly<Record<string, PickedPhoto | undefined>>,
): Record<string, DiscrepancyDraft<PickedPhoto>> {
  // Object.keys gives these names in the order they were first added. A cleared kind drops its
  // note, and so does a line that has meanwhile been received in full.
  const noted = Object.keys(typed)
    .filter((name) => name.startsWith(KIND) && typed[name])
    .map((name) => name.slice(KIND.length))
    .filter((lineId) => awaited.some(({ quoteLineId }) => quoteLineId === lineId));
  return Object.fromEntries(
    noted.map((lineId) => {
      const { kind, quantity, reason } = receiptFields(lineId);
      const photo = photos[lineId];
      return [
        lineId,
        {
          kind: typed[kind] as ReceiptDiscrepancyKind,
          quantity: typed[quantity] ?? "",
          reason: typed[reason] ?? "",
          ...(photo && { photo }),
        },
      ];
    }),
  );
}

/**
 * The photos travel beside the lines and discrepancies.
 */
export interface Came extends Pick<PartReceiptInput, "lines" | "discrepancies"> {
  files: readonly PickedPhoto[];
}

/** What came, as typed; nothing while it can't be sent. */
export function cameAs(
  order: PartOrder,
  typed: Typed<string>,
  photos: Readonly<Record<string, PickedPhoto | undefined>>,
): Came | null {
  const awaited = awaitedLines(order);
  const { discrepancies, files } = receiptEvidence(draftsOf(awaited, typed, photos));
  // With no discrepancies this holds, so a plain receipt passes.
  const isNoted = discrepancies.every(({ quantity, reason }) => quantity > 0 && !tooShort(reason));
  // Only an untouched field gets the preset; a cleared one is an empty string, which `??` keeps
  // and typedCount reads as 0. NaN marks a number that can't be read.
  const counted = awaited.map((line) => {
    const { came, lotCode } = receiptFields(line.quoteLineId);
    const code = typed[lotCode]?.trim();
    return {
      quoteLineId: line.quoteLineId,
      quantity: typedCount(typed[came] ?? presetCame(line, typed)) ?? Number.NaN,
      ...(code && { lotCode: code }),
    };
  });
  // This filter drops NaN along with 0, so the check for unreadable numbers below must look at
  // `counted`, not at `lines`.
  const lines = counted.filter(({ quantity }) => quantity > 0);
  if (!isNoted || discrepancies.length > RECEIPT_DISCREPANCY_LIMIT.ROWS) return null;
  if (counted.some(({ quantity }) => Number.isNaN(quantity))) return null;
  return lines.length + discrepancies.length > 0 ? { lines, discrepancies, files } : null;
}

/** What the notes about parts that did not come as ordered still need. */
export function notesLack(order: PartOrder, typed: Typed<string>) {
  const drafts = Object.values(draftsOf(awaitedLines(order), typed, {}));
  // The quantity comes first and the reason second, each a label or false. The quantity is only
  // checked for being blank here; cameAs decides whether it is a usable number.
  return [
    drafts.some(({ quantity }) => !quantity.trim()) && "количество расхождения",
    drafts.map(({ reason }) => tooShort(reason, 3, "причина расхождения")).find(Boolean) ?? false,
  ];
}

type Booked = readonly { quoteLineId: string; quantity: number }[];

/** Whether just so much more has come, or gone back, than before. */
export function hasGrown(
  figure: "received" | "returned",
  booked: Booked,
  now: PartQuote,
  before: PartQuote | undefined,
): boolean {
  // The default covers a missing order, whose lines are undefined.
  const of = <Line extends { quoteLineId: string }>(lines: readonly Line[] = [], lineId: string) =>
    lines.find(({ quoteLineId }) => quoteLineId === lineId);
  // Lines that were not booked must not have grown either, so a colleague's receipt of another
  // line makes this false. Without an order the answer is false too.
  return !!now.order?.lines.every(({ quoteLineId, [figure]: count }) => {
    const grown = count - (of(before?.order?.lines, quoteLineId)?.[figure] ?? 0);
    // Both sides are rounded because subtraction leaves binary remainders: 0.3 - 0.1 is
    // 0.19999999999999998, not 0.2.
    return round2(grown) === round2(of(booked, quoteLineId)?.quantity ?? 0);
  });
}

/** Whether the receipt is on the server: the parts that came, and what was noted about the others. */
export function hasArrived({ lines, discrepancies }: Came, now: PartQuote, before: PartQuote | undefined) {
  // Rows are told apart by id, so a like discrepancy from an earlier receipt doesn't count.
  // Without an earlier quote every row is fresh.
  const known = before?.order?.receiptDiscrepancies?.map(({ id }) => id) ?? [];
  const fresh = now.order?.receiptDiscrepancies?.filter(({ id }) => !known.includes(id)) ?? [];
  // The equal count rules out extra notes from someone else. The photoIndex belongs to what was
  // sent, so it is left out of the comparison.
  return (
    hasGrown("received", lines, now, before) &&
    fresh.length === discrepancies.length &&
    discrepancies.every(({ photoIndex: _, ...noted }) => fresh.some((row) => hasKept(row, noted)))
  );
}

export const receivedInAll = (quote: PartQuote | undefined): number =>
  quote?.order?.lines.reduce((sum, { received }) => sum + received, 0) ?? 0;

/** What goes back, as typed; nothing while a number can't be read. The server tells what is missing. */
export function returnBody(
  { lines }: PartOrder,
  typed: Typed<string>,
  {
    id: warehouseId = "",
    lots,
  }: { id: string | undefined; lots: Readonly<Record<string, string | undefined>> },
): PartReturnInput | null {
  // Only lines with pieces still held can go back. Their quantities are typed under the bare line
  // id, not under the names of receiptFields.
  const kept = lines.filter((line) => held(line) > 0);
  const counted = kept.map(({ quoteLineId }) => {
    const lotId = lots[quoteLineId];
    return {
      quoteLineId,
      quantity: typedCount(typed[quoteLineId]) ?? Number.NaN,
      ...(lotId && { lotId }),
    };
  });
  if (counted.some(({ quantity }) => Number.isNaN(quantity))) return null;
  // A blank quantity was counted as 0 and drops out here, so the list may end up empty.
  return { warehouseId, reason: typed.reason ?? "", lines: counted.filter(({ quantity }) => quantity > 0) };
}
