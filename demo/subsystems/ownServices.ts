/*
 * Keeps the ties between customers and their own services, and shows the listings that such a
 * service may see first. A tie begins when a customer sends the token of a pending invitation.
 * That adds a connection to world.ownServices and updates both the client's card at the service
 * and the journal in world.companyCards, and disabling updates the same three places. The listing
 * routes read world.exchange instead and pass it through windowOf, which feeds the customer's
 * view, the service's view and the summary of declines.
 */
import { randomUUID } from "node:crypto";
import { z } from "zod";
import type {
  DeclineSummaryRow,
  PriorityConnection,
  PriorityWindow,
} from "@/exchange/priority/priorityRecords";
import { PRIORITY_DECLINE_REASONS } from "@/model/exchange/exchange";
import { AppError } from "@/model/server/errors";
import { bodyOf, notFound } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { ClientRecord } from "./clients";
import { COMPANIES, type CompanyKey } from "./companies";
import { type Listing, openWindow } from "./listings";
import { assertMay, companyRequest } from "./requestRules";

/** A customer's own service, which sees his listings first. */
interface Connection {
  id: string;
  customer: CompanyKey;
  service: CompanyKey;
  /**
   * A disabled tie stays in the list under its id, so it can still be shown and a repeated press
   * can be recognised.
   */
  disabled: boolean;
  /** The customer's card at the service, whose invitation he has taken. */
  client?: ClientRecord;
}

const invitationSchema = z.object({ token: z.string(), action: z.enum(["PREVIEW", "ACCEPT"]) });

/**
 * Returns one window or an empty array, so that flatMap in the routes drops listings without a
 * window.
 */
function windowOf(listing: Listing): PriorityWindow[] {
  const { window, id, request, publishedAt, offers } = listing;
  if (!window) return [];
  // Called before the window's fields are taken out below, so that what it sets on the window gets
  // into the answer.
  openWindow(listing);
  const first = offers.find(({ company }) => company === window.company)?.updatedAt;
  const { until, end, openedAt, declineReason } = window;
  // Minutes from publishing to the company's offer, rounded: published at 10:00:00 and offered at
  // 10:12:40 gives 12.67, shown as 13. Without an offer it stays undefined, and both offer fields
  // are left out of the result.
  const minutes = first && Math.round((Date.parse(first) - Date.parse(publishedAt)) / 60_000);
  return [
    {
      listingId: id,
      title: request.title,
      publishedAt,
      dueAt: until,
      end,
      ...(openedAt && { openedAt }),
      ...(first && { firstOfferAt: first, firstOfferMinutes: Number(minutes) }),
      ...(declineReason && { declineReason }),
    },
  ];
}

/**
 * This tie came from no invitation and has no client, so disabling it changes no card and writes
 * nothing to the journal.
 */
const sample = (): Connection[] => [
  { id: sampleId("connection", 1), customer: "factory", service: "service", disabled: false },
];

export const ownServices = subsystem(sample, (routes, world) => {
  // Leaves out the customer and the client's card, which is the service's own record, and puts the
  // service's name in place of its key.
  const shown = ({ id, service, disabled }: Connection): PriorityConnection => ({
    id,
    name: COMPANIES[service].name,
    disabled,
  });

  routes.get("/priority-connections", (c) =>
    c.json(world.ownServices.filter(({ customer }) => customer === c.var.user.company).map(shown)),
  );

  routes.post("/priority-connections/invite", async (c) => {
    const { token, action } = await bodyOf(c, invitationSchema);
    const { company: customer, fullName: author } = c.var.user;
    assertMay(c.var.user, "company:write");
    const { invitations, journal } = world.companyCards;
    // A card without an invitation yields undefined here, which can't equal the string token, so
    // such cards don't match.
    const client = world.clients.find(({ id }) => invitations.get(id) === token);
    // An unknown token leaves client undefined, whose status is not PENDING either, so one
    // condition covers it, a used invitation and a company that tries to accept its own.
    if (client?.priorityInvitationStatus !== "PENDING" || client.company === customer) {
      throw new AppError("NOT_FOUND", "Приглашение не найдено или больше не действует");
    }
    const service = client.company;
    // The preview returns before anything is written, so the same token can still be accepted
    // afterwards.
    if (action === "PREVIEW") return c.json({ name: COMPANIES[service].name });
    const connection = { id: randomUUID(), customer, service, disabled: false, client };
    // A renewed tie is a new row with a new id, placed first. Older rows for the same pair stay as
    // they are.
    world.ownServices.unshift(connection);
    const at = new Date().toISOString();
    // Leaving PENDING is what uses up the token: a second ACCEPT with it fails the check above.
    // Clearing priorityDisabledAt removes the trace of an earlier tie from the card.
    Object.assign(client, {
      priorityInvitationStatus: "CONNECTED",
      priorityInviteExpiresAt: null,
      kalvorJoinedAt: at,
      priorityDisabledAt: null,
    });
    journal.unshift({ id: randomUUID(), clientId: client.id, event: "CONFIRMED", at, author });
    return c.json(shown(connection), 201);
  });

  routes.post("/priority-connections/:id/disable", (c) => {
    const connection = world.ownServices.find(({ id }) => id === c.req.param("id"));
    assertMay(c.var.user, "company:write");
    // A missing connection gives undefined, which differs from the user's company, so an unknown
    // id and another customer's id get the same answer.
    if (connection?.customer !== c.var.user.company) throw notFound("Связь не найдена");
    // The old value of disabled is taken before the next line overwrites it. Without that the card
    // would never change, and without the test of it an old tie disabled twice would end a newer
    // one on the same card.
    const { client, disabled } = connection;
    connection.disabled = true;
    if (client && !disabled) {
      const at = new Date().toISOString();
      Object.assign(client, { priorityInvitationStatus: "DISABLED", priorityDisabledAt: at });
      const event = { clientId: client.id, event: "DISABLED", at, author: c.var.user.fullName } as const;
      world.companyCards.journal.unshift({ id: randomUUID(), ...event });
    }
    return c.body(null, 204);
  });

  routes.get("/requests/:id/listing/priority-services", (c) => {
    const { company } = companyRequest(world, c);
    const own = world.ownServices.filter(({ customer, disabled }) => customer === company && !disabled);
    // A customer may hold several active ties with one service, so the Set lists that service
    // once.
    const services = [...new Set(own.map(({ service }) => service))];
    return c.json(services.map((key) => ({ id: COMPANIES[key].id, name: COMPANIES[key].name })));
  });

  routes.get("/requests/:id/listing/priority-windows", (c) => {
    const request = companyRequest(world, c);
    return c.json(world.exchange.all.filter((listing) => listing.request === request).flatMap(windowOf));
  });

  // The windows given to this company, whether they are still running or over. The list of windows
  // and the summary of declines both start from it.
  const offeredFirst = (company: CompanyKey) =>
    world.exchange.all.filter(({ window }) => window?.company === company).flatMap(windowOf);
  routes.get("/exchange/priority-windows", (c) => c.json(offeredFirst(c.var.user.company)));

  routes.get("/exchange/priority-decline-summary", (c) => {
    // For days=30 this goes back 2,592,000,000 ms from now. Without the parameter the result is
    // NaN, no date compares as later, and the summary is empty.
    const since = Date.now() - Number(c.req.query("days")) * 86_400_000;
    const reasons = offeredFirst(c.var.user.company)
      .filter(({ publishedAt }) => Date.parse(publishedAt) > since)
      .map(({ declineReason }) => declineReason);
    // Counting over the fixed list of reasons gives the rows a steady order and passes over
    // windows without a reason. Reasons with a count of zero are dropped below.
    const rows = PRIORITY_DECLINE_REASONS.map((reason) => ({
      reason,
      count: reasons.filter((given) => given === reason).length,
    }));
    return c.json(rows.filter(({ count }) => count > 0) satisfies DeclineSummaryRow[]);
  });
});
