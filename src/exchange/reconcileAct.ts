import { toKopecks, toRubles } from "@/model/money/money";
import type { Addition } from "@/model/requests/additions";
import type { RequestPart } from "@/model/requests/requestDetail";
import { type Named, samePart } from "@/model/requests/samePart";

type Counted = Named & { quantity: number };
type ReportedPart = Pick<RequestPart, "id" | "name" | "article" | "partId" | "quantity">;
type PartLine = Extract<Addition["lines"][number], { kind: "PART" }>;

const partLines = ({ lines }: Addition) => lines.filter((line): line is PartLine => line.kind === "PART");

/** Quantities are fractions: what is left of them may be a rounding error. */
const NOTHING = 0.000001;

/** How much of each part the lines leave open, and which of them cover the rest. */
export function coverParts<Part extends Counted, Line extends Counted>(
  parts: readonly Part[],
  lines: readonly Line[],
) {
  // One pool for all parts: what the first takes is gone for the next.
  const pool = lines.map((line) => ({ line, left: line.quantity }));
  return parts.map((part) => {
    let open = part.quantity;
    const by: Line[] = [];
    for (const entry of pool) {
      if (entry.left <= 0 || open <= 0 || !samePart(part, entry.line)) continue;
      const taken = Math.min(entry.left, open);
      entry.left -= taken;
      open -= taken;
      by.push(entry.line);
    }
    return { part, by, open: open <= NOTHING ? 0 : open };
  });
}

/**
 * Splits the price agreed on the exchange, and finds for each part that the engineer reported what pays for it: an
 * addition that the customer has approved, the price itself, or nothing yet.
 */
export function reconcileExchangeAct(
  price: number,
  parts: readonly ReportedPart[],
  additions: readonly Addition[],
  includedIds: readonly string[],
) {
  const approved = additions.filter(({ status, total }) => status === "APPROVED" && total !== null);
  const pending = additions.filter(({ status }) => status === "PENDING");
  const extras = approved.reduce((sum, { total }) => sum + toKopecks(total ?? 0), 0);
  const lines = approved.flatMap((addition) =>
    partLines(addition).map((line) => ({ ...line, additionId: addition.id })),
  );

  const reconciled = coverParts(parts, lines).map(({ part, by, open }) => {
    const unpaid = includedIds.includes(part.id) ? ("INCLUDED" as const) : ("UNRECONCILED" as const);
    const status = open === 0 ? ("APPROVED" as const) : unpaid;
    return {
      ...part,
      status,
      remainingQuantity: open,
      approvedAdditionIds: [...new Set(by.map(({ additionId }) => additionId))],
      pendingAdditionId:
        status === "UNRECONCILED"
          ? pending.find((addition) => partLines(addition).some((line) => samePart(part, line)))?.id
          : undefined,
    };
  });

  return {
    base: toRubles(toKopecks(price) - extras),
    extras: toRubles(extras),
    total: price,
    approved,
    pending,
    parts: reconciled,
  };
}
export type ExchangeActReconciliation = ReturnType<typeof reconcileExchangeAct>;
