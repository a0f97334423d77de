/*
 * Runs the exchange of the demo, where a customer publishes a draft request and contractors make
 * offers for it. The customer's routes go by the id of the request and find its latest listing,
 * while the contractor's go by the id of the listing and check that the company may see it. Both
 * work on the same listing objects, so a change by one side shows at once to the other. Accepting
 * an offer ends in `award`, which closes the listing and turns the request into a deal between two
 * companies.
 */
import type { Context } from "hono";
import { z } from "zod";
import { EXCHANGE_LIMITS, LISTING_MODES, PRIORITY_DECLINE_REASONS } from "@/model/exchange/exchange";
import type { ExchangeListingPage } from "@/model/exchange/listings";
import { offerScopeSchema } from "@/model/requests/actParts";
import { AppError } from "@/model/server/errors";
import { checkedInstant, uuid } from "@/model/server/fields";
import { bodyOf, type Env, notFound } from "../http";
import { SAMPLE_PICTURE } from "../pictures";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import { ratingOf } from "./contractors";
import { makeDeal } from "./deals";
import { sampleExchange } from "./exchangeSample";
import {
  closeListing,
  customerOffer,
  endWindow,
  isShownTo,
  type Listing,
  listingFor,
  newListing,
  newOffer,
  type OfferRecord,
  offerAnswer,
  offerOf,
  openWindow,
} from "./listings";
import { requestRecord } from "./requestRecords";
import { assertMay, changed, companyRequest } from "./requestRules";

/**
 * The pattern admits only lower-case hex digits and dashes, so a path with any other word in that
 * place does not match these routes.
 */
const REQUEST = "/requests/:id{[0-9a-f-]+}";
const LISTING = "/exchange/listings/:id{[0-9a-f-]+}";

/**
 * Zero is refused, so the later checks for a falsy price can only mean that there is none.
 */
const price = z
  .number("Укажите цену")
  .positive("Цена больше нуля")
  .max(EXCHANGE_LIMITS.MAX_PRICE, "Цена не больше 100 000 000 ₽");

/**
 * A price may be left out or null only when the mode is OFFERS; the refinement puts the error on
 * the price field.
 */
const publishSchema = z
  .object({
    mode: z.enum(LISTING_MODES),
    price: price.nullish(),
    city: z.string().trim().min(2, "Укажите город"),
    wantedStartAt: checkedInstant.nullish(),
    offersHours: z.int().positive().max(EXCHANGE_LIMITS.MAX_OFFERS_HOURS).optional(),
    priorityCompanyId: uuid.optional(),
    targetCompanyId: uuid.optional(),
  })
  .refine((body) => body.mode === "OFFERS" || body.price, { path: ["price"], error: "Укажите цену" });

/**
 * The price is optional because a listing with a fixed price brings its own. A null start is let
 * through by the type and then refused by the refinement, which gives it a message of its own; the
 * type stays nullable, though, hence the assertion where the offer is made.
 */
const offerSchema = z.object({
  price: price.optional(),
  startAt: checkedInstant.nullable().refine(Boolean, "Укажите, когда начнёте"),
  durationHours: z
    .number("Укажите, сколько займёт")
    .positive("Больше нуля")
    .max(EXCHANGE_LIMITS.MAX_DURATION_HOURS, "Не больше 2000 ч"),
  comment: z.string().trim().max(EXCHANGE_LIMITS.MAX_COMMENT_LENGTH, "Не больше 1000 символов").default(""),
  scope: offerScopeSchema.optional(),
});

/**
 * Turns the id of a company into its key. A missing or unknown id gives undefined.
 */
const companyNamed = (id: string | undefined) =>
  (Object.keys(COMPANIES) as CompanyKey[]).find((key) => COMPANIES[key].id === id);

const closed = () => new AppError("LISTING_CLOSED", "Заявка уже не принимает отклики");

/** Requests that look for a contractor, and the offers for them. */
export const exchange = subsystem(sampleExchange, (routes, world) => {
  const data = world.exchange;

  // Finds the latest listing of the caller's own request, whatever its status. Routes that need it
  // to take offers still go through `openListing`.
  const listed = (c: Context<Env>): Listing => {
    const listing = data.listings.get(companyRequest(world, c).id);
    assertMay(c.var.user, "exchange:publish");
    if (!listing) throw notFound("Заявка не на бирже");
    return listing;
  };
  const openListing = (c: Context<Env>) => {
    const listing = listed(c);
    if (listing.status !== "OPEN") throw closed();
    return listing;
  };
  const summary = (c: Context<Env>) => c.json(companyRequest(world, c).listing);

  routes.post(`${REQUEST}/listing`, async (c) => {
    const { priorityCompanyId, targetCompanyId, ...body } = await bodyOf(c, publishSchema);
    const request = companyRequest(world, c);
    assertMay(c.var.user, "exchange:publish");
    // A request whose listing was withdrawn can be published again, provided it is still a draft.
    if (request.status !== "DRAFT" || request.onExchange) {
      throw new AppError("INVALID_TRANSITION", "Заявка уже на бирже или в работе");
    }
    const own = world.ownServices.filter(
      ({ customer, disabled }) => customer === request.company && !disabled,
    );
    // The first window can only go to a service that this customer has and has not disabled. The
    // records hold company keys while the body has an id, so the key is translated before
    // comparing.
    if (priorityCompanyId && !own.some(({ service }) => COMPANIES[service].id === priorityCompanyId)) {
      const refusal = { field: "priorityCompanyId", message: "Сервис отключён. Выберите другой вариант" };
      throw new AppError("VALIDATION_ERROR", "Проверьте заполненные поля", [refusal]);
    }
    const listing = newListing({
      ...body,
      price: body.price ?? null,
      wantedStartAt: body.wantedStartAt ?? null,
      request,
      first: companyNamed(priorityCompanyId),
      target: companyNamed(targetCompanyId) ?? null,
    });
    // The listing is entered twice: by request id for the customer's routes, where it replaces an
    // earlier one, and at the front of the full list for the contractors, where earlier ones
    // remain.
    data.listings.set(request.id, listing);
    data.all.unshift(listing);
    return c.json(request.listing, 201);
  });

  routes.delete(`${REQUEST}/listing`, (c) => {
    closeListing(openListing(c), "WITHDRAWN");
    return c.body(null, 204);
  });

  routes.post(`${REQUEST}/listing/open-market`, (c) => {
    endWindow(openListing(c), "OPENED_BY_CUSTOMER");
    return summary(c);
  });

  routes.patch(`${REQUEST}/listing/extend`, (c) => {
    const listing = openListing(c);
    // Counts from the later of now and the present end. With 5 hours left the new end is 29 hours
    // away; with an end already past it is 24 hours from now.
    const from = Math.max(Date.now(), Date.parse(listing.offersUntil));
    listing.offersUntil = new Date(from + 24 * 3_600_000).toISOString();
    return summary(c);
  });

  routes.patch(`${REQUEST}/listing/reserve`, async (c) => {
    const { offerId } = await bodyOf(c, z.object({ offerId: uuid.nullable() }));
    // A null id takes the mark off.
    openListing(c).reserveOfferId = offerId ?? undefined;
    return summary(c);
  });

  /** Only the contractor whose offer was marked is asked again. */
  routes.post(`${REQUEST}/listing/reserve`, (c) => {
    // Uses `listed` and not `openListing`, because the reserve is called on only after the listing
    // has closed.
    const listing = listed(c);
    const reserve = listing.offers.find(({ id }) => id === listing.reserveOfferId);
    if (listing.status === "OPEN" || !reserve)
      throw new AppError("INVALID_TRANSITION", "Запасного отклика нет");
    // A second listing is built just to get the usual end for offers, counted from now. Nothing
    // else of it is used, and it is not stored.
    const { offersUntil } = newListing({ request: listing.request, city: listing.city });
    // The same listing opens again with its offers kept, now aimed at the company of the reserve
    // offer alone.
    Object.assign(listing, { status: "OPEN", offersUntil, reserveRound: true, target: reserve.company });
    return summary(c);
  });

  routes.get(`${REQUEST}/offers`, (c) =>
    c.json(listed(c).offers.map((offer) => customerOffer(world, offer))),
  );

  routes.post(`${REQUEST}/offers/:offerId/accept`, (c) => {
    const listing = openListing(c);
    const offer = listing.offers.find(({ id }) => id === c.req.param("offerId"));
    // Covers an unknown offer as well as one that is no longer active.
    if (offer?.status !== "ACTIVE") throw new AppError("INVALID_TRANSITION", "Отклик отозван");
    // `award` changes the offer in place, so the answer below already shows it as accepted.
    award(world, listing, offer);
    return c.json(customerOffer(world, offer));
  });

  // From here on the contractor's side.

  const shown = (c: Context<Env>) => {
    const { company } = c.var.user;
    assertMay(c.var.user, "exchange:offer");
    const listing = data.all.find(({ id }) => id === c.req.param("id"));
    // A listing that does not exist and one the company may not see give the same answer.
    if (!listing || !isShownTo(listing, company)) throw notFound("Заявка снята с биржи или недоступна");
    return { listing, company };
  };

  routes.get("/exchange/listings", (c) => {
    const { company } = c.var.user;
    assertMay(c.var.user, "exchange:offer");
    // Each scope narrows what `isShownTo` lets through. Without a scope the open listings are
    // meant; "mine" keeps those with an offer of the company even after they close, and "priority"
    // those whose first window is now open to it.
    const scopes: Record<string, (listing: Listing) => boolean> = {
      open: ({ status }) => status === "OPEN",
      mine: (listing) => !!offerOf(listing, company),
      priority: (listing) => openWindow(listing)?.company === company,
    };
    const isWanted = scopes[c.req.query("scope") ?? "open"]!;
    const items = data.all
      .filter((listing) => isShownTo(listing, company) && isWanted(listing))
      .map((listing) => listingFor(listing, company));
    return c.json({ items, total: items.length, page: 1, pageSize: 100 } satisfies ExchangeListingPage);
  });

  routes.get(LISTING, (c) => {
    const { listing, company } = shown(c);
    return c.json(listingFor(listing, company));
  });

  routes.get(`${LISTING}/photos/:photoId`, (c) => {
    // Called only for its refusals; the listing itself is not needed.
    shown(c);
    const file = world.photoFiles.get(c.req.param("photoId")) ?? SAMPLE_PICTURE;
    return new Response(file, { headers: { "Content-Type": file.type } });
  });

  routes.post(`${LISTING}/offer`, async (c) => {
    const { startAt, comment, ...body } = await bodyOf(c, offerSchema);
    const { listing, company } = shown(c);
    // With a fixed price, whatever price the body has is ignored.
    const agreed = listing.mode === "FIXED_PRICE" ? listing.price : body.price;
    if (!agreed) {
      const details = [{ field: "price", message: "Укажите цену" }];
      throw new AppError("VALIDATION_ERROR", "Проверьте заполненные поля", details);
    }
    // Asks for the listing as this company sees it, since being open can depend on more than the
    // status, such as a first window held by another.
    if (!listingFor(listing, company).open) throw closed();
    const offer = newOffer(company, { ...body, price: agreed, startAt: startAt!, comment: comment || null });
    const known = offerOf(listing, company);
    // A company has one offer per listing, so a second one overwrites the first. The id is kept,
    // because the reserve mark and the customer's routes refer to the offer by it.
    if (known) Object.assign(known, offer, { id: known.id });
    else listing.offers.push(offer);
    return c.json(offerAnswer(known ?? offer), 201);
  });

  routes.delete(`${LISTING}/offer`, (c) => {
    const { listing, company } = shown(c);
    const offer = offerOf(listing, company);
    if (offer?.status !== "ACTIVE") throw new AppError("INVALID_TRANSITION", "Отклика уже нет");
    // The offer stays in the list and only changes its status.
    offer.status = "WITHDRAWN";
    return c.body(null, 204);
  });

  routes.post(`${LISTING}/priority-decline`, async (c) => {
    const { reason } = await bodyOf(c, z.object({ reason: z.enum(PRIORITY_DECLINE_REASONS).optional() }));
    const { listing, company } = shown(c);
    // Only the company that holds the open window may decline it.
    if (openWindow(listing)?.company !== company)
      throw new AppError("INVALID_TRANSITION", "Первое окно уже закрыто");
    endWindow(listing, "DECLINED", reason);
    const offer = offerOf(listing, company);
    // Declining also takes back an offer that the company had already made.
    if (offer?.status === "ACTIVE") offer.status = "WITHDRAWN";
    return c.body(null, 204);
  });

  routes.get("/exchange/rating", (c) => c.json(ratingOf(world, c.var.user.company)));

  routes.get("/exchange/availability", (c) => c.json(data.availability[c.var.user.company]));
  routes.patch("/exchange/availability", async (c) => {
    const body = await bodyOf(c, z.object({ paused: z.boolean(), availableFrom: checkedInstant.nullable() }));
    assertMay(c.var.user, "exchange:offer");
    // Changes the stored record of the company; its time zone is not among the fields of the body
    // and stays.
    return c.json(Object.assign(data.availability[c.var.user.company], body));
  });
});

/** The customer has chosen: the contractor gets a request of his own for the same works. */
export function award(world: World, listing: Listing, offer: OfferRecord): void {
  const { request } = listing;
  const { company, price, startAt, scope } = offer;
  const machine = world.equipment.find(({ id }) => id === request.equipment.id)!;
  const place = world.sites.find(({ id }) => id === request.site.id)!;
  const { title, description, type, priority } = request;
  // The contractor's copy starts as a draft, to be assigned to one of its own engineers.
  const written = { title, description, type, priority, status: "DRAFT", age: 0 } as const;
  // A copy of the site is handed over to the contractor, so the customer's site in the world stays
  // as it is.
  const site = { ...place, company, client: null };
  // The number follows from the count of requests, so it has to be taken before the new one is
  // pushed.
  const own = requestRecord({ ...written, machine, site }, world.requests.length + 1, world);
  own.plannedAt = startAt;
  world.requests.push(own);

  closeListing(listing, "AWARDED");
  // Written after the listing is closed, so that ACCEPTED is the last status this offer gets. The
  // link is how the contractor gets from the listing to its own request.
  Object.assign(offer, { status: "ACCEPTED", contractorRequest: { id: own.id, number: own.number } });
  makeDeal(world, request, own, { price, promisedAt: startAt, prepaid: listing.prepaid, scope });
  // Only the customer's request becomes ASSIGNED here.
  changed(request, { status: "ASSIGNED", plannedAt: startAt });
}
