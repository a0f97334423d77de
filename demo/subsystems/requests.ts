/*
 * Serves the demo's request list, the detail of one request and the steps that move it along. The
 * list keeps what the user may see and the query wants, sorts it by a key from `SORTS` and cuts
 * out a page. Both step routes end in `stepOf`, where `takeStep` decides and changes the request,
 * and the effects on listing, equipment, stock and act follow. Those effects read the request
 * after the change, so they must stay behind `takeStep`.
 */
import type { Context } from "hono";
import { externalStepSchema } from "@/model/exchange/agreementBodies";
import type { ExchangeFilter } from "@/model/exchange/exchange";
import { PRIORITIES } from "@/model/requests/requestCodes";
import type { RequestListPage } from "@/model/requests/requestList";
import { type ListRequestsQuery, listRequestsSchema } from "@/model/requests/requestQueries";
import { bodyOf, type Env, queryOf } from "../http";
import { subsystem } from "../subsystem";
import { noteMeasured } from "./acceptance";
import { keepAct } from "./actTotals";
import { inheritedPermits } from "./assignment";
import { followVerdict } from "./claimRecords";
import { actOf } from "./deals";
import { noteService, readHours } from "./equipment";
import { assignedWindow } from "./fieldWorkRecords";
import { closeListing } from "./listings";
import type { RequestRecord } from "./requestRecords";
import { canSee, companyRequest, detailFor, listItem, visibleRequest } from "./requestRules";
import { isStep, takeStep } from "./requestSteps";
import { takeUsed } from "./requestStock";
import { sampleRequests } from "./sampleRequests";
import { templatesOf } from "./templates";

/**
 * The views overlap: a contractor's request in COMPLETED_BY_ENGINEER fits both `contracted` and
 * `review`.
 */
const ON_EXCHANGE: Record<ExchangeFilter, (request: RequestRecord) => boolean> = {
  listed: ({ onExchange }) => onExchange,
  // A request with no listing gives undefined, not 0, for the offers and so stays out of this
  // view, as does a listing with a target.
  noOffers: ({ onExchange, listing }) => onExchange && !listing?.target && listing?.offersCount === 0,
  contracted: ({ contractor, status }) => contractor !== null && status !== "CLOSED",
  review: ({ contractor, status }) => contractor !== null && status === "COMPLETED_BY_ENGINEER",
  incoming: ({ source }) => source !== null,
};

/** Whether a request fits one value of the query. */
const FILTERS: {
  /**
   * Ties each filter to the type of its own query field. Fields without a filter, such as `page`
   * or `sort`, don't narrow the list.
   */
  readonly [F in keyof ListRequestsQuery]?: (
    request: RequestRecord,
    wanted: NonNullable<ListRequestsQuery[F]>,
  ) => boolean;
} = {
  status: ({ status }, wanted) => wanted.includes(status),
  assignedToId: ({ assignedTo }, id) => assignedTo?.id === id,
  clientId: ({ client }, id) => client?.id === id,
  equipmentId: ({ equipment }, id) => equipment.id === id,
  siteId: ({ site }, id) => site.id === id,
  type: ({ type }, wanted) => type === wanted,
  priority: ({ priority }, wanted) => priority === wanted,
  // `join` turns a missing client or act into empty text, so the word "undefined" is never
  // matched. As the fields form one string, a search may also run from the end of one into the
  // next.
  search: (request, text) => {
    const { number, title, equipment, site, client } = request;
    return [
      number,
      title,
      equipment.inventoryNumber,
      equipment.model,
      site.name,
      client?.name,
      actOf(request)?.number,
    ]
      .join(" ")
      .toLowerCase()
      .includes(text.toLowerCase());
  },
  // Both ends are inclusive and compared as moments, so texts with different time offsets still
  // compare rightly.
  dateFrom: ({ createdAt }, from) => Date.parse(createdAt) >= Date.parse(from),
  dateTo: ({ createdAt }, to) => Date.parse(createdAt) <= Date.parse(to),
  exchange: (request, wanted) => ON_EXCHANGE[wanted](request),
  // Opening the detail as the assignee sets `assigneeSeenAt`, which takes the request out of this
  // view.
  unseen: ({ status, assignedTo, assigneeSeenAt }) =>
    status === "ASSIGNED" && assignedTo !== null && assigneeSeenAt === null,
  // A request without a planned date falls out as soon as either bound is given.
  plannedFrom: ({ plannedAt }, from) => plannedAt !== null && Date.parse(plannedAt) >= Date.parse(from),
  plannedTo: ({ plannedAt }, to) => plannedAt !== null && Date.parse(plannedAt) <= Date.parse(to),
  overdue: (request) => listItem(request).isOverdue,
};

/**
 * The filters given must all hold; one left undefined in the query is skipped. The cast is needed
 * because `Object.entries` loses the tie between a name and its value type.
 */
function fits(request: RequestRecord, query: ListRequestsQuery): boolean {
  return Object.entries(FILTERS).every(([name, filter]) => {
    const wanted = query[name as keyof ListRequestsQuery];
    return (
      wanted === undefined ||
      (filter as (request: RequestRecord, wanted: unknown) => boolean)(request, wanted)
    );
  });
}

/**
 * Dates sort as text, which follows time as long as they share one ISO format. "2025-03-01" comes
 * before "9", so requests without a plan end an ascending list and open a descending one.
 */
const SORTS: Record<ListRequestsQuery["sort"], (request: RequestRecord) => string | number> = {
  createdAt: ({ createdAt }) => createdAt,
  // Without a date last, as in a list by date.
  plannedAt: ({ plannedAt }) => plannedAt ?? "9",
  // The place in `PRIORITIES` sets the order, not the alphabet; reordering that list reorders this
  // sort.
  priority: ({ priority }) => PRIORITIES.indexOf(priority),
  number: ({ number }) => number,
};

// An id, so that other parts' calls such as "/requests/calendar" pass by.
const REQUEST = "/requests/:id{[0-9a-f-]+}";

export const requests = subsystem(sampleRequests, (routes, world) => {
  routes.get("/requests", (c) => {
    const query = queryOf(c, listRequestsSchema);
    const { page, pageSize, sort, order } = query;
    const direction = order === "asc" ? 1 : -1;
    // Visibility is applied before counting, so `total` doesn't reveal requests the user can't
    // see. Equal keys keep their order from `world.requests` in both directions.
    const found = world.requests
      .filter((request) => canSee(c.var.user, request) && fits(request, query))
      .map((request) => ({ request, key: SORTS[sort](request) }))
      .sort((a, b) => (a.key < b.key ? -direction : a.key > b.key ? direction : 0));
    // Pages count from 1: page 2 of 20 takes indexes 20 to 39. A page past the end is empty while
    // `total` stays the same.
    const items = found.slice((page - 1) * pageSize, page * pageSize).map(({ request }) => {
      const number = actOf(request)?.number;
      // Tells the reader that the search hit the act's number, which may not be evident from the
      // title. Otherwise the spread of a false value adds no field.
      const isFound = !!query.search && number?.toLowerCase().includes(query.search.toLowerCase());
      return { ...listItem(request), ...(isFound && { matchedAct: number }) };
    });
    return c.json({
      items,
      total: found.length,
      totalCapped: false,
      page,
      pageSize,
    } satisfies RequestListPage);
  });

  // The `REQUEST` pattern can't take this path for an id, since "failed-units" has letters outside
  // a to f.
  routes.get("/requests/failed-units", (c) => c.json(["Гидронасос", "Гидроцилиндр", "Стартер"]));

  routes.get(REQUEST, (c) => {
    const { user } = c.var;
    const request = visibleRequest(world, c);
    // This read also writes: the assignee's first opening is recorded and `??=` keeps that time on
    // later ones. Other users' visits don't count.
    if (request.assignedTo?.id === user.id) request.assigneeSeenAt ??= new Date().toISOString();
    return c.json({
      ...detailFor(user, request),
      inheritedPermits: inheritedPermits(world, request),
      workTypes: templatesOf(world, user, request),
    });
  });

  // Uses `companyRequest`, not `visibleRequest`, so an engineer who lost the request hears
  // NOT_ASSIGNEE rather than NOT_FOUND.
  const stepOf = (c: Context<Env>, name: string, body: unknown) => {
    const { user } = c.var;
    const request = companyRequest(world, c);
    const moment = { request, user, users: world.users, now: new Date().toISOString() };
    // The window is prepared before the step but kept after it, so a step that `takeStep` refuses
    // by throwing leaves no window behind. The body matters here for "assign" alone.
    const keepWindow = assignedWindow(world, request, name === "assign" ? body : undefined);
    takeStep(name, moment, body, c.req.header("If-Match"));
    keepWindow();
    const listing = world.exchange.listings.get(request.id);
    // Holds after whichever step was taken: once the request is past DRAFT, a listing still open
    // is withdrawn.
    if (request.status !== "DRAFT" && listing?.status === "OPEN") closeListing(listing, "WITHDRAWN");
    if (name === "complete") {
      noteMeasured(world, request, body);
      // The hours come from the request as the step left it, not from the raw body.
      readHours(world, request.equipment.id, request.equipmentHoursAtWork);
      followVerdict(world, request);
    }
    // A refused close never gets here, so it touches neither act nor stock.
    if (name === "close") {
      keepAct(request);
      takeUsed(world, request);
      if (request.type === "MAINTENANCE") noteService(world, request);
    }
    return c.json(detailFor(user, request));
  };

  // Stands before the `:step` route, which would match this path as well. The step's name comes in
  // the body, so "ACCEPT" becomes "accept", and no further body is handed on.
  routes.post(`${REQUEST}/external-step`, async (c) => {
    const { step } = await bodyOf(c, externalStepSchema);
    return stepOf(c, step.toLowerCase(), undefined);
  });

  routes.post(`${REQUEST}/:step`, async (c, next) => {
    const name = c.req.param("step");
    // Other subsystems own paths of the same shape, such as photos and additions; `next` lets them
    // answer.
    if (!isStep(name)) return next();
    // A step like "accept" may come with no body, so unreadable JSON becomes undefined and the
    // step itself judges whether it needs one.
    return stepOf(c, name, await c.req.json().catch(() => undefined));
  });
});
