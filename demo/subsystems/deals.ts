import type {
  ContractChange,
  ContractorReview,
  RequestContractorInfo,
  RequestSourceInfo,
  ReviewComplaint,
} from "@/model/exchange/exchangeDeals";
import { toKopecks, toRubles } from "@/model/money/money";
import type { ActRevisionRow, OfferScope } from "@/model/requests/actParts";
import type { RequestStatus } from "@/model/requests/requestCodes";
import type { World } from "../world";
import { COMPANIES } from "./companies";
import type { RequestRecord } from "./requestRecords";

/** A deal of the exchange: the customer's request, and the contractor's own for the same works. */
export interface Deal {
  customers: RequestRecord;
  contractors: RequestRecord;
  /** Without the additions that were approved since. */
  price: number | null;
  /** The customer pays before the works, not after them. */
  prepaid: boolean;
  promisedAt: string | null;
  /** Whom a fleet's dispatcher may call. */
  dispatcher: { fullName: string; phone: string } | null;
  changes: ContractChange[];
  /** What of the approved additions each offered sum includes, in kopecks, by the offer's id. */
  included: Map<string, number>;
  /** The act's rows, and for which of the agreed sums they account. */
  issued: { rows: ActRevisionRow[]; agreed: ActRevisionRow[] } | null;
  review: ContractorReview | null;
  complaint: ReviewComplaint | null;
}

interface Terms {
  price: number | null;
  promisedAt: string | null;
  prepaid?: boolean;
  scope?: OfferScope;
}

const PHONE = "+7 900 555-00-00";

/** Ties both requests together: from now on each shows the other's side. */
export function makeDeal(
  world: World,
  customers: RequestRecord,
  contractors: RequestRecord,
  { scope, prepaid = false, ...terms }: Terms,
): Deal {
  const dispatcher = world.users.find(
    ({ company, role }) => company === contractors.company && (role === "DISPATCHER" || role === "OWNER"),
  );
  const deal: Deal = {
    ...terms,
    prepaid,
    customers,
    contractors,
    dispatcher: dispatcher ? { fullName: dispatcher.fullName, phone: dispatcher.phone } : null,
    changes: [],
    included: new Map(),
    issued: null,
    review: null,
    complaint: null,
  };
  // The act is the contractor's alone.
  Object.assign(customers, { deal, act: null, contractorName: COMPANIES[contractors.company].name });
  Object.assign(contractors, {
    deal,
    exchangeScope: scope,
    client: null,
    additionTerms: {
      laborRate: 2500,
      vatRate: 22,
      customerInKalvor: true,
      signLimit: 50_000,
      customerName: COMPANIES[customers.company].name,
    },
  });
  return deal;
}

/** The additions that the customer has agreed to pay for. */
export const paidAdditions = ({ contractors }: Deal) =>
  contractors.additions.filter(({ status, total }) => status === "APPROVED" && total !== null);

const paidKopecks = (deal: Deal) =>
  paidAdditions(deal).reduce((sum, { total }) => sum + toKopecks(total ?? 0), 0);

/** What the works come to, with the approved additions in it. */
export const agreedPrice = (deal: Deal): number | null =>
  deal.price === null ? null : toRubles(toKopecks(deal.price) + paidKopecks(deal));

/** The contractor offers a sum for everything, with the additions that are approved by now. */
export function noteOffer(deal: Deal, offerId: string): void {
  deal.included.set(offerId, paidKopecks(deal));
}

/** Both sides agree on an offered sum: what was approved since then comes on top. */
export function agreeOn(deal: Deal, offerId: string, sum: number): void {
  deal.price = toRubles(toKopecks(sum) - (deal.included.get(offerId) ?? 0));
}

/** The works of a deal have the contractor's act, on both sides. */
export const actOf = ({ act, deal }: RequestRecord) => act ?? deal?.contractors.act ?? null;

/** Called off by either side. */
export const isCancelled = ({ status, deal }: RequestRecord): boolean =>
  [status, deal?.customers.status, deal?.contractors.status].includes("CANCELLED");

export function contractorOf(request: RequestRecord): RequestContractorInfo | null {
  const { deal } = request;
  if (deal?.customers !== request) return null;
  const { contractors, promisedAt, dispatcher, changes, review } = deal;
  const { id, name, mode } = COMPANIES[contractors.company];
  const { number, status, assignedTo, engineerReport, engineerHours, equipmentHoursAtWork } = contractors;
  return {
    company: { id, name, mode, phone: PHONE },
    price: agreedPrice(deal),
    promisedAt,
    ...(COMPANIES[request.company].mode === "FLEET_OWNER" && { dispatcherContact: dispatcher }),
    request: {
      number,
      status,
      assignee: assignedTo && { fullName: assignedTo.fullName, phone: assignedTo.phone },
      engineerReport,
      engineerHours,
      equipmentHoursAtWork,
      completedAt: contractors.completedAt,
      parts: contractors.parts.map(({ name, article, quantity, unit }) => ({
        name,
        article,
        quantity,
        unit,
      })),
      photos: contractors.photos.map((photo) => ({
        id: photo.id,
        url: `/api/v1/requests/${request.id}/photos/${photo.id}`,
      })),
      act: contractors.act && { number: contractors.act.number },
    },
    changes,
    review,
    reviewBlocked: null,
  };
}

export function sourceOf(request: RequestRecord): RequestSourceInfo | null {
  const { deal } = request;
  if (deal?.contractors !== request) return null;
  const { customers, changes, review, complaint } = deal;
  return {
    customer: { name: COMPANIES[customers.company].name, phone: PHONE },
    number: customers.number,
    price: agreedPrice(deal),
    // Nobody else has a place to approve one.
    estimateExpected: COMPANIES[customers.company].mode === "FLEET_OWNER",
    changes,
    review,
    reviewComplaint: complaint,
  };
}

/** Where the customer's request stands while the contractor's is not simply under way. */
const SHOWN_AS: { readonly [S in RequestStatus]?: RequestStatus } = {
  DRAFT: "ASSIGNED",
  CANCELLED: "ASSIGNED",
  // Until the customer accepts the works himself.
  CLOSED: "COMPLETED_BY_ENGINEER",
};

/** One side has moved: the other follows. */
export function followDeal(moved: RequestRecord): void {
  const { customers, contractors } = moved.deal!;
  const updatedAt = moved.updatedAt;
  shareAdditions(moved, moved === contractors ? customers : contractors);
  if (moved === contractors) {
    if (customers.status === "CLOSED" || customers.status === "CANCELLED") return;
    const { status, arrivedAt, completedAt } = contractors;
    Object.assign(customers, { status: SHOWN_AS[status] ?? status, arrivedAt, completedAt, updatedAt });
  } else if (customers.status === "ON_OBJECT" && contractors.status === "COMPLETED_BY_ENGINEER") {
    const { status, returnReason } = customers;
    Object.assign(contractors, { status, returnReason, completedAt: null, updatedAt });
  }
}

/** The customer sees what was sent to him or signed by him, and the contractor how he has decided. */
function shareAdditions({ additions }: RequestRecord, other: RequestRecord): void {
  const shared = additions
    .filter(({ sentAt, signedAt }) => sentAt ?? signedAt)
    .map((addition) => ({ ...addition, requestId: other.id }));
  const kept = other.additions.filter(({ id }) => !shared.some((addition) => addition.id === id));
  other.additions = [...kept, ...shared].sort((a, b) => a.seq - b.seq);
}
