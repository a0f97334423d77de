/*
 * Answers the dashboard and maintenance reads for the company of the signed-in user, working each
 * figure out of the shared world at the time of the call and storing nothing. The dashboard routes
 * start with `within`, which checks the permission, reads the time window and hands on the `isIn`
 * test that the later filters share. Purchase quotes go through `quotesOf` and are then reshaped
 * by `activityOf`, the form in which the supplier report takes them. Exchange figures are added to
 * the metrics only for a company in service-center mode.
 */
import type { Context } from "hono";
import { z } from "zod";
import type {
  DashboardMetrics,
  DashboardParts,
  MaintenanceDueItem,
  RatingsSummary,
} from "@/finance/dashboard/dashboardRecords";
import { type RatedRequest, summarizeRatings } from "@/model/exchange/ratings";
import { REQUEST_STATUSES, type RequestStatus, STATUS_META } from "@/model/requests/requestCodes";
import type { ClaimStatus } from "@/model/warranty/claimCodes";
import { sharePercent, topSuppliers } from "@/parts/supplierFigures";
import { partsSuppliers, type QuoteActivity } from "@/parts/supplierReport";
import { type Env, queryOf } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import { agreedPrice, type Deal } from "./deals";
import { planRow } from "./machineCards";
import type { QuoteRecord } from "./quoteRecord";
import { assertMay } from "./requestRules";

/**
 * Only these statuses count towards the active total; requests in other statuses still show up in
 * `byStatus`.
 */
const IN_WORK: RequestStatus[] = ["IN_PROGRESS", "ON_OBJECT", "COMPLETED_BY_ENGINEER"];

/**
 * By default zod takes datetimes ending in Z and refuses offsets, which the text comparison in
 * `isIn` relies on.
 */
const windowQuery = z.object({ dateFrom: z.iso.datetime(), dateTo: z.iso.datetime() });

/** A company's figures. Requests are counted; what has no records here is a sample. */
export const dashboard = subsystem(
  () => ({}),
  (routes, world) => {
    // `created` and `closed` are picked separately: a request opened before the window and closed
    // inside it is in `closed` alone, and one that did both inside it is in both.
    const within = (c: Context<Env>) => {
      assertMay(c.var.user, "dashboard:read");
      const { dateFrom, dateTo } = queryOf(c, windowQuery);
      const requests = world.requests.filter(({ company }) => company === c.var.user.company);
      // ISO moments in UTC sort as text in order of time, so no parsing is needed. Both ends
      // belong to the window, and null is outside it.
      const isIn = (at: string | null) => at !== null && at >= dateFrom && at <= dateTo;
      return {
        isIn,
        requests,
        created: requests.filter(({ createdAt }) => isIn(createdAt)),
        closed: requests.filter(({ closedAt }) => isIn(closedAt)),
      };
    };

    routes.get("/dashboard/metrics", (c) => {
      const { isIn, requests, created, closed } = within(c);
      // Claims belong to the window by the time they were sent, not by the time of the answer.
      const claims = world.claims.filter(
        ({ company, status, sentAt }) =>
          company === c.var.user.company && status !== "WITHDRAWN" && isIn(sentAt),
      );
      // Goes by the present status, so an answer given after the window still counts for a claim
      // sent inside it.
      const answered = (answer: ClaimStatus) => claims.filter(({ status }) => status === answer).length;
      // A request without a planned time counts as on time. With four closed and one of them late,
      // the percentage is 75. `closedAt` can't be null here, because `isIn` has refused null.
      const onTime = closed.filter(({ plannedAt, closedAt }) => !plannedAt || closedAt! <= plannedAt);
      // `active` takes the company's requests as they stand now, whatever the window, while
      // `created`, `closed` and `byStatus` follow the window. With nothing closed the percentage
      // is null, which avoids a division by zero.
      return c.json({
        totals: {
          created: created.length,
          closed: closed.length,
          active: requests.filter(({ status }) => IN_WORK.includes(status)).length,
        },
        onTimePercent: closed.length > 0 ? Math.round((onTime.length / closed.length) * 100) : null,
        avgReactionHours: meanHours(created.map(({ createdAt, assignedAt }) => [createdAt, assignedAt])),
        avgCloseHours: meanHours(closed.map(({ createdAt, closedAt }) => [createdAt, closedAt])),
        byStatus: REQUEST_STATUSES.map((status) => ({
          status,
          label: STATUS_META[status].label,
          count: created.filter((request) => request.status === status).length,
        })),
        exchange:
          COMPANIES[c.var.user.company].mode === "SERVICE_CENTER"
            ? exchangeFigures(world, c.var.user.company, isIn)
            : null,
        warranty: {
          total: claims.length,
          accepted: answered("ACCEPTED"),
          rejected: answered("REJECTED"),
          pending: answered("SENT") + answered("INFO_REQUESTED"),
        },
      } satisfies DashboardMetrics);
    });

    // Needs the `isIn` that `within` returns, so a caller has passed the permission check before
    // it gets here.
    const quotesOf = (c: Context<Env>, isIn: (at: string) => boolean) =>
      world.partQuotes.list.filter(
        ({ company, createdAt }) => company === c.var.user.company && isIn(createdAt),
      );

    routes.get("/dashboard/parts", (c) => {
      const { isIn } = within(c);
      const quotes = quotesOf(c, isIn);
      const withOffers = quotes.filter(({ offers }) => offers.length > 0).length;
      // Returning an empty array drops quotes without an order and those whose order was
      // cancelled; `flatMap` keeps the rest as one order each.
      const orders = quotes.flatMap(({ order }) => (order && order.status !== "CANCELLED" ? order : []));
      // Leaves one number for each quote with a positive saving, so the count and the total of
      // `savings` cover the same quotes.
      const saved = partsSuppliers(quotes.map(activityOf)).flatMap((supplier) =>
        supplier.quotes.flatMap((quote) => (quote.saved > 0 ? quote.saved : [])),
      );
      // The company of a need is found through its request; a need whose request isn't in the
      // world is left out.
      const needs = world.partNeeds.filter(
        ({ requestId, createdAt }) =>
          isIn(createdAt) &&
          world.requests.some(({ id, company }) => id === requestId && company === c.var.user.company),
      );
      return c.json({
        quotes: quotes.length,
        withOffers,
        withOffersPercent: sharePercent(withOffers, quotes.length),
        firstOfferMedianHours: withOffers > 0 ? 3.5 : null,
        ordered: orders.length,
        orderedPercent: sharePercent(orders.length, quotes.length),
        orderedTotal: orders.reduce((sum, { total }) => sum + total, 0),
        suppliers: topSuppliers(
          orders.map(({ offer: { supplier }, total }) => {
            // A supplier without a contact is known by name. `activityOf` forms the id in the same
            // way, so both reports group alike.
            return { supplierId: supplier.contactId ?? supplier.name, supplier: supplier.name, total };
          }),
        ),
        savings: { orders: saved.length, total: saved.reduce((sum, roubles) => sum + roubles, 0) },
        needs: needs.length,
        needsResolved: needs.filter(({ status }) => status !== "PENDING").length,
      } satisfies DashboardParts);
    });

    routes.get("/dashboard/parts/suppliers", (c) => {
      const { isIn } = within(c);
      return c.json(partsSuppliers(quotesOf(c, isIn).map(activityOf)));
    });

    routes.get("/dashboard/ratings", (c) => {
      const { closed } = within(c);
      // Requests without a rating leave the list but stay in `closed.length`: with ten closed and
      // four rated, the summary gets 10 and four entries.
      const rated = closed.flatMap(({ id, number, assignedTo, customerRating }): RatedRequest[] =>
        customerRating ? [{ requestId: id, number, engineer: assignedTo, ...customerRating }] : [],
      );
      return c.json(summarizeRatings(closed.length, rated) satisfies RatingsSummary);
    });

    routes.get("/equipment/maintenance-due", (c) => {
      // A machine can yield no row or several from `planRow`; rows in the OK state are then
      // dropped, and the machine's own fields are spread to the top level.
      const due = world.equipment
        .filter(({ company }) => company === c.var.user.company)
        .flatMap((machine) => planRow(world, machine))
        .filter(({ maintenance }) => maintenance.state !== "OK")
        .map(({ equipment, maintenance, openMaintenance }) => ({
          ...equipment,
          maintenance,
          openMaintenance,
        }));
      return c.json(due satisfies MaintenanceDueItem[]);
    });
  },
);

/** Between two moments, of which the second may still be to come. */
function meanHours(spans: readonly (readonly [from: string, to: string | null])[]): number | null {
  // Spans without an end are skipped, not counted as zero: 2 hours, an open span and 4 hours give
  // 3. With no finished span the result is null instead of NaN.
  const hours = spans.flatMap(([from, to]) => (to ? (Date.parse(to) - Date.parse(from)) / 3_600_000 : []));
  return hours.length > 0 ? hours.reduce((sum, one) => sum + one, 0) / hours.length : null;
}

/** What a company has given away on the exchange, and what it has won there. */
function exchangeFigures({ exchange, requests }: World, company: CompanyKey, isIn: (at: string) => boolean) {
  // Both sides' requests can point to one deal object, and the Set counts it once. The time that
  // matters is when the contractor's side was created.
  const deals = [...new Set(requests.flatMap(({ deal }) => deal ?? []))].filter(({ contractors }) =>
    isIn(contractors.createdAt),
  );
  // The deals so far are those of all companies; these two filters keep the ones where this
  // company is the customer or the contractor.
  const given = deals.filter(({ customers }) => customers.company === company);
  const won = deals.filter(({ contractors }) => contractors.company === company);
  const published = exchange.all.filter(
    ({ request, publishedAt }) => request.company === company && isIn(publishedAt),
  );
  // Holds offers still open as well as refused ones. Accepted offers come in through `won`, so
  // three here and two won make five sent.
  const lost = exchange.all.flatMap(({ offers }) =>
    offers.filter(
      (offer) => offer.company === company && offer.status !== "ACCEPTED" && isIn(offer.updatedAt),
    ),
  );
  // A deal without an agreed price adds 0.
  const sumOf = (all: readonly Deal[]) => all.reduce((sum, deal) => sum + (agreedPrice(deal) ?? 0), 0);
  // `awarded` goes by the time of the deal and `published` by that of publication, so a request
  // published earlier can make the first exceed the second. A publication without a deal gives an
  // open span, which `meanHours` skips.
  return {
    published: published.length,
    awarded: given.length,
    avgHoursToAward: meanHours(
      published.map(({ request, publishedAt }) => [publishedAt, request.deal?.contractors.createdAt ?? null]),
    ),
    contractTotal: sumOf(given),
    returned: given.filter(({ customers }) => customers.returnReason !== null).length,
    offersSent: lost.length + won.length,
    offersWon: won.length,
    wonTotal: sumOf(won),
  };
}

function activityOf({ id, number, createdAt, lines, invites, offers, order }: QuoteRecord): QuoteActivity {
  // Absent prices and delivery times of receipt become null, and a quote without an order passes
  // its empty value straight through.
  return {
    id,
    number,
    createdAt,
    lines,
    invites,
    offers: offers.map((offer) => ({
      ...offer,
      // Offers keep no time of their own here.
      createdAt,
      supplierId: offer.supplier.contactId ?? offer.supplier.name,
      supplier: offer.supplier.name,
      own: offer.supplier.contactId !== null,
      deliveryPrice: offer.deliveryPrice ?? null,
      lines: offer.lines.map(({ quoteLineId, price = null }) => ({ quoteLineId, price })),
      withdrawn: offer.status === "WITHDRAWN",
    })),
    order: order && {
      offerId: order.offer.id,
      cancelled: order.status === "CANCELLED",
      total: order.total,
      createdAt: order.orderedAt,
      receivedAt: order.receivedAt ?? null,
    },
  };
}
