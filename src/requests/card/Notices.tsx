/*
 * Builds the banners of the card. Those tied to request data return nothing when their field is
 * empty, so a caller may render them without checking first. Tone carries the weight: "crit" for
 * an overdue wait, a low rating or a cancellation, "warn" for most of the rest.
 */
import { isLowRating } from "@/model/exchange/ratings";
import { partsWaitStaffText } from "@/parts/partsWait";
import { Banner } from "@/ui/Banner";
import { repeatOfText } from "../repeatOf";
import { lateDeliveryText } from "./cardTexts";
import type { CardView } from "./cardView";

// What stands out on the card: each says one thing that changes how the request is dealt with.

export function GoneNotice() {
  // Takes no data, so the caller alone decides when it appears.
  return (
    <Banner tinted tone="warn" title="Заявка вам больше недоступна" body="Её передали другому или удалили" />
  );
}

/**
 * The wait turns critical once it is overdue; title and body come together from
 * partsWaitStaffText.
 */
export function PartsWaitNotice({ request: { partsWait } }: CardView) {
  if (!partsWait) return null;
  return <Banner tinted tone={partsWait.overdue ? "crit" : "warn"} {...partsWaitStaffText(partsWait)} />;
}

/**
 * Reads the same partsWait as the notice above, so a caller that renders both gets two banners for
 * one wait.
 */
export function LateDeliveryNotice({ request: { partsWait } }: CardView) {
  if (!partsWait) return null;
  return <Banner tinted tone="warn" title="Поставка позже ремонта" body={lateDeliveryText(partsWait)} />;
}

/**
 * The engineer flag is handed on, as the wording depends on who reads it.
 */
export function RepeatNotice({ request: { repeatOf }, engineer }: CardView) {
  return repeatOf && <Banner tinted tone="warn" {...repeatOfText(repeatOf, engineer)} />;
}

/**
 * An empty comment is replaced like a missing one, so the banner keeps a body.
 */
export function RatingNotice({ request: { customerRating } }: CardView) {
  if (!customerRating) return null;
  const { score, comment } = customerRating;
  return (
    <Banner
      tinted
      tone={isLowRating(score) ? "crit" : "safe"}
      title={`Оценка заказчика: ${score} из 5`}
      body={comment || "Без комментария"}
    />
  );
}

/**
 * The reason comes first, and the call to assign someone else goes on a line of its own.
 */
export function DeclinedNotice({ request: { declined } }: CardView) {
  if (!declined) return null;
  return (
    <Banner
      tinted
      tone="warn"
      title={`Отклонена · ${declined.by.fullName}`}
      body={`${declined.reason}\nНазначьте другого инженера`}
    />
  );
}

export function ReturnedNotice({ request: { returnReason } }: CardView) {
  return returnReason && <Banner tinted tone="warn" title="Возвращена на доработку" body={returnReason} />;
}

export function CancelledNotice({ request: { cancelReason } }: CardView) {
  return cancelReason && <Banner tinted tone="crit" title="Заявка отменена" body={cancelReason} />;
}
