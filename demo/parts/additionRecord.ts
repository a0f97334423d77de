/*
 * Makes the record of a new addition to a request, still pending and undecided. It stores nothing:
 * the caller picks the sequence number and keeps the result.
 */
import { randomUUID } from "node:crypto";
import type { Addition, AdditionLine } from "@/model/requests/additions";
import { additionLineTotal, additionTotals } from "@/requests/additions/additionRules";

const VAT_RATE = 22;

interface NewAddition {
  reason: string;
  lines: AdditionLine[];
  /** The engineer wants it priced and sent to the customer. */
  send?: boolean;
  createdBy: string;
}

export function newAddition(
  requestId: string,
  seq: number,
  { send = false, ...rest }: NewAddition,
): Addition {
  // Null means that no totals could be made: net, vat and total are then null as well, and priced
  // is false.
  const totals = additionTotals(rest.lines, VAT_RATE);
  // The spread comes first so that the lines with their totals replace the bare ones. A wish to
  // send is only noted in sendRequested; sentAt stays null.
  return {
    ...rest,
    id: randomUUID(),
    requestId,
    seq,
    lines: rest.lines.map((line) => ({ ...line, total: additionLineTotal(line) })),
    vatRate: VAT_RATE,
    net: totals?.net ?? null,
    vat: totals?.vat ?? null,
    total: totals?.total ?? null,
    priced: totals !== null,
    sendRequested: send,
    status: "PENDING",
    approvedVia: null,
    signerName: null,
    signerPosition: null,
    signedAt: null,
    sentAt: null,
    decidedBy: null,
    decidedAt: null,
    rejectReason: null,
    createdAt: new Date().toISOString(),
    movedTo: null,
  };
}
