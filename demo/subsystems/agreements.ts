/*
 * Keeps the fleet's standing contracts, shows their budgets and deadlines, and sends a draft
 * request straight to the contractor of one. A contract doesn't hold its requests but names them
 * by title; budgets and deadlines are worked out from the live requests at each call, so a
 * cancelled or finished one counts correctly without any update here. The fleet sees and edits its
 * contracts, while a contractor gets only the number, customer and budget of its own.
 */
import type { Context } from "hono";
import type {
  Agreement,
  AgreementBudget,
  AgreementDeadlineCheck,
  AgreementDeadlineGroup,
  ContractorAgreement,
} from "@/exchange/agreements/agreementRecords";
import { sendToContractorSchema, updateAgreementSchema } from "@/model/exchange/agreementBodies";
import { cityFromAddress } from "@/model/exchange/listingTexts";
import { AppError } from "@/model/server/errors";
import { bodyOf, type Env, notFound } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { actTotal } from "./actTotals";
import { COMPANIES, type CompanyKey } from "./companies";
import { isCancelled } from "./deals";
import { newListing } from "./listings";
import { AGREEMENT, type RequestRecord } from "./requestRecords";
import { assertMay } from "./requestRules";

/** Of the fleet with one of its contractors. */
interface Contract extends Pick<Agreement, "id" | "name" | "number" | "laborRate" | "responseHours"> {
  /** None for a contractor outside the platform. */
  contractor: CompanyKey | null;
  /**
   * Only passed on with the deadlines. The dueAt of each check is stored separately, so a change
   * here moves no deadline.
   */
  repairHours: number | null;
  isActive: boolean;
  expired: boolean;
  /**
   * Null means that there is no limit, so nothing remaining can be computed either.
   */
  limit: number | null;
  /** For works from before the platform. */
  accepted: number;
  /** The titles of the requests under it, with what is checked about them. */
  works: { title: string; checks: AgreementDeadlineCheck[] }[];
}

/**
 * The given fields are spread last and win over the defaults, so a sample names only what is
 * special about it.
 */
const contract = (number: number, contractor: CompanyKey, more: Partial<Contract>): Contract => ({
  id: sampleId("agreement", number),
  name: COMPANIES[contractor].name,
  contractor,
  number: `${number}/26`,
  laborRate: null,
  responseHours: null,
  repairHours: null,
  isActive: true,
  expired: false,
  limit: null,
  accepted: 0,
  works: [],
  ...more,
});

function sample(): Contract[] {
  // Counted from the moment the sample is made, with negative hours in the past. This keeps a
  // deadline six hours ahead, whatever the day.
  const at = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString();
  return [
    contract(12, "service", {
      laborRate: 2600,
      responseHours: 8,
      repairHours: 72,
      limit: 100_000,
      works: [
        {
          title: "Не держит давление гидросистема",
          checks: [
            { kind: "RESPONSE", dueAt: at(-90), state: "LATE", doneAt: at(-80) },
            { kind: "REPAIR", dueAt: at(6), state: "SOON", doneAt: null },
          ],
        },
        {
          title: "Ремонт гидромотора хода",
          checks: [{ kind: "RESPONSE", dueAt: at(-300), state: "ON_TIME", doneAt: at(-310) }],
        },
      ],
    }),
    contract(14, "solo", { laborRate: 1900, responseHours: 24 }),
    contract(9, "factory", { expired: true, limit: 300_000, accepted: 95_500.5 }),
    {
      ...contract(17, "factory", {}),
      id: AGREEMENT.id,
      name: AGREEMENT.name,
      contractor: null,
      works: [{ title: "Ремонт поворотного редуктора", checks: [] }],
    },
  ];
}

/** What the works under a contract come to. */
function budgetOf(world: World, { limit, works, accepted: earlier }: Contract): AgreementBudget {
  // Titles are the only link between contract and request, so a request with a changed title would
  // drop out of the budget. The contractor's own record of the deal is skipped, or the sum would
  // count twice.
  const given = world.requests.filter(
    (request) =>
      request.company === "fleet" &&
      !isCancelled(request) &&
      works.some(({ title }) => title === request.title),
  );
  // The act comes first, as it has the final sum, then the price of the deal. Null means that
  // neither is known, which differs from a price of 0.
  const priceOf = (request: RequestRecord) => actTotal(request) ?? request.contractor?.price ?? null;
  const sumOf = (isClosed: boolean) =>
    given
      .filter(({ status }) => (status === "CLOSED") === isClosed)
      .reduce((sum, request) => sum + (priceOf(request) ?? 0), 0);
  // Closed requests count as accepted, on top of the sum from earlier works; all others are only
  // committed.
  const [accepted, openCommitted] = [earlier + sumOf(true), sumOf(false)];
  // Unpriced requests add 0 to the sum, so their number is given apart to show that the committed
  // sum is incomplete.
  const openUnpriced = given.filter(
    (request) => request.status !== "CLOSED" && priceOf(request) === null,
  ).length;
  // With a limit of 100 000, nothing accepted and 90 000 committed, 10 000 remains. It may go
  // below zero when the works exceed the limit.
  const remaining = limit === null ? null : limit - accepted - openCommitted;
  return { limit, accepted, openCommitted, remaining, openUnpriced };
}

const shown = (world: World, known: Contract): Agreement => {
  const { id, name, number, contractor, isActive, expired, laborRate, responseHours } = known;
  // Null for a contractor outside the platform, who then appears by the name of the contract
  // alone.
  const company = contractor && { id: COMPANIES[contractor].id, name };
  const terms = { isActive, expired, laborRate, responseHours };
  return { id, name, number, contractor: company, ...terms, budget: budgetOf(world, known) };
};

/** A repair that is finished has kept its deadline, or missed it. */
function checkOf(check: AgreementDeadlineCheck, { completedAt }: RequestRecord): AgreementDeadlineCheck {
  if (check.kind !== "REPAIR" || !completedAt) return check;
  // Both times are ISO strings in one format, so comparing them as text compares the moments.
  // Finishing exactly at the deadline is still on time.
  return { ...check, doneAt: completedAt, state: completedAt <= check.dueAt ? "ON_TIME" : "LATE" };
}

function deadlinesOf({ requests }: World, known: Contract): AgreementDeadlineGroup {
  const under = known.works.flatMap(({ title, checks }) => {
    // Each title in works has to match a request of the fleet; the next line reads the result
    // without a check.
    const request = requests.find((one) => one.company === "fleet" && one.title === title)!;
    if (isCancelled(request)) return [];
    const { id, number } = request;
    return { id, number, title, checks: checks.map((check) => checkOf(check, request)) };
  });
  const states = under.flatMap(({ checks }) => checks.map(({ state }) => state));
  const count = (wanted: string) => states.filter((state) => state === wanted).length;
  return {
    agreementId: known.id,
    contractor: known.name,
    number: known.number,
    repairHours: known.repairHours,
    overdue: count("OVERDUE"),
    soon: count("SOON"),
    late: count("LATE"),
    requests: under,
  };
}

/** The fleet's standing contracts. */
export const agreements = subsystem(sample, (routes, world) => {
  // For any other company the list is empty, so named answers with "not found" and doesn't reveal
  // that the contract exists.
  const ownOf = ({ company }: { company: CompanyKey }) => (company === "fleet" ? world.agreements : []);
  const named = (c: Context<Env>): Contract => {
    const known = ownOf(c.var.user).find(({ id }) => id === c.req.param("id"));
    if (!known) throw notFound("Договор не найден");
    return known;
  };

  routes.get("/agreements", (c) => {
    assertMay(c.var.user, "agreement:read");
    return c.json(ownOf(c.var.user).map((known) => shown(world, known)));
  });

  routes.get("/agreements/deadlines", (c) => {
    assertMay(c.var.user, "agreement:read");
    const groups = ownOf(c.var.user).map((known) => deadlinesOf(world, known));
    // A contract without works, or with cancelled ones only, has no deadlines to show and is left
    // out.
    return c.json(groups.filter(({ requests }) => requests.length > 0));
  });

  routes.get("/agreements/as-contractor", (c) => {
    assertMay(c.var.user, "exchange:offer");
    // A contract with a null contractor matches no user's company.
    const taken = world.agreements.filter(({ contractor }) => contractor === c.var.user.company);
    const customer = { name: COMPANIES.fleet.name };
    return c.json(
      taken.map((known) => ({
        id: known.id,
        number: known.number,
        customer,
        budget: budgetOf(world, known),
      })) satisfies ContractorAgreement[],
    );
  });

  routes.patch("/agreements/:id", async (c) => {
    const { budgetLimit, repairHours } = await bodyOf(c, updateAgreementSchema);
    assertMay(c.var.user, "agreement:write");
    const known = named(c);
    // A field that is left out changes nothing, while null removes the limit.
    if (budgetLimit !== undefined) known.limit = budgetLimit;
    if (repairHours !== undefined) known.repairHours = repairHours;
    return c.json(shown(world, known));
  });

  routes.post("/agreements/:id/send", async (c) => {
    const { requestId, wantedStartAt = null } = await bodyOf(c, sendToContractorSchema);
    assertMay(c.var.user, "exchange:publish");
    const { contractor, isActive, expired, responseHours } = named(c);
    // A contractor outside the platform has no account to receive the listing, so such a contract
    // is refused like an expired one.
    if (!contractor || !isActive || expired) throw new AppError("INVALID_TRANSITION", "Договор не действует");
    const request = world.requests.find(({ id }) => id === requestId);
    // A missing request and one of another company get the same answer.
    if (request?.company !== c.var.user.company) throw notFound("Заявка не найдена");
    if (request.status !== "DRAFT" || request.onExchange) {
      throw new AppError("INVALID_TRANSITION", "Заявка уже на бирже или в работе");
    }
    // The target names the one contractor that the listing is meant for. The hours for offers are
    // passed only if the contract sets a response time.
    const listing = newListing({
      request,
      wantedStartAt,
      city: cityFromAddress(request.site.address),
      target: contractor,
      ...(responseHours && { offersHours: responseHours }),
    });
    // The listing is kept twice, by request id and in the list with the newest first; both have to
    // hold the same object, or later changes to one would not show in the other.
    world.exchange.listings.set(request.id, listing);
    world.exchange.all.unshift(listing);
    return c.json(request.listing, 201);
  });
});
