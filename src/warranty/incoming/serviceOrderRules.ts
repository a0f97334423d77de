/*
 * Decides when an order to a contractor is ready to be drafted or handed over, and prepares the
 * lists it is chosen from. orderDraft and handOver turn typed strings into a body, or into null,
 * and check chosen ids against the lists in the current state, so an id that has left its list
 * counts as not chosen. withSite puts a new site into that state, which lets orderDraft accept it.
 */
import { EXCHANGE_LIMITS } from "@/model/exchange/exchange";
import { dots } from "@/model/text/texts";
import type { Typed } from "@/ui/formStore";
import { tooShort } from "@/ui/tooShort";
import type { ClaimServiceOrderState, OrderOption } from "./serviceOrder";

export interface OrderDraft {
  equipmentId: string;
  siteId: string;
  description: string;
}

export interface HandOver {
  /** None for the whole exchange. */
  dealerId: string | null;
  city: string;
  offersHours: number;
}

/**
 * The keys of this object and the next also name the typed fields that orderDraft and handOver
 * accept.
 */
export const FIRST_DRAFT = { equipmentId: "", siteId: "", description: "" };
export const FIRST_HAND_OVER = {
  target: "",
  dealerId: "",
  city: "",
  offersHours: String(EXCHANGE_LIMITS.DEFAULT_OFFERS_HOURS),
};

export const TARGETS = [
  { id: "dealer", label: "Дилеру" },
  { id: "public", label: "Общая биржа" },
];

const HAND_OVER_TITLES: Record<string, string> = {
  dealer: "Отправить дилеру",
  public: "Опубликовать на бирже",
};
export const handOverTitle = (target: string) => HAND_OVER_TITLES[target] ?? "Передать работы";

const isAmong = (options: readonly OrderOption[], chosen: string) => options.some(({ id }) => id === chosen);

/** What is sent, or null while something is missing. */
export function orderDraft(
  { equipmentId, siteId, description }: Typed<keyof typeof FIRST_DRAFT>,
  { machines, sites }: Pick<ClaimServiceOrderState, "machines" | "sites">,
): OrderDraft | null {
  const isReady = isAmong(machines, equipmentId) && isAmong(sites, siteId) && !tooShort(description, 5);
  return isReady ? { equipmentId, siteId, description } : null;
}

export function hoursError(text: string): string | undefined {
  const { MAX_OFFERS_HOURS } = EXCHANGE_LIMITS;
  // The pattern is needed because Number alone would accept "1.5" and "24 ". Leading zeros pass:
  // "024" is within the range and is sent as 24.
  const isWindow = /^\d+$/.test(text) && Number(text) >= 1 && Number(text) <= MAX_OFFERS_HOURS;
  return isWindow ? undefined : `Введите число от 1 до ${MAX_OFFERS_HOURS}`;
}

/** What is sent, or null while something is missing. */
export function handOver(
  { target, dealerId, city, offersHours }: Typed<keyof typeof FIRST_HAND_OVER>,
  { dealers }: Pick<ClaimServiceOrderState, "dealers">,
): HandOver | null {
  const isToDealer = target === "dealer";
  // With "public" the dealer's id is neither checked here nor sent below, so one chosen before the
  // target was changed does no harm.
  const isAddressed = target === "public" || (isToDealer && isAmong(dealers, dealerId));
  if (!isAddressed || tooShort(city, 2) || hoursError(offersHours)) return null;
  return { dealerId: isToDealer ? dealerId : null, city, offersHours: Number(offersHours) };
}

/** A site just made is there to choose before the list is read again. */
export const withSite = (
  state: ClaimServiceOrderState,
  { id, name, address }: { id: string; name: string; address: string | null },
): ClaimServiceOrderState => ({
  ...state,
  sites: [...state.sites.filter((site) => site.id !== id), { id, label: dots(name, address) }],
});

const SEARCH_ABOVE = 8;
/**
 * Must not fall below SEARCH_ABOVE: a list of 8 has no search field and is shown whole, but with a
 * smaller cut its last options could not be reached.
 */
const SHOWN = 15;

/** The options that fit the search, as many as can be looked through. */
export const foundOptions = (options: readonly OrderOption[], search: string) => ({
  isSearched: options.length > SEARCH_ABOVE,
  found: options
    .filter(({ label }) => label.toLowerCase().includes(search.trim().toLowerCase()))
    .slice(0, SHOWN),
});
