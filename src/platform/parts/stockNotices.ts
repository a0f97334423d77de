/*
 * Words the notices about parts to collect for a request and about refilling a van's stock. Both
 * pass their lines through `listed`, which keeps long lists short.
 */
import type { StockRefill } from "@/model/parts/stockRecords";

// What the platform tells people about parts.

interface Notice {
  title: string;
  body: string;
}

const LISTED = 5;

/**
 * Names the first five items and counts the rest: six items end with "и ещё 1", five have no tail,
 * and none give an empty string.
 */
function listed(items: readonly string[]): string {
  const more = items.length - LISTED;
  return [...items.slice(0, LISTED), ...(more > 0 ? [`и ещё ${more}`] : [])].join("; ");
}

export function plannedPartsText(
  number: string,
  parts: readonly { warehouse: string; name: string; quantity: number; unit: string }[],
): Notice {
  // The set names each warehouse once, in order of first appearance, even if several parts come
  // from it.
  const warehouses = [...new Set(parts.map(({ warehouse }) => `«${warehouse}»`))];
  return {
    title: `Запчасти к заявке ${number}: заберите со склада ${warehouses.join(", ")}`,
    body: listed(parts.map(({ name, quantity, unit }) => `${name} — ${quantity} ${unit}`)),
  };
}

type RefillFacts = Pick<StockRefill, "status" | "comment"> & {
  warehouse: { name: string };
  requestedBy: { fullName: string };
  lines: readonly {
    part: { name: string; article: string; unit: string };
    quantity: number;
    sent?: number | undefined;
  }[];
};

export function refillText({ status, warehouse, requestedBy, lines, comment }: RefillFacts): Notice {
  const van = `«${warehouse.name}»`;
  // A completed refill shows what was sent, not what was asked for; a line without `sent` counts
  // as 0. The quantity asked for is used otherwise.
  const items = listed(
    lines.map(({ part: { name, article, unit }, quantity, sent = 0 }) => {
      return `${name} ${article} — ${status === "DONE" ? sent : quantity} ${unit}`;
    }),
  );
  // The title counts all lines, though the body names five at most.
  if (status === "PENDING")
    return { title: `Пополнить ${van}: ${lines.length} поз.`, body: `${requestedBy.fullName}: ${items}` };
  if (status === "DONE") return { title: `${van} пополнена`, body: items };
  // Any other status reads as a rejection, with the comment as its reason or an empty body.
  return { title: `Пополнение ${van} отклонено`, body: comment ?? "" };
}
