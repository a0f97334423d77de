/*
 * Decides which sections a request's card shows, in what order, and which of them a link leads to.
 * SECTIONS is one ordered table whose conditions read nothing but the view; cardSections filters
 * it and resolves each anchor to a plain string. The rows do not know of each other, so sections
 * that must not appear together have to carry opposite conditions. Moving a row moves its section
 * on the screen.
 */
import { canReadRepairCosts } from "@/finance/repairCosts";
import { isOpenForPlanning, STATUS_META } from "@/model/requests/requestCodes";
import { canExtractCommercialWarranty, canMarkCommercialWarranty } from "@/model/warranty/commercialWarranty";
import type { CardView } from "./cardView";

/**
 * An anchor may stand on several rows, and a link leads to each one shown. CLARIFICATION and PARTS
 * stay unambiguous because their rows exclude each other: with or without a contractor, fleet or
 * not.
 */
interface SectionRow {
  name: string;
  when(view: CardView): boolean;
  /** The section that a link with this `approval` leads to. */
  anchor?: string | ((view: CardView) => string | undefined);
}

const always = () => true;
/**
 * Shared by reschedule and lateReschedule, which split it by repairRisk so that at most one of
 * them shows. An editable request in ON_OBJECT gives reschedule; add a repairRisk, even an empty
 * object, and it gives lateReschedule further down.
 */
const mayMove = ({ request: { editable, status } }: CardView) =>
  editable && status !== "COMPLETED_BY_ENGINEER" && !STATUS_META[status].terminal;

/**
 * Used with both signs: a fleet gets the PARTS anchor on partApprovals, other companies on
 * purchases.
 */
const isFleet = ({ user }: CardView) => user.companyMode === "FLEET_OWNER";
/**
 * Takes the request, not the view as its neighbours do. CANCELLED does not count as done, so a
 * cancelled request gets no stockReconciliation.
 */
const isDone = ({ status }: CardView["request"]) => status === "COMPLETED_BY_ENGINEER" || status === "CLOSED";

/** The card from top to bottom. A section that has nothing to say may also stay away by itself. */
const SECTIONS = [
  { name: "number", when: always },
  { name: "queuedSteps", when: always },
  { name: "sync", when: ({ isAssignee }) => isAssignee },
  { name: "status", when: always },
  { name: "prepayment", when: ({ request }) => request.awaitingPrepayment },
  { name: "title", when: always },
  // To a customer the questions of his contractor come first.
  { name: "contractorQuestions", when: ({ request }) => !!request.contractor, anchor: "CLARIFICATION" },
  { name: "deadline", when: ({ deadline }) => !!deadline },
  { name: "returned", when: ({ request }) => !!request.returnReason && request.status === "ON_OBJECT" },
  { name: "reschedule", when: (view) => mayMove(view) && !view.request.partsWait?.repairRisk },
  { name: "fieldWork", when: isFleet },
  { name: "arrival", when: ({ showsArrival }) => showsArrival },
  { name: "links", when: always },

  { name: "partsWait", when: ({ request }) => !!request.partsWait },
  { name: "lateDelivery", when: ({ request }) => !!request.partsWait?.repairRisk },
  { name: "lateOrder", when: ({ request, stockRead }) => stockRead && !!request.partsWait?.repairRisk },
  // Beside the delivery that makes a later date necessary.
  { name: "lateForecast", when: ({ request }) => !!request.partsWait?.repairRisk },
  { name: "lateReschedule", when: (view) => mayMove(view) && !!view.request.partsWait?.repairRisk },
  { name: "partReceipts", when: always },
  {
    name: "siteReceive",
    // What is received here counts as used in the repair.
    when: ({ request }) => !!request.partsWait && !STATUS_META[request.status].terminal,
  },
  { name: "visits", when: always },
  { name: "partApprovals", when: isFleet, anchor: "PARTS" },
  { name: "repeat", when: ({ request }) => !!request.repeatOf },
  { name: "rating", when: ({ request }) => !!request.customerRating },
  { name: "declined", when: ({ request }) => !!request.declined },
  { name: "forecast", when: ({ request }) => !request.partsWait?.repairRisk },
  { name: "templates", when: always },
  { name: "dealFinance", when: always },
  {
    name: "commercialWarranty",
    // Leaves out both sides of a deal, a request with a source and one with a contractor. For a
    // manager with claims, a CLOSED REPAIR shows this section; the same repair with a contractor
    // does not.
    when: ({ request, user, claims }) =>
      user.companyMode === "SERVICE_CENTER" &&
      claims &&
      !request.source &&
      !request.contractor &&
      canExtractCommercialWarranty(request.type, request.status),
    anchor: "CLAIM",
  },
  {
    name: "warrantyVisit",
    // A warranty request that has a source falls to the next row instead, which asks for the
    // source alone, whatever the type.
    when: ({ request }) => request.type === "WARRANTY" && !request.source,
  },
  { name: "crewWarrantyVisit", when: ({ request }) => !!request.source },
  { name: "repeatWarranty", when: always },
  { name: "custody", when: ({ request }) => !request.contractor },
  { name: "stockReconciliation", when: ({ request }) => !request.contractor && isDone(request) },
  {
    name: "repairCosts",
    // A contractor hides the costs before the role is even looked at.
    when: ({ request, user }) => !request.contractor && canReadRepairCosts(user.role, user.companyMode),
    anchor: "COSTS",
  },
  // A link to a fleet's parts means those that wait for its approval.
  { name: "purchases", when: always, anchor: (view) => (isFleet(view) ? undefined : "PARTS") },
  { name: "reconciliation", when: ({ comparesEstimate }) => comparesEstimate },
  { name: "diagnostics", when: ({ request }) => !!request.diagnostics },
  { name: "lotChecks", when: ({ ownLots, request }) => ownLots && !request.client },
  { name: "lotSharing", when: ({ ownLots, companyWrite }) => ownLots && companyWrite },
  { name: "acceptance", when: ({ hasBeenHandedIn }) => hasBeenHandedIn },
  {
    name: "templateFromRepair",
    // A request without an agreement passes the test for an external one, because the optional
    // chain gives undefined.
    when: ({ request, user, addCatalog }) =>
      request.status === "CLOSED" &&
      !request.contractor &&
      !request.agreement?.external &&
      !user.fleetBranchName &&
      addCatalog,
  },
  { name: "clarifications", when: ({ request }) => !request.contractor, anchor: "CLARIFICATION" },
  { name: "pass", when: always },
  {
    name: "exchange",
    // A listing that is still open after somebody got the work has to be taken back.
    when: ({ request, exchangePublish }) =>
      exchangePublish &&
      !request.source &&
      (request.status === "DRAFT" || request.listing?.status === "OPEN"),
  },
  { name: "priorityWindow", when: ({ request }) => !!request.listing && !request.source },
  { name: "deal", when: ({ request }) => !!(request.contractor || request.source) },
  { name: "estimates", when: always, anchor: "ESTIMATE" },

  { name: "additions", when: always, anchor: "ADDITION" },
  { name: "offerScope", when: ({ request }) => !!request.exchangeScope },
  { name: "actRevisions", when: always, anchor: "REVISION" },
  { name: "replacedUnits", when: always },
  { name: "partNeeds", when: always, anchor: "PART_NEED" },
  {
    name: "repairMedia",
    // Files that exist are shown to everybody; with none, the section appears just for the
    // assignee during active work, who can add the first. A missing list compares as undefined >
    // 0, which is false, and so counts as empty. A cancelled request hides the files it has.
    when: ({ request, isAssignee, activeWork }) =>
      request.status !== "CANCELLED" && (request.repairMedia?.length > 0 || (isAssignee && activeWork)),
  },

  { name: "stages", when: always },
  { name: "performer", when: ({ assign, request }) => assign && !request.contractor },
  { name: "task", when: always },
  { name: "handover", when: always },
  { name: "checklist", when: always },
  { name: "similar", when: ({ request }) => request.status !== "CANCELLED" },
  {
    name: "ownStock",
    // Tied to isOpenForPlanning, not to the terminal flag that siteReceive uses, so the two can
    // close at different moments.
    when: ({ request, stockWrite }) => stockWrite && !request.contractor && isOpenForPlanning(request.status),
  },
  { name: "parts", when: ({ request }) => request.parts.length > 0 },
  { name: "machine", when: always },
  { name: "signature", when: ({ request }) => !!request.customerSignature },
  { name: "claim", when: ({ request }) => !!request.claim?.failedUnit },
  {
    name: "fleetSteps",
    when: ({ user, dashboard }) => user.companyMode === "FLEET_OWNER" && dashboard,
  },
  {
    name: "manufacturerClaim",
    // Unlike warrantyVisit, this does not ask about a source: the type and the viewer's claims are
    // enough.
    when: ({ request, claims }) => request.type === "WARRANTY" && claims,
    anchor: "CLAIM",
  },
  { name: "client", when: ({ request }) => !!request.client },
  { name: "site", when: always },
  {
    name: "assigner",
    // The counterpart of performer, which needs assign. Whoever assigned the work to himself is
    // not told so: with assignedBy.id equal to user.id the row is dropped.
    when: ({ assign, request: { assignedBy }, user }) => !assign && !!assignedBy && assignedBy.id !== user.id,
  },
  { name: "problemPhotos", when: ({ problemPhotos }) => problemPhotos.length > 0 },
  { name: "cancelled", when: ({ request }) => request.status === "CANCELLED" && !!request.cancelReason },
  { name: "work", when: always, anchor: "ACT" },
  {
    name: "warrantyMark",
    // Goes to the engineer whose own work it is, while commercialWarranty asks for claims instead.
    // In a REPAIR at ON_OBJECT the engineer gets this mark; once the repair is CLOSED, a manager
    // gets the other section.
    when: ({ request, user, ownWork }) =>
      user.role === "ENGINEER" &&
      user.companyMode === "SERVICE_CENTER" &&
      ownWork &&
      !request.source &&
      canMarkCommercialWarranty(request.type, request.status),
  },
  { name: "report", when: ({ request }) => !!request.engineerReport },
  { name: "act", when: ({ request }) => !!request.act, anchor: "DOCUMENT" },
  { name: "payment", when: always },
  { name: "invoice", when: ({ mayInvoice }) => mayInvoice },
  { name: "customerLink", when: ({ createRequests }) => createRequests },
  { name: "askParts", when: ({ asksParts }) => asksParts },
  { name: "problem", when: always },
] as const satisfies readonly SectionRow[];

/**
 * A union of the literal names in the table. It works because as const keeps them literal and
 * satisfies checks the rows without widening them; annotating SECTIONS as SectionRow[] would turn
 * this into string.
 */
export type SectionName = (typeof SECTIONS)[number]["name"];

/**
 * Keeps the order of the table. The screen draws the first few results ahead of the rest, so the
 * order also settles what appears soonest.
 */
export function cardSections(view: CardView): { name: SectionName; anchor?: string }[] {
  // The annotation gives each row the optional anchor, which the literal types of rows without one
  // lack, and still keeps name narrow.
  const shown: readonly (SectionRow & { name: SectionName })[] = SECTIONS.filter(({ when }) => when(view));
  return shown.map(({ name, anchor }) => ({
    name,
    anchor: typeof anchor === "function" ? anchor(view) : anchor,
  }));
}
