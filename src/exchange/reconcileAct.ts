/*
 * Works out what an exchange act charges on top of the agreed price and which reported parts are
 * paid for. Approved additions with a total yield both the extras and the part lines, which
 * coverParts then spreads over the reported parts. Pending additions cover nothing and merely
 * point to a possible match.
 */
import { toKopecks, toRubles } from "@/model/money/money";
import type { Addition } from "@/model/requests/additions";
import type { RequestPart } from "@/model/requests/requestDetail";
import { coverParts, samePart } from "@/model/requests/samePart";

type ReportedPart = Pick<RequestPart, "id" | "name" | "article" | "partId" | "quantity">;
type PartLine = Extract<Addition["lines"][number], { kind: "PART" }>;

const partLines = ({ lines }: Addition) => lines.filter((line): line is PartLine => line.kind === "PART");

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
  // An approved addition without a total is left out here, so it adds neither money nor part
  // lines.
  const approved = additions.filter(({ status, total }) => status === "APPROVED" && total !== null);
  const pending = additions.filter(({ status }) => status === "PENDING");
  // Sums are added in kopecks, which keeps fractions of a rouble from drifting.
  const extras = approved.reduce((sum, { total }) => sum + toKopecks(total ?? 0), 0);
  const lines = approved.flatMap((addition) =>
    partLines(addition).map((line) => ({ ...line, additionId: addition.id })),
  );

  // A part is approved only when nothing stays open. Partly covered parts keep the remainder and
  // still list the additions that paid for some of it.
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
