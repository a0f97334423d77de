/*
 * Turns a customer's parts approval into a title, text lines, the steps that can be sent and the
 * questions asked before them. `approvalOf` and `rejection` build an `ApprovalStep`;
 * `approvalQuestion` words the confirmation for it, and `hasDecided` tells from a record whether
 * that step has taken effect. The functions keep no state and work from the values passed in, so
 * their answers are as fresh as the quote they are given.
 */
import type { Question } from "@/device/dialogType";
import type { CustomerPartApproval } from "@/model/parts/marketRecords";
import type { PartQuoteChoice } from "@/model/parts/quoteBodies";
import { CUSTOMER_APPROVAL_LABELS, PART_DELIVERY_LABELS } from "@/model/parts/quoteCodes";
import { STATUS_META } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import type { Line } from "@/ui/Lines";
import { amountText, missingParts, offeredReplacements } from "../offerRules";
import { directPaymentText } from "../orderTexts";

type Offer = CustomerPartApproval["offers"][number];

/** The customer collects the parts himself. */
const isCollected = ({ delivery }: CustomerPartApproval) =>
  delivery.kind === "PICKUP" && delivery.pickupBy === "CUSTOMER";

export function approvalTitle(quote: CustomerPartApproval): string {
  const { approval, order, number } = quote;
  // A shipped order alone is not enough: delivery must also be a pickup by the customer. With an
  // order still at "ORDERED", the title stays "Запчасти".
  const isReady = isCollected(quote) && order?.status === "SHIPPED";
  // A pending approval is checked first and so wins over the ready-for-pickup title.
  if (approval === "PENDING") return dots("Запчасти на утверждение", number);
  return dots(isReady ? "Заберите запчасти" : "Запчасти", number);
}

/** Who picked the parts, where they go, and who pays. */
export function approvalLines(quote: CustomerPartApproval): Line[] {
  const { contractor, delivery, approval, rejectReason, order } = quote;
  const place = PART_DELIVERY_LABELS[delivery.kind].toLowerCase();
  // The fallback covers both an order without a pickup address and no order at all.
  const where = order?.pickupAddress ? `: ${order.pickupAddress}` : " — адрес придёт уведомлением";
  // Without an order this is falsy and the payment line drops out, which is also why the tone
  // below can read `order` directly. A confirmed payment takes precedence over one merely marked
  // as paid, and anything else is shown as a warning.
  const payment = order && directPaymentText(order, !!order.payment);
  return [
    {
      text: dots(
        contractor,
        delivery.address ? `${place}: ${delivery.address}` : place,
        approval ? CUSTOMER_APPROVAL_LABELS[approval] : "подбирает и оплачивает подрядчик",
        rejectReason && `«${rejectReason}»`,
      ),
      kind: "secondary",
    },
    isCollected(quote) && `Забираете вы${where}`,
    payment && { text: payment, tone: order.paymentConfirmedAt ? "safe" : order.paidAt ? "chalk" : "warn" },
  ];
}

/** What an offer has of each part, and what it comes to. */
export function offerLines({ lines: offered, total, deliveryDays, priced }: Offer, lines: Lines): Line[] {
  // Goes through the lines of the quote, not of the offer, so that a part the offer leaves out
  // still gets a row, with "нет" in place of a price.
  const parts = lines.map(({ id, article, name, quantity, unit }): Line => {
    const { price, analogArticle } = offered.find(({ quoteLineId }) => quoteLineId === id) ?? {};
    // `== null` catches a missing offer line as well as an empty price, yet lets a price of 0
    // through. A price of 1234.567 for 2 pieces reads "1 234.57 ₽ × 2 шт": the price is per unit
    // and isn't multiplied out here.
    const offer = price == null ? "нет" : `${amountText(price)} × ${formatNumber(quantity)} ${unit}`;
    const analog = analogArticle ? ` (аналог ${analogArticle})` : "";
    return { text: `${article} ${name}: ${offer}${analog}`, kind: "secondary" };
  });
  // With `priced` at 1 and two lines in the quote, the total is marked "не все позиции".
  const isPart = priced < lines.length;
  return [...parts, dots(`Итого ${amountText(total)}`, `${deliveryDays} дн.`, isPart && "не все позиции")];
}
type Lines = CustomerPartApproval["lines"];

/** Nothing is bought for a repair any more that is closed, cancelled or in its contractor's act. */
export const isBuyingOver = ({ status, contractor }: Pick<RequestDetail, "status" | "contractor">): boolean =>
  STATUS_META[status].terminal || !!contractor?.request?.act;

/** Whether the customer can still take an offer, or have it confirmed. `isOver`: see `isBuyingOver`. */
export const isOfferOpen = (
  { approval }: Pick<CustomerPartApproval, "approval">,
  { status }: Pick<Offer, "status">,
  isOver: boolean,
): boolean => approval === "PENDING" && status === "ACTIVE" && !isOver;

/**
 * `step` decides the type of `body`. The "paid" member declares an optional, undefined `body` so
 * that code can destructure both fields from any step and then narrow by `step`.
 */
export type ApprovalStep =
  | { step: "approve"; body: PartQuoteChoice }
  | { step: "reject"; body: { reason: string } }
  | { step: "paid"; body?: undefined };

/** Takes the offer as it is on the screen; its analogs are agreed to first. */
export function approvalOf({ id: offerId, updatedAt, ...offer }: Offer, lines: Lines): ApprovalStep {
  const isReplaced = offeredReplacements(offer, lines).length > 0;
  // Carries the version that was on the screen. When analogs are offered, the same `updatedAt`
  // goes in a second time as the agreement to them; otherwise spreading `false` adds nothing, and
  // the key is absent rather than undefined.
  const body = { offerId, offerUpdatedAt: updatedAt, ...(isReplaced && { analogOfferVersion: updatedAt }) };
  return { step: "approve", body };
}

export const rejection = (isOver: boolean): ApprovalStep => ({
  step: "reject",
  body: { reason: isOver ? "Запчасти больше не нужны" : "Закажите сами и включите в акт" },
});

export function approvalQuestion(
  { step, body }: ApprovalStep,
  { offers, lines }: CustomerPartApproval,
  isOver: boolean,
): Question | false {
  // `false` means there is no question to show for this step.
  if (step === "paid") return false;
  if (step === "reject")
    return {
      title: "Отклонить",
      text: isOver
        ? "Подрядчик узнает, что запчасти больше не нужны"
        : "Подрядчик закажет запчасти сам и включит в акт",
      yes: "Отклонить",
      destructive: true,
    };
  // The step holds just the offer's id, so the supplier, total and replacements in the text come
  // from the quote passed in now. If that quote doesn't have the offer, there is no question
  // either.
  const offer = offers.find(({ id }) => id === body.offerId);
  if (!offer) return false;
  // `missingParts` may give nothing to say; the filter below then removes the entry, so no blank
  // line is left in the text.
  const text = [
    dots(offer.supplier.name, amountText(offer.total)),
    ...offeredReplacements(offer, lines).map((replacement) => `Замена: ${replacement}`),
    missingParts(offer, lines),
  ];
  return { title: "Утвердить запчасти?", text: text.filter(Boolean).join("\n"), yes: "Утвердить" };
}

/** Whether a step shows in the record. */
export function hasDecided(
  { approval, offers, order }: CustomerPartApproval,
  { step, body }: ApprovalStep,
): boolean {
  if (step === "paid") return !!order?.paidAt;
  if (step === "reject") return approval === "REJECTED";
  // Both id and status must match: another offer being accepted doesn't count as this step having
  // been taken.
  return offers.some(({ id, status }) => id === body.offerId && status === "ACCEPTED");
}

/**
 * Each sign of payment closes this step, even an `order.payment` that is an empty object.
 */
export const canMarkPaid = ({ approval, order }: CustomerPartApproval): boolean =>
  approval === "APPROVED" && !!order && !order.paidAt && !order.paymentConfirmedAt && !order.payment;
