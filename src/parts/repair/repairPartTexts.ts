/*
 * Words the state of a repair's parts: receipts, what the stock holds and how far a purchase has
 * come. The functions return text or `Line` values and leave out the entries that don't apply.
 * `comesInParts` joins the stock and purchase sides: it needs a part that is reserved or with the
 * engineer, and a purchase with something remaining. A quantity that is still being issued doesn't
 * count as there.
 */
import type { EngineerPartReceipt, RepairPurchase } from "@/model/parts/marketRecords";
import { REPAIR_PURCHASE_STATES } from "@/model/parts/quoteCodes";
import type { StockCustodyRow } from "@/model/parts/requestStockBodies";
import type { repairPartReadiness } from "@/model/parts/stockRules";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import type { Line } from "@/ui/Lines";

/** Parts that have come, and whether their engineer has them. */
export function receiptLines({ number, receivedAt, parts, confirmedAt }: EngineerPartReceipt): Line[] {
  return [
    dots(number, `приход ${formatDateTime(receivedAt)}`),
    {
      text: parts
        .map(({ name, quantity, unit }) => dots(name, `${formatNumber(quantity)} ${unit}`))
        .join(", "),
      kind: "secondary",
    },
    confirmedAt
      ? { text: `Инженер подтвердил ${formatDateTime(confirmedAt)}`, tone: "safe" }
      : { text: "Ждём подтверждение инженера с фото", tone: "warn" },
  ];
}

/**
 * Derived from the return type of `repairPartReadiness` for custody rows, so a change there
 * reaches this code through the type checker.
 */
type ReadyPart = ReturnType<typeof repairPartReadiness<StockCustodyRow>>[number];

/** Where the parts are that the stock has for a repair. */
export function readyPartLines(part: ReadyPart): Line[] {
  const { name, warehouse, lot, unit, canIssue, reserved, beingIssued, withEngineer } = part;
  // Gives `false` for a quantity of zero, which `Line` admits, so callers can list every state
  // without checking it first.
  const amount = (what: string, quantity: number): Line =>
    quantity > 0 && { text: `${what} ${formatNumber(quantity)} ${unit}`, kind: "secondary" };
  // With 2 reserved, 0 being issued and 1 with the engineer, the title is followed by lines for 2
  // and 1, and the middle entry is `false`. `canIssue` changes the wording of the reserved amount,
  // not the amount.
  return [
    dots(name, warehouse, lot),
    amount(canIssue ? "Можно выдать" : "В резерве", reserved),
    amount("Ждём подтверждения выдачи", beingIssued),
    amount("У инженера", withEngineer),
  ];
}

/** How much of a purchased part has come. */
export function purchaseText(purchase: RepairPurchase): string {
  const { received, ordered, unit, status, remaining, expectedOn } = purchase;
  // `remaining` is taken from the record, not worked out from the other two numbers. At 0 it drops
  // out of the text, as does a missing expected date.
  return dots(
    `Получено ${formatNumber(received)} из ${formatNumber(ordered)} ${unit}`,
    REPAIR_PURCHASE_STATES[status],
    remaining > 0 && `осталось ${formatNumber(remaining)} ${unit}`,
    expectedOn && `до ${formatIsoDate(expectedOn)}`,
  );
}

/** Some parts are there while others are still coming: works can be planned in two goes. */
export const comesInParts = (ready: readonly ReadyPart[], purchases: readonly RepairPurchase[]): boolean =>
  ready.some(({ reserved, withEngineer }) => reserved > 0 || withEngineer > 0) &&
  purchases.some(({ remaining }) => remaining > 0);
