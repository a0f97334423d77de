/*
 * Models a request put up on the exchange, with its offers and the first window, and builds the
 * views that customers and contractors get. Listings are held in `world.exchange.listings` under
 * the request's id, and the functions here change them in place. No timer ends a window:
 * `openWindow` marks it expired when somebody asks, so code must go through it and not trust a
 * stored ACTIVE. Both views withhold identity until there is a deal, the contractor's by leaving
 * the customer's name out, the customer's by blanking the contractor's id and phone.
 */
import { randomUUID } from "node:crypto";
import type { PriorityWindow } from "@/exchange/priority/priorityRecords";
import type { ListingMode, ListingStatus, PriorityDeclineReason } from "@/model/exchange/exchange";
import type { ListingSummary } from "@/model/exchange/exchangeDeals";
import type { CustomerOffer, ExchangeListing, Offer } from "@/model/exchange/listings";
import { isListingOpen } from "@/model/exchange/listingTexts";
import { hideContacts } from "@/model/text/hiddenContacts";
import { dealFeePercent } from "@/platform/finance/feeProgram";
import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import { CONTRACTORS, ratingOf } from "./contractors";
import type { RequestRecord } from "./requestRecords";

const HOUR = 3_600_000;

/**
 * `company` is the key by which offers are matched to contractors. `offerAnswer` and
 * `customerOffer` strip it before an offer goes out.
 */
export interface OfferRecord extends Offer {
  company: CompanyKey;
}

/** The time in which the customer's own service alone sees the listing. */
interface FirstWindow {
  company: CompanyKey;
  until: string;
  end: PriorityWindow["end"];
  /**
   * Set when the listing opens to others, whether by time, by refusal or by the customer. A window
   * that ends as AWARDED or WITHDRAWN stays without it.
   */
  openedAt?: string;
  declineReason?: PriorityDeclineReason;
}

/** A request on the exchange. */
export interface Listing {
  id: string;
  request: RequestRecord;
  status: ListingStatus;
  mode: ListingMode;
  price: number | null;
  city: string;
  wantedStartAt: string | null;
  publishedAt: string;
  /**
   * Kept beside the deadline because `endWindow` needs the length to count a new `offersUntil`.
   */
  offersHours: number;
  offersUntil: string;
  /** The only company that it is addressed to. */
  target: CompanyKey | null;
  /**
   * Points into `offers`. An id that matches no offer there simply shows no reserve to the
   * customer.
   */
  reserveOfferId?: string;
  reserveRound?: boolean;
  window?: FirstWindow;
  prepaid?: boolean;
  offers: OfferRecord[];
}

/**
 * `first` names the company that gets the first window. It isn't stored under that name but turned
 * into `window`.
 */
type NewListing = Pick<Listing, "request" | "city"> & Partial<Listing> & { first?: CompanyKey };

export function newListing({ first, ...given }: NewListing, now = Date.now()): Listing {
  const offersHours = given.offersHours ?? 24;
  const at = (hours: number) => new Date(now + hours * HOUR).toISOString();
  // With 24 hours and a `first` company the window ends after 2 hours and offers after 26, which
  // leaves the others a full 24. `given` is spread last, so values from the caller, `offersUntil`
  // and `window` among them, win over these.
  return {
    id: randomUUID(),
    status: "OPEN",
    mode: "OFFERS",
    price: null,
    wantedStartAt: null,
    publishedAt: at(0),
    offersHours,
    offersUntil: at(offersHours + (first ? 2 : 0)),
    target: null,
    offers: [],
    ...(first && { window: { company: first, until: at(2), end: "ACTIVE" } }),
    ...given,
  };
}

export function newOffer(
  company: CompanyKey,
  offer: Pick<Offer, "price" | "startAt" | "durationHours"> & Partial<Offer>,
): OfferRecord {
  // Stands after the spread in the result, so an `updatedAt` passed by the caller is replaced,
  // while a passed `id` or `status` is kept.
  const updatedAt = new Date().toISOString();
  return {
    id: randomUUID(),
    comment: null,
    status: "ACTIVE",
    contractorRequest: null,
    ...offer,
    updatedAt,
    company,
  };
}

/** The first window, while it lasts. Its end by time is noticed here. */
export function openWindow({ window, status }: Listing): FirstWindow | undefined {
  if (window?.end !== "ACTIVE") return undefined;
  if (status === "OPEN" && Date.parse(window.until) > Date.now()) return window;
  // Records when the window ran out, not when that was noticed: one that lasted until 12:00 and is
  // first looked at by 15:00 gets 12:00.
  Object.assign(window, { end: "EXPIRED", openedAt: window.until });
  return undefined;
}

/** Ends the first window, if it still lasts: from now on the whole exchange sees the listing. */
export function endWindow(
  listing: Listing,
  end: PriorityWindow["end"],
  reason?: PriorityDeclineReason,
): void {
  const window = openWindow(listing);
  // A refusal that comes after the time is up changes nothing: the end stays EXPIRED and the
  // deadline for offers isn't moved.
  if (!window) return;
  const now = new Date().toISOString();
  // Just these two ends let others in. AWARDED and WITHDRAWN close the window without opening the
  // listing, so they set no `openedAt` and leave the deadline alone.
  const opens = end === "DECLINED" || end === "OPENED_BY_CUSTOMER";
  Object.assign(window, { end, ...(opens && { openedAt: now }), ...(reason && { declineReason: reason }) });
  // The time for offers starts anew. With 24 hours and a refusal half an hour after publication,
  // the deadline moves from 26 hours after publication to 24.5.
  if (opens) listing.offersUntil = new Date(Date.now() + listing.offersHours * HOUR).toISOString();
}

/** Nobody else is looked for: the customer has taken the request back, or found somebody. */
export function closeListing(listing: Listing, status: ListingStatus): void {
  // Must come before the status changes: `openWindow` treats a window on a listing that isn't OPEN
  // as run out, and the end would be stored as EXPIRED instead of AWARDED or WITHDRAWN.
  endWindow(listing, status === "AWARDED" ? "AWARDED" : "WITHDRAWN");
  // An offer that is already ACCEPTED is passed over, so the winner has to be marked before this
  // call or it is rejected with the rest.
  for (const offer of listing.offers) if (offer.status === "ACTIVE") offer.status = "REJECTED";
  listing.status = status;
}

const isOpen = (listing: Listing) => isListingOpen(listing, Date.now());

/** The listing of a request as its customer sees it. */
export function listingOf(world: World, requestId: string): ListingSummary | null {
  const listing = world.exchange.listings.get(requestId);
  if (!listing) return null;
  const { id, status, mode, price, city, wantedStartAt, offersUntil, publishedAt, target, offers } = listing;
  const named = (key: CompanyKey) => ({ id: COMPANIES[key].id, name: COMPANIES[key].name });
  // Reading the listing may also write to it: a window whose time is up is marked as expired here.
  const window = openWindow(listing);
  const reserve = offers.find((offer) => offer.id === listing.reserveOfferId);
  return {
    id,
    status,
    open: isOpen(listing),
    mode,
    price,
    city,
    wantedStartAt,
    offersUntil,
    publishedAt,
    offersCount: offers.filter((offer) => offer.status === "ACTIVE").length,
    target: target && named(target),
    ...(reserve && { reserveOfferId: reserve.id, reserveReady: status === "WITHDRAWN" }),
    ...(listing.reserveRound && { reserveRound: true }),
    ...(window && { priority: { until: window.until, service: named(window.company) } }),
  };
}

/** Whether the company may look at the listing, or has made an offer for it. */
export function isShownTo(listing: Listing, company: CompanyKey): boolean {
  if (listing.request.company === company) return false;
  // Comes before the test of the status, so a company that has made an offer can still look after
  // the listing closes or goes to somebody else.
  if (listing.offers.some((offer) => offer.company === company)) return true;
  // A direct address takes precedence over the first window. With neither, `only` is empty and an
  // OPEN listing is shown to the other companies.
  const only = listing.target ?? openWindow(listing)?.company;
  return listing.status === "OPEN" && (!only || only === company);
}

/**
 * Takes the first match, so it relies on a company having one offer per listing.
 */
export const offerOf = ({ offers }: Listing, company: CompanyKey) =>
  offers.find((offer) => offer.company === company);

export const offerAnswer = ({ company: _, ...offer }: OfferRecord): Offer => offer;

/** The listing as contractors see it: who the customer is, they learn with the deal. */
export function listingFor(listing: Listing, company: CompanyKey): ExchangeListing {
  const { id, request, city, wantedStartAt, mode, price, offersUntil, publishedAt, offers, target } = listing;
  const { equipment, site } = request;
  const customer = COMPANIES[request.company];
  const window = openWindow(listing);
  const own = offerOf(listing, company);
  // The customer appears by city alone, and title and description pass through `hideContacts`,
  // since people write phone numbers into free text. `priorityUntil` goes to the holder of the
  // window and `reserveRound` to the holder of the reserve offer; other contractors get neither.
  return {
    id,
    customer: {
      name: `Заказчик, ${city}`,
      mode: customer.mode,
      timeZone: customer.timeZone,
      rating: request.company === "fleet" ? { average: 4.6, count: 8 } : null,
    },
    type: request.type,
    priority: request.priority,
    title: hideContacts(request.title),
    description: hideContacts(request.description),
    equipment: {
      kind: equipment.kind,
      manufacturer: equipment.manufacturer,
      model: equipment.model,
      engineHours: equipment.engineHours,
      underWarranty: request.type === "WARRANTY",
    },
    problemPhotoIds: request.photos.filter(({ kind }) => kind === "PROBLEM").map((photo) => photo.id),
    city,
    repairAddress: site.address,
    wantedStartAt,
    mode,
    price,
    offersUntil,
    publishedAt,
    open: isOpen(listing),
    offersCount: offers.filter(({ status }) => status === "ACTIVE").length,
    myOffer: own ? offerAnswer(own) : null,
    direct: target !== null,
    ...(window?.company === company && { priorityUntil: window.until }),
    ...(listing.reserveRound && own?.id === listing.reserveOfferId && { reserveRound: true }),
    customerPayment: listing.prepaid
      ? { mode: "PREPAY", text: "Предоплата через КАЛВОР: выезд после её поступления" }
      : { mode: "AFTER_ACCEPTANCE", text: "Оплата через КАЛВОР после приёмки работ" },
    kalvorFeePercent: dealFeePercent(null, new Date()),
  };
}

/** An offer as the customer sees it. The contractor's contacts come with the deal. */
export function customerOffer(world: World, offer: OfferRecord): CustomerOffer {
  const { company: key, ...rest } = offer;
  const { id, name, mode } = COMPANIES[key];
  // The accepted offer is what makes the deal, so its status decides whether id and phone are
  // filled in.
  const chosen = offer.status === "ACCEPTED";
  const { paused, availableFrom } = world.exchange.availability[key];
  return {
    ...rest,
    contractorRequest: null,
    contractor: {
      id: chosen ? id : null,
      name,
      mode,
      phone: chosen ? "+7 900 555-00-00" : null,
      inn: null,
      ...CONTRACTORS[key],
      availability: { paused, availableFrom },
      rating: ratingOf(world, key),
    },
  };
}
