/*
 * Builds the record of a new addition and works out the money of its lines. The money part also
 * serves later pricing, so sums are made in one way at both moments.
 */
import { randomUUID } from "node:crypto";
import type { Addition, AdditionLine } from "@/model/requests/additions";
import { additionLineTotal, additionTotals } from "@/requests/additions/additionRules";

const VAT_RATE = 22;

export interface NewAddition {
  reason: string;
  lines: AdditionLine[];
  /** It goes to the customer, once all prices are there. */
  send?: boolean;
  createdBy: string;
}

/** What the lines of an addition come to. */
export function moneyOf(lines: readonly AdditionLine[]) {
  // Without totals, net, vat and total are null and priced is false.
  const totals = additionTotals(lines, VAT_RATE);
  return {
    lines: lines.map((line) => ({ ...line, total: additionLineTotal(line) })),
    net: totals?.net ?? null,
    vat: totals?.vat ?? null,
    total: totals?.total ?? null,
    priced: totals !== null,
  };
}

export function newAddition(
  requestId: string,
  seq: number,
  { send = false, ...rest }: NewAddition,
): Addition {
  // Spread after the rest, so that the lines with their totals replace those passed in.
  const money = moneyOf(rest.lines);
  // A priced addition counts as sent at its creation; an unpriced one only notes the wish in
  // sendRequested.
  const createdAt = new Date().toISOString();
  return {
    ...rest,
    ...money,
    id: randomUUID(),
    requestId,
    seq,
    vatRate: VAT_RATE,
    sendRequested: send && !money.priced,
    status: "PENDING",
    approvedVia: null,
    signerName: null,
    signerPosition: null,
    signedAt: null,
    sentAt: send && money.priced ? createdAt : null,
    decidedBy: null,
    decidedAt: null,
    rejectReason: null,
    createdAt,
    movedTo: null,
  };
}
