/*
 * Orders and filters the offers a customer compares, and words what is known about each
 * contractor. sortOffers picks one comparator from a table by the chosen sort; the comparators
 * chain with `||`, so a later key matters only when the earlier ones return 0. The text functions
 * build their lines independently of the sorting.
 */
import { dots, plural } from "../text/texts";
import type { OfferSort } from "./exchange";
import type { CustomerOffer } from "./listings";
import { averageText } from "./ratings";

type Order = (a: CustomerOffer, b: CustomerOffer) => number;

/**
 * An unrated contractor gets -1, below the lowest score, and so comes last by rating.
 */
const average = ({ contractor }: CustomerOffer) => contractor.rating.average ?? -1;
/**
 * Puts the offer with the flag first: if only `a` has it the result is 0 - 1 = -1. A missing flag
 * counts as false.
 */
const first = (a: unknown, b: unknown) => Number(!!b) - Number(!!a);
/**
 * Compares the instants as text, which follows time as long as they share one format and offset.
 */
const byStart: Order = (a, b) => (a.startAt < b.startAt ? -1 : Number(a.startAt > b.startAt));
const byRating: Order = (a, b) => average(b) - average(a) || a.price - b.price;

/**
 * Typed by OfferSort, so a new sort code does not compile until it has an order here.
 */
const ORDERS: Record<OfferSort, Order> = {
  price: (a, b) => a.price - b.price || byStart(a, b),
  rating: byRating,
  start: (a, b) => byStart(a, b) || a.price - b.price,
  brand: (a, b) =>
    first(a.contractor.profile.confirmedForBrand, b.contractor.profile.confirmedForBrand) ||
    first(a.contractor.profile.knowsBrand, b.contractor.profile.knowsBrand) ||
    byRating(a, b),
};

export function sortOffers(
  offers: readonly CustomerOffer[],
  sort: OfferSort,
  requisitesOnly = false,
  brandOnly = false,
): CustomerOffer[] {
  // The filter returns a new array, so sorting in place leaves the caller's list untouched.
  return offers
    .filter(
      ({ contractor }) =>
        (!requisitesOnly || contractor.requisitesComplete) &&
        (!brandOnly || contractor.profile.confirmedForBrand),
    )
    .sort(ORDERS[sort]);
}

export function offerBrandExperience({ contractor }: CustomerOffer): string {
  if (contractor.profile.confirmedForBrand) return "Подтверждён по марке";
  if (contractor.profile.knowsBrand) return "Работает с маркой — по профилю";
  return "Опыт по марке не указан";
}

/** ★ 4,5 · 12 отзывов */
export function ratingLabel({ average, count }: { average: number | null; count: number }): string {
  // A zero count hides the average even if one is given.
  if (average == null || !count) return "отзывов пока нет";
  return `★ ${averageText(average)} · ${count} ${plural(count, "отзыв", "отзыва", "отзывов")}`;
}

type Contractor = CustomerOffer["contractor"];

/** What speaks for a contractor: its papers, its time on the platform and its jobs there. */
export function contractorTrustLine(
  {
    inn,
    requisitesComplete,
    since,
    closedJobs,
  }: Pick<Contractor, "inn" | "requisitesComplete" | "since" | "closedJobs">,
  withInn = true,
): string {
  // The month is read in UTC, so the label does not depend on the device's zone. An unparsable
  // date throws here.
  const [year, month] = new Date(since).toISOString().split("-");
  return dots(
    withInn && (inn ? `ИНН ${inn}` : "ИНН не указан"),
    requisitesComplete ? "реквизиты заполнены" : "реквизиты неполные",
    `на платформе с ${month}.${year}`,
    closedJobs > 0 ? `по бирже закрыто: ${closedJobs}` : "по бирже ещё не работал",
  );
}

export function contractorSpecializationLines(specialization: Contractor["specialization"]): string[] {
  const { about, foundedYear, brands, equipmentKinds, workKinds, cities } = specialization;
  // Gives false for an empty list; the filter below drops it together with null and an empty
  // `about`.
  const list = (title: string, tags: string[]) => tags.length > 0 && `${title}: ${tags.join(", ")}`;
  return [
    about,
    foundedYear && `На рынке с ${foundedYear} года`,
    list("Марки", brands),
    list("Техника", equipmentKinds),
    list("Работы", workKinds),
    list("Города выезда", cities),
  ].filter((line) => typeof line === "string" && line !== "") as string[];
}
