/*
 * Holds the rules of the supplier contacts that need no screen: the blank form, the step from
 * typed texts to a request body, and the lines shown for a contact and his price list.
 */
import type { SupplierContact } from "@/model/parts/priceRecords";
import type { SupplierContactInput } from "@/model/parts/sellerBodies";
import { formatNumber } from "@/model/text/numbers";
import { telLink } from "@/model/text/phones";
import { typedList } from "@/model/text/tags";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import type { Instant } from "@/model/time/timeZones";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { ownPriceListAge } from "../priceListAge";

/**
 * The keys define the form: `SupplierTexts` and the field names given to `useChange` derive from
 * them.
 */
export const NO_SUPPLIER = { name: "", city: "", brands: "", contactName: "", phone: "", email: "" };
export type SupplierTexts = Typed<keyof typeof NO_SUPPLIER>;

/**
 * Brands are typed as one text and sent as a list; the other texts go as they were typed.
 */
export const supplierBody = ({ brands, ...texts }: SupplierTexts): SupplierContactInput => ({
  ...texts,
  brands: typedList(brands),
});

/** What is known of a supplier, below his name. */
export function supplierLines(contact: SupplierContact): Line[] {
  const { city, brands, contactName, phone, email } = contact;
  const caption = (text: string): Line => ({ text, kind: "caption" });
  // A missing phone leaves a null in the list instead of a line. Missing brands and a missing
  // address each get words of their own, because they mean something to the buyer.
  return [
    caption(dots(city, brands.length > 0 ? brands.join(", ") : "любые марки", contactName)),
    phone ? { text: phone, to: telLink(phone) } : null,
    caption(email || "без почты — ссылку отправите из запроса"),
  ];
}

/** His price list, and the mark on one that grows old. */
export function priceListTexts(
  { count, updatedAt }: NonNullable<SupplierContact["priceList"]>,
  now: Instant,
) {
  // Nothing to say about the age leaves `mark` empty. The tone is then still "warn", but the card
  // uses it with a mark alone.
  const age = ownPriceListAge(updatedAt, now);
  return {
    text: `Прайс: ${formatNumber(count)} поз. от ${formatDate(updatedAt).slice(0, 5)}`,
    mark: age && ` · ${age.text} (в вебе)`,
    tone: age?.level === "stale" ? "crit" : "warn",
  } as const;
}
