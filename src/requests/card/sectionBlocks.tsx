/*
 * Ties each section name of the request card to the component that draws it. Each block receives
 * the whole CardView as its props; some components take it as it is, while the small functions
 * here pick out the fields that a block from another part of the program asks for. The mapped type
 * over SectionName makes a forgotten or misspelt section a type error, so a new name needs an
 * entry here. Most blocks get request, which already includes the user's steps still on the phone,
 * and a few get record, the server's own state.
 */
import { router } from "expo-router";
import type { ComponentType } from "react";
import { EstimateReconciliation } from "@/estimates/reconciliation/EstimateReconciliation";
import { EstimatesSection } from "@/estimates/section/EstimatesSection";
import { ExchangeSection } from "@/exchange/customer/ExchangeSection";
import { ContractorBlock } from "@/exchange/deal/ContractorBlock";
import { OfferScopeSummary } from "@/exchange/OfferScopeSummary";
import { PriorityWindowLog } from "@/exchange/priority/PriorityWindowLog";
import { ActRevisions } from "@/exchange/revisions/ActRevisions";
import { RepairCosts } from "@/finance/costs/RepairCosts";
import { DealFinance } from "@/finance/payment/DealFinance";
import { SimilarRepairs } from "@/finance/similar/SimilarRepairs";
import { FleetFieldWorkCard } from "@/fleet/fieldWork/FleetFieldWorkCard";
import { FleetTaskHistory } from "@/fleet/steps/FleetTaskHistory";
import { PhotoStrip } from "@/media/PhotoStrip";
import { can } from "@/model/account/rights";
import { isOpenForPlanning } from "@/model/requests/requestCodes";
import { requestScreenPath } from "@/model/requests/requestLinks";
import { isBuyingOver } from "@/parts/repair/approvalRules";
import { EngineerPartReceipts } from "@/parts/repair/EngineerPartReceipts";
import { PartApprovals } from "@/parts/repair/PartApprovals";
import { RepairPurchases } from "@/parts/repair/RepairPurchases";
import { SiteReceive } from "@/parts/repair/SiteReceive";
import { LotSharing } from "@/stock/custody/LotSharing";
import { OwnerLotChecks } from "@/stock/custody/OwnerLotChecks";
import { StockCustody } from "@/stock/custody/StockCustody";
import { StockReconciliation } from "@/stock/custody/StockReconciliation";
import { RequestStock } from "@/stock/reserve/RequestStock";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { ManufacturerClaimBlock } from "@/warranty/claim/ManufacturerClaimBlock";
import { CommercialWarrantyBlock } from "@/warranty/commercial/CommercialWarrantyBlock";
import { CommercialWarrantyField } from "@/warranty/commercial/CommercialWarrantyField";
import { RepeatWarranty } from "@/warranty/repeat/RepeatWarranty";
import { CrewWarrantyVisit } from "@/warranty/visit/CrewWarrantyVisit";
import { ServiceWarrantyVisit } from "@/warranty/visit/ServiceWarrantyVisit";
import { AcceptanceReviewHistory } from "../acceptance/AcceptanceReviewHistory";
import { AdditionsSection } from "../additions/AdditionsSection";
import { RequestChecklist } from "../checklist/RequestChecklist";
import { RequestClarifications } from "../clarifications/RequestClarifications";
import { DiagnosticsCard } from "../diagnostics/DiagnosticsCard";
import { RepairForecast } from "../forecast/RepairForecast";
import { PartNeedsSection } from "../partNeeds/PartNeedsSection";
import { PassSection } from "../pass/PassSection";
import { ReplacementEditor } from "../replaced/ReplacementEditor";
import { QueuedActions } from "../steps/QueuedActions";
import { RequestSync } from "../steps/RequestSync";
import { TemplateFromRepair } from "../templates/TemplateFromRepair";
import { TemplateVersions } from "../templates/TemplateVersions";
import { FollowUpVisits } from "../visits/FollowUpVisits";
import { CardLinks } from "./CardLinks";
import { CustomerLink } from "./CustomerLink";
import type { SectionName } from "./cardSections";
import type { CardView } from "./cardView";
import { ActSection, InvoiceButton, PaymentSections } from "./Documents";
import { ClaimSection, MachineSection, PartsSection, SignatureSection, TaskSection } from "./Facts";
import { Deadline, Pills, PrepaymentNote, RequestNumber, Title } from "./Head";
import {
  CancelledNotice,
  DeclinedNotice,
  LateDeliveryNotice,
  PartsWaitNotice,
  RatingNotice,
  RepeatNotice,
  ReturnedNotice,
} from "./Notices";
import { AssignerSection, ClientSection, PerformerSection, SiteSection } from "./People";
import { ProblemLink } from "./ProblemLink";
import { QuickReschedule } from "./QuickReschedule";
import { RepairHandover } from "./RepairHandover";
import { RepairVideos } from "./RepairVideos";
import { requestStages } from "./requestStages";
import { StageTimeline } from "./StageTimeline";
import { ArrivalSection, ReportSection, WorkPhotos } from "./Work";

/**
 * Serves two section names, contractorQuestions and clarifications, so a change here shows in both
 * places.
 */
const Clarifications = ({ request }: CardView) => <RequestClarifications id={request.id} />;
/**
 * Used for the plain reschedule section and for the one that belongs to a late delivery.
 * QuickReschedule takes the request under the prop r, hence the wrapper.
 */
const Reschedule = ({ request }: CardView) => <QuickReschedule r={request} />;

/** What each section draws, and what it is handed. */
export const SECTION_BLOCKS: { readonly [S in SectionName]: ComponentType<CardView> } = {
  number: RequestNumber,
  queuedSteps: ({ request }) => <QueuedActions request={request} />,
  // Takes record and not request: the server's state, without the steps that wait on the phone.
  // With request, those steps would look as if they had already arrived.
  sync: ({ record }) => <RequestSync request={record} />,
  status: Pills,
  contractorQuestions: Clarifications,
  prepayment: PrepaymentNote,
  title: Title,
  deadline: Deadline,
  reschedule: Reschedule,
  fieldWork: ({ request }) => <FleetFieldWorkCard id={request.id} />,
  arrival: ArrivalSection,
  links: CardLinks,

  partsWait: PartsWaitNotice,
  lateDelivery: LateDeliveryNotice,
  // Without a wait for parts the value is null and React draws nothing. The path is built from the
  // quote's id, not the request's.
  lateOrder: ({ request: { partsWait } }) =>
    partsWait && (
      <PrimaryButton
        secondary
        title="Открыть поставку и варианты замены"
        onPress={() => router.push(`/part-quotes/${partsWait.quoteId}`)}
      />
    ),
  // The same forecast as in the forecast section, but told of the awaited delivery. No wait and a
  // wait without a date both end up as undefined, so the block can't tell them apart.
  lateForecast: ({ request: { id, partsWait } }) => (
    <RepairForecast id={id} lateDelivery={partsWait?.expectedBy ?? undefined} />
  ),
  lateReschedule: Reschedule,
  partReceipts: ({ request }) => <EngineerPartReceipts requestId={request.id} />,
  // Needs a wait for parts, like lateOrder. A request that nobody is assigned to passes null as
  // the assignee, not undefined.
  siteReceive: ({ request: { id, number, partsWait, assignedTo } }) =>
    partsWait && (
      <SiteReceive
        wait={partsWait}
        requestId={id}
        requestNumber={number}
        assigneeId={assignedTo?.id ?? null}
      />
    ),
  visits: ({ request }) => <FollowUpVisits id={request.id} />,
  // Whether buying is over is judged on request, so a step of the user's that has not been sent
  // yet already counts.
  partApprovals: ({ request }) => <PartApprovals requestId={request.id} isOver={isBuyingOver(request)} />,
  repeat: RepeatNotice,
  rating: RatingNotice,
  declined: DeclinedNotice,
  forecast: ({ request }) => <RepairForecast id={request.id} />,
  // Two separate rights: act:download for the file and payments:read for the payment. One may be
  // held without the other.
  dealFinance: ({ request: { id, number }, downloadsActs, readsPayments }) => (
    <DealFinance id={id} number={number} canDownload={downloadsActs} canReadPayment={readsPayments} />
  ),
  // claimWrite is not worked out in cardView itself but comes in with the spread of abilitiesOf,
  // as do createRequests, dashboard and owner.
  commercialWarranty: ({ request: { id, status }, claimWrite }) => (
    <CommercialWarrantyBlock id={id} status={status} writable={claimWrite} />
  ),
  warrantyVisit: ({ request: { id, plannedAt } }) => <ServiceWarrantyVisit id={id} plannedAt={plannedAt} />,
  // The right depends on the company's mode as well as on the role, so both have to be passed.
  // lotChecks asks for the same permission in the same way.
  crewWarrantyVisit: ({ request, user }) => (
    <CrewWarrantyVisit id={request.id} enabled={can(user.role, "request:update", user.companyMode)} />
  ),
  repeatWarranty: ({ request }) => <RepeatWarranty id={request.id} />,
  custody: ({ request }) => <StockCustody id={request.id} />,
  stockReconciliation: ({ request }) => <StockReconciliation id={request.id} />,
  repairCosts: ({ request }) => <RepairCosts id={request.id} />,
  // A user of a fleet's branch can't open the quote even with stock:read: a set fleetBranchName
  // makes the flag false.
  purchases: ({ request, user, stockRead }) => (
    <RepairPurchases request={request} canOpenQuote={stockRead && !user.fleetBranchName} />
  ),
  reconciliation: ({ request }) => <EstimateReconciliation id={request.id} />,
  diagnostics: ({ request: { id, diagnostics } }) =>
    diagnostics && <DiagnosticsCard id={id} value={diagnostics} />,
  // Updating this request and creating new ones are different rights, so the block gets a flag for
  // each.
  lotChecks: ({ request, user, createRequests }) => (
    <OwnerLotChecks
      id={request.id}
      canUpdate={can(user.role, "request:update", user.companyMode)}
      canCreate={createRequests}
    />
  ),
  lotSharing: ({ request }) => <LotSharing id={request.id} />,
  templates: ({ request, dashboard }) => <TemplateVersions request={request} showResults={dashboard} />,
  // updatedAt serves as the version, so it changes whenever the server's time of change does.
  // canReturn goes by the offered transitions alone, whereas mayReturnRepair in the card view also
  // asks for a fleet and for works handed in.
  acceptance: ({ request: { id, updatedAt, availableTransitions } }) => (
    <AcceptanceReviewHistory
      id={id}
      enabled
      version={updatedAt}
      canReturn={availableTransitions.includes("RETURN")}
    />
  ),
  templateFromRepair: ({ request }) => <TemplateFromRepair id={request.id} />,
  returned: ReturnedNotice,
  clarifications: Clarifications,
  pass: ({ request }) => <PassSection request={request} />,
  exchange: ({ request }) => <ExchangeSection request={request} />,
  priorityWindow: ({ request }) => <PriorityWindowLog requestId={request.id} />,
  // Both sides of a deal share this block. A request with a contractor is seen by the customer, so
  // the title names the performer; otherwise it names the customer.
  deal: ({ request }) => (
    <Section title={request.contractor ? "Исполнитель с биржи" : "Заказчик с биржи"}>
      <ContractorBlock request={request} />
    </Section>
  ),
  estimates: ({ request }) => <EstimatesSection request={request} />,

  additions: ({ request, user }) => <AdditionsSection request={request} user={user} />,
  // The guard stands outside Section, so a request without an agreed scope shows no empty heading
  // either.
  offerScope: ({ request: { exchangeScope } }) =>
    exchangeScope && (
      <Section title="Согласованный состав предложения">
        <OfferScopeSummary scope={exchangeScope} />
      </Section>
    ),
  actRevisions: ({ request }) => <ActRevisions request={request} />,
  partNeeds: ({ request }) => <PartNeedsSection requestId={request.id} />,
  replacedUnits: ReplacementEditor,
  repairMedia: RepairVideos,

  // Built from request, so a step waiting on the phone moves the timeline at once. The owner flag
  // changes the stages too: with no contractor, the one for assignment is left out.
  stages: ({ request, owner }) => (
    <Section title="Ход работ">
      <StageTimeline stages={requestStages(request, { owner })} />
    </Section>
  ),
  performer: PerformerSection,
  task: TaskSection,
  // Goes by the server's record, so steps that are still on the phone have no part in the
  // handover.
  handover: ({ record }) => <RepairHandover request={record} />,
  checklist: ({ request }) => <RequestChecklist request={request} />,
  ownStock: ({ record }) => <RequestStock request={record} />,
  parts: PartsSection,
  machine: MachineSection,
  signature: SignatureSection,
  claim: ClaimSection,
  // The target is a new object on each draw; whatever depends on it should compare the id inside,
  // not the object.
  fleetSteps: ({ request: { id } }) => <FleetTaskHistory target={{ requestId: id }} />,
  manufacturerClaim: ({ request: { id, status } }) => (
    <ManufacturerClaimBlock requestId={id} requestStatus={status} />
  ),
  client: ClientSection,
  site: SiteSection,
  assigner: AssignerSection,
  // The photos come already filtered by kind from cardView. There is no test of their number here,
  // so an empty list is passed on as well.
  problemPhotos: ({ problemPhotos }) => (
    <Section title="Фото неисправности">
      <PhotoStrip photos={problemPhotos} />
    </Section>
  ),
  cancelled: CancelledNotice,
  work: WorkPhotos,
  warrantyMark: ({ request: { id, number } }) => <CommercialWarrantyField id={id} number={number} />,
  report: ReportSection,
  act: ActSection,
  // takeFor is the request that parts may be taken for, and undefined when they may not. It needs
  // stock:write, no contractor and a status open for planning: a storekeeper looking at a
  // contractor's repair gets the similar repairs without it.
  similar: ({ request, stockWrite }) => (
    <SimilarRepairs
      requestId={request.id}
      takeFor={stockWrite && !request.contractor && isOpenForPlanning(request.status) ? request : undefined}
    />
  ),
  payment: PaymentSections,
  invoice: InvoiceButton,
  customerLink: ({ request }) => <CustomerLink requestId={request.id} number={request.number} />,
  // Just opens the form. Whether the user may ask for parts is in asksParts of the card view and
  // isn't tested again here.
  askParts: ({ request: { id } }) => (
    <PrimaryButton
      secondary
      title="Нужны запчасти"
      onPress={() => router.push(requestScreenPath(id, "part-need"))}
    />
  ),
  problem: ProblemLink,
};
