/*
 * Lets a claim's recipient turn it into a repair request of his own and offer that on the
 * exchange. The link is a map from claim id to request id, so a claim has at most one order. Both
 * the answers and the checks of the routes come from stateOf, which computes everything afresh
 * from the world. An order must be created before it can be published.
 */
import { AppError } from "@/model/server/errors";
import { dots } from "@/model/text/texts";
import {
  claimServiceOrderCreateSchema,
  claimServiceOrderPublishSchema,
} from "@/model/warranty/factoryBodies";
import type { ClaimServiceOrderState } from "@/warranty/incoming/serviceOrder";
import { bodyOf, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { type ClaimRecord, incomingClaim } from "./claimRecords";
import { COMPANIES, type CompanyKey } from "./companies";
import { newListing } from "./listings";
import { requestRecord } from "./requestRecords";
import { assertMay } from "./requestRules";

/**
 * Publishing hangs below the same path, and all three routes answer with the same state.
 */
const ORDER = "/incoming-claims/:id/service-order";

/** Who repairs the factory's machines for it. */
const DEALERS: CompanyKey[] = ["service", "solo"];

/**
 * Accepted and fulfilled claims count as open too. Drafts don't get this far, since incomingClaim
 * refuses them.
 */
const isOpen = ({ status }: ClaimRecord) => status !== "REJECTED" && status !== "WITHDRAWN";

/**
 * A claim without an entry in the map looks for the id undefined, which no request has, so the
 * result is undefined.
 */
const orderOf = ({ claimOrders, requests }: World, claim: ClaimRecord) =>
  requests.find(({ id }) => id === claimOrders.get(claim.id));

/**
 * Gives the form its choices and tells which steps are possible. Machines must belong to the
 * recipient and be of the claim's brand; sites need only belong to him. A listing with a target
 * reads as DEALER, one without as PUBLIC, and no listing stays null.
 */
function stateOf(world: World, claim: ClaimRecord): ClaimServiceOrderState {
  const order = orderOf(world, claim);
  const isOwn = ({ company }: { company: CompanyKey }) => company === claim.recipient;
  return {
    available: isOpen(claim) && !order,
    order: order
      ? {
          id: order.id,
          number: order.number,
          listing: order.listing && (order.listing.target ? "DEALER" : "PUBLIC"),
          canPublish: order.status === "DRAFT" && !order.onExchange,
        }
      : null,
    machines: world.equipment
      .filter((machine) => isOwn(machine) && machine.manufacturer === claim.fields.equipment.manufacturer)
      .map(({ id, inventoryNumber, model }) => ({ id, label: dots(inventoryNumber, model) })),
    sites: world.sites
      .filter(isOwn)
      .map(({ id, name, address }) => ({ id, label: dots(name, address !== name && address) })),
    dealers: DEALERS.map((key) => ({ id: COMPANIES[key].id, label: COMPANIES[key].name })),
  };
}

/** The requests that a factory makes from its claims, by the claims' ids. */
export const claimOrders = subsystem(
  () => new Map<string, string>(),
  (routes, world) => {
    routes.get(ORDER, (c) => c.json(stateOf(world, incomingClaim(world, c))));

    routes.post(ORDER, async (c) => {
      const { equipmentId, siteId, description } = await bodyOf(c, claimServiceOrderCreateSchema);
      const claim = incomingClaim(world, c);
      assertMay(c.var.user, "request:create");
      // The state is read before the request is made; afterwards the claim would already count as
      // handed over.
      const { available, machines, sites } = stateOf(world, claim);
      if (!available) throw new AppError("INVALID_TRANSITION", "Работы по рекламации уже переданы");
      const machine = world.equipment.find(({ id }) => id === equipmentId);
      const site = world.sites.find(({ id }) => id === siteId);
      // The lookups above search the machines and sites of all companies by id. This check narrows
      // them to what the recipient was offered, so a foreign id, or his own machine of another
      // brand, is not found.
      const isKnown = machines.some(({ id }) => id === equipmentId) && sites.some(({ id }) => id === siteId);
      if (!machine || !site || !isKnown) throw notFound("Машина или объект не найдены");
      const title = `Работы по рекламации ${claim.number}`;
      const written = { title, description, type: "REPAIR", status: "DRAFT", age: 0 } as const;
      // The sequence follows the count of requests: with 12 in the world, the new one gets 13.
      const request = requestRecord({ ...written, machine, site }, world.requests.length + 1, world);
      world.requests.push(request);
      // Needed together with the push above: orderOf takes the id from this map and then searches
      // the requests for it.
      world.claimOrders.set(claim.id, request.id);
      return c.json(stateOf(world, claim), 201);
    });

    routes.post(`${ORDER}/publish`, async (c) => {
      const { dealerId, city, offersHours } = await bodyOf(c, claimServiceOrderPublishSchema);
      const claim = incomingClaim(world, c);
      assertMay(c.var.user, "exchange:publish");
      const request = orderOf(world, claim);
      // Uses the same canPublish that the client was shown, so a request that has left DRAFT or is
      // on the exchange cannot be published again.
      if (!request || !stateOf(world, claim).order?.canPublish)
        throw new AppError("INVALID_TRANSITION", "Заявка уже передана");
      // Without a dealerId the target stays null and the listing is public. An id outside the list
      // of dealers is refused below, so a mistyped dealer doesn't open the work to everyone.
      const target = DEALERS.find((key) => COMPANIES[key].id === dealerId) ?? null;
      if (dealerId && !target) throw notFound("Дилер не найден");
      const listing = newListing({ request, city, offersHours, target });
      // The same listing is kept twice, under its request's id and in the common list with the
      // newest first; both must hold the one object, or later changes would show in only one
      // place.
      world.exchange.listings.set(request.id, listing);
      world.exchange.all.unshift(listing);
      return c.json(stateOf(world, claim));
    });
  },
);
