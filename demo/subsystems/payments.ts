/*
 * Works out the money of deals that are paid through the platform. Invoices aren't stored: billOf
 * derives one from the deal each time, and the only state is the map of what has been received, by
 * the id of the contractor's request. The view of either side, the owner's list and the matching
 * of a bank payment all rest on billOf, so they can't disagree. receive writes to the map, and the
 * next reading shows the new status. The remaining routes answer with claims, papers, a trial of
 * payments and the company's own invoice, which is kept apart from deals.
 */
import { z } from "zod";
import type { MatchInvoice } from "@/finance/bank/bankRecords";
import { NOMINAL_TRIALS, type NominalTrialResult } from "@/finance/demoPayments";
import { invoiceAvailable, invoiceSellerMissing, invoiceSellerMissingMessage } from "@/finance/invoiceRules";
import type {
  DealClaimAnswer,
  DealDocumentSet,
  PaymentReadiness,
  RequestPayment,
} from "@/finance/payment/paymentRecords";
import { PAYOUT_DELAY_WORKING_DAYS_DEFAULT, payoutDueDate } from "@/finance/payouts";
import { feeKopecks } from "@/finance/platformFee";
import {
  effectiveInvoiceStatus,
  type InvoiceStatus,
  invoiceDueDate,
  invoiceStatusText,
  kalvorInvoiceNumber,
  PAY_DUE_WORKING_DAYS_DEFAULT,
} from "@/finance/platformInvoices";
import type { WorkingDayCalendar } from "@/finance/workingDays";
import { toKopecks, toRubles } from "@/model/money/money";
import { AppError } from "@/model/server/errors";
import { todayIso } from "@/model/staff/credentials";
import { dealFeePercent } from "@/platform/finance/feeProgram";
import { EMPTY_PDF } from "../emptyPdf";
import { bodyOf, notFound } from "../http";
import { SAMPLE_PICTURE } from "../pictures";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { actTotal } from "./actTotals";
import { COMPANIES, type CompanyKey } from "./companies";
import { actOf, agreedPrice, type Deal, isCancelled } from "./deals";
import type { RequestRecord } from "./requestRecords";
import { assertMay, visibleRequest } from "./requestRules";
import { REFUNDED, UNPAID } from "./sampleRequests";

/**
 * In rubles, like the amounts of invoices; it is turned into kopecks where it is subtracted.
 */
const REFUND = 9_000;

/**
 * The special cases are recognised by title alone, so changing a title in the sample requests also
 * switches its case off.
 */
const isRefunded = ({ title }: RequestRecord) => title === REFUNDED.title;
/** Its customer is not satisfied, and the contractor's money waits. */
const isDisputed = ({ title }: RequestRecord) => title === "Ремонт гидромотора хода";

/** Plain weeks. */
const CALENDAR: WorkingDayCalendar = { workdays: new Set(), daysOff: new Set() };
const dayOf = (instant: string) => todayIso(new Date(instant));

/** What has come in so far for an invoice, and the day on which it was paid in full. */
interface Received {
  /**
   * In rubles, and never more than the invoice when it comes from receive.
   */
  amount: number;
  /**
   * This date, not the amount, decides whether an invoice is PAID; it stays null after a part
   * payment.
   */
  paidOn: string | null;
}

function sample({ requests }: World) {
  // Both requests of a deal may bear one of these titles. They lead to the same key, the
  // contractor's request, so the map still has one entry per deal.
  const titles: string[] = Object.values(UNPAID).map(({ title }) => title);
  const unpaid = requests.filter(({ title, deal }) => deal && titles.includes(title));
  return {
    /** By the contractors' requests. All other customers pay on the day on which they get their invoice. */
    received: new Map(unpaid.map(({ deal }): [string, Received] => [deal!.contractors.id, NOTHING])),
  };
}
/**
 * One object stands in several map entries, so an entry has to be replaced as a whole, never
 * changed in place. It may be declared below sample because it is read only when sample runs.
 */
const NOTHING: Received = { amount: 0, paidOn: null };

/** What the platform bills a deal's customer for, and what he has paid of it. */
function billOf(world: World, deal: Deal) {
  const { customers, contractors, prepaid } = deal;
  const acceptedOn = customers.closedAt && dayOf(customers.closedAt);
  // Without prepayment there is no bill until the customer's request is closed; with it the bill
  // exists from the start.
  if (!acceptedOn && !prepaid) return null;
  const issuedOn = prepaid ? dayOf(contractors.createdAt) : acceptedOn!;
  // The act's total comes first, then the agreed price. A total of 0 counts as a total, since only
  // null or undefined moves on to the next.
  const amount = actTotal(contractors) ?? agreedPrice(deal) ?? 0;
  // Drops everything but the digits, so a number such as AB-105 gives 105. Both the invoice's id
  // and its number are built from this, which keeps them the same at each reading.
  const sequence = Number(contractors.number.replace(/\D/g, ""));
  // No entry in the map means paid in full on the day of issue. An unpaid invoice therefore needs
  // an entry, even one with a zero amount.
  const { amount: paidAmount, paidOn } = world.payments.received.get(contractors.id) ?? {
    amount,
    paidOn: issuedOn,
  };
  // Cancellation goes before a part payment, but a full payment goes before both: an invoice with
  // paidOn stays PAID when its deal is cancelled.
  const open = isCancelled(customers) ? "CANCELLED" : paidAmount > 0 ? "PARTIAL" : "ISSUED";
  const status: InvoiceStatus = paidOn ? "PAID" : open;
  const dueDate = invoiceDueDate(issuedOn, null, undefined, CALENDAR);
  return {
    acceptedOn,
    paidOn,
    dueDate,
    id: sampleId("invoice", sequence),
    number: kalvorInvoiceNumber(issuedOn.slice(0, 4), sequence),
    status: effectiveInvoiceStatus(status, dueDate),
    amount,
    paidAmount,
  };
}

/** Both sides of a deal have the same invoice. */
function invoiceOf(world: World, deal: Deal, feePercent: number): RequestPayment["invoice"] {
  const bill = billOf(world, deal);
  if (!bill) return null;
  const { id, number, amount, dueDate, acceptedOn, paidOn, paidAmount } = bill;
  const isOff = isCancelled(deal.customers);
  // A cancelled deal gives back whatever was paid; otherwise only the refunded sample has a
  // refund.
  const refund = isOff ? paidAmount : isRefunded(deal.customers) ? REFUND : 0;
  // Counted in whole kopecks to avoid fractions of rubles: 50 000 less a refund of 9 000 leaves 4
  // 100 000 kopecks, and the fee is then taken from what is left.
  const kept = toKopecks(amount) - toKopecks(refund);
  // The payout has a day only when the work is accepted and the invoice is paid in full; if either
  // is missing, there is no due date.
  const dueOn = acceptedOn && paidOn && payoutDueDate(acceptedOn, paidOn, undefined, CALENDAR);
  const held = isDisputed(deal.customers);
  // A payout appears once the work is accepted. It becomes DONE when its due day lies before
  // today, so on the day itself it is still PLANNED, and one that is held stays PLANNED however
  // late it is.
  return {
    id,
    kind: deal.prepaid ? "PREPAYMENT" : "ACT",
    number,
    amount,
    statusText: invoiceStatusText(bill),
    dueDate,
    demo: false,
    payout: acceptedOn
      ? {
          held,
          status: !held && dueOn && dueOn < todayIso() ? "DONE" : "PLANNED",
          amount: toRubles(kept - feeKopecks(kept, feePercent)),
          dueOn,
        }
      : null,
    refund: refund ? { status: isOff ? "PLANNED" : "DONE", amount: refund } : null,
  };
}

/**
 * Both requests of a deal point to the same deal object. Taking it from the customer's side alone
 * keeps each deal from being counted twice.
 */
const dealsOf = ({ requests }: World) =>
  requests.flatMap((request) => (request.deal?.customers === request ? request.deal : []));

/** The invoices of all deals, as the platform's owner sees them. */
export const dealInvoices = (world: World): MatchInvoice[] =>
  dealsOf(world).flatMap((deal) => {
    const bill = billOf(world, deal);
    if (!bill) return [];
    const { id, number, status, amount, paidAmount } = bill;
    const customer = { name: COMPANIES[deal.customers.company].name };
    return { id, number, status, amount, paidAmount, bonusAmount: 0, customer };
  });

/** A payment has come in for an invoice. */
export function receive(world: World, invoice: MatchInvoice, amount: number): void {
  // As invoices aren't stored, the deal is found by deriving the bills again and comparing ids.
  // The invoice must belong to a deal that still has a bill, since the result is used without a
  // check.
  const { contractors } = dealsOf(world).find((deal) => billOf(world, deal)?.id === invoice.id)!;
  // Adds to the paid amount of the invoice passed in, so that has to be a fresh one. With 100
  // billed and 60 paid, a payment of 50 is cut to a total of 100, and one of 30 leaves 90 and no
  // paidOn.
  const paid = Math.min(invoice.amount, toRubles(toKopecks(invoice.paidAmount) + toKopecks(amount)));
  const paidOn = paid === invoice.amount ? todayIso() : null;
  world.payments.received.set(contractors.id, { amount: paid, paidOn });
}

/** A deal of the exchange goes through the platform, on the terms of its listing. */
function paymentOf(world: World, request: RequestRecord): RequestPayment | null {
  const { deal } = request;
  if (!deal) return null;
  // One percentage serves both the terms shown and the payout inside the invoice, so the two
  // agree.
  const feePercent = dealFeePercent(null, new Date());
  const invoice = invoiceOf(world, deal, feePercent);
  return {
    mode: deal.prepaid ? "PREPAY" : "AFTER_ACCEPTANCE",
    side: deal.customers === request ? "customer" : "contractor",
    deferDays: null,
    payDueWorkingDays: PAY_DUE_WORKING_DAYS_DEFAULT,
    feePercent,
    awaitingPrepayment: request.awaitingPrepayment ?? false,
    payoutDelayWorkingDays: PAYOUT_DELAY_WORKING_DAYS_DEFAULT,
    invoice,
  };
}

/** Before there is a deal or an act, nobody is billed. */
function billed(request: RequestRecord): RequestRecord {
  // Returns the request itself, so that a route can wrap its lookup in this check.
  if (!request.deal && !request.act) throw notFound("Сделки ещё нет");
  return request;
}

/** What a company's own invoice to its customer can't do without. */
function billingIssues(
  { clients, companies }: World,
  company: CompanyKey,
  clientId: string,
): PaymentReadiness["issues"] {
  // The customer is missed when the client isn't found or has an empty number, the contractor when
  // his own company's details have gaps. Customer first, then contractor.
  const missing = invoiceSellerMissing(companies[company]);
  return [
    ...(clients.find(({ id }) => id === clientId)?.inn
      ? []
      : [{ owner: "CUSTOMER", message: "Не указан ИНН" }]),
    ...(missing.length > 0 ? [{ owner: "CONTRACTOR", message: invoiceSellerMissingMessage(missing) }] : []),
  ];
}

/** The money of requests that are paid for through the platform. */
export const payments = subsystem(sample, (routes, world) => {
  routes.get("/requests/:id/payment", (c) => {
    assertMay(c.var.user, "payments:read");
    return c.json({ payment: paymentOf(world, visibleRequest(world, c)) });
  });

  routes.get("/requests/:id/deal-claim", (c) => {
    const request = visibleRequest(world, c);
    const side = request.deal?.customers === request ? "customer" : "contractor";
    // Only a closed request with one of the two special titles has a claim; for others the answer
    // is just the side.
    if (request.status !== "CLOSED" || !(isDisputed(request) || isRefunded(request)))
      return c.json({ side } satisfies DealClaimAnswer);
    // The fields describe the open dispute, and the spread at the end overwrites some of them for
    // the refunded request. It has to stay last; when the condition is false, it adds nothing.
    return c.json({
      side,
      claim: {
        id: sampleId("dealClaim", 1),
        status: "OPEN",
        statusText: "Рассматривается",
        reason: "После ремонта снова подтекает уплотнение",
        photos: [{ id: sampleId("dealPhoto", 1) }],
        refundAmount: null,
        comments: [
          {
            id: sampleId("dealComment", 1),
            side: "CONTRACTOR",
            createdAt: new Date(Date.parse(request.closedAt!) + 5 * 3_600_000).toISOString(),
            text: "Приедем в пятницу и проверим",
          },
        ],
        resolution: null,
        ...(isRefunded(request) && {
          status: "RESOLVED",
          statusText: "Возвращена часть оплаты",
          reason: "Новые накладки скрипят",
          refundAmount: REFUND,
          resolution: "Накладки притёрты, часть оплаты возвращена заказчику",
        }),
      },
    } satisfies DealClaimAnswer);
  });
  routes.get("/deal-claims/:id/photos/:photoId", (c) => c.body(SAMPLE_PICTURE.stream()));

  routes.get("/requests/:id/deal-documents", (c) => {
    assertMay(c.var.user, "act:download");
    // With neither a deal nor an act this is an error. A deal without an act gets an empty list of
    // files and a note on what it waits for.
    const act = actOf(billed(visibleRequest(world, c)));
    return c.json({
      files: act ? [{ key: "act", label: `Акт ${act.number}` }] : [],
      waiting: act ? [] : ["Акт — после закрытия заявки"],
    } satisfies DealDocumentSet);
  });
  routes.get("/requests/:id/deal-documents/zip", (c) => {
    if (!actOf(visibleRequest(world, c))) throw notFound("Документов ещё нет");
    return c.body(EMPTY_ZIP, 200, { "Content-Type": "application/zip" });
  });

  // A company's own invoice to its customer, outside the platform's payments.
  routes.get("/requests/:id/invoice", (c) => {
    const { role, company } = c.var.user;
    const { status, act, client, deal } = visibleRequest(world, c);
    // A request with a deal is refused even if the rules would allow an invoice, because its
    // customer is billed through the platform.
    if (!invoiceAvailable({ status, hasAct: !!act, hasCustomer: !!client }, role) || deal)
      throw notFound("Счёт не выставляется");
    // Comes after the check above, so gaps in the seller's details are reported only where an
    // invoice is possible at all.
    const missing = invoiceSellerMissing(world.companies[company]);
    if (missing.length > 0) throw new AppError("VALIDATION_ERROR", invoiceSellerMissingMessage(missing));
    return c.body(EMPTY_PDF, 200, { "Content-Type": "application/pdf" });
  });

  routes.post("/demo-payments/nominal-trial", async (c) => {
    assertMay(c.var.user, "payments:read");
    const { scenario } = await bodyOf(c, z.object({ scenario: z.enum(NOMINAL_TRIALS) }));
    // Reserving moves no money: the balance stays at 10 000 000 while all of it becomes reserved.
    // Both scenarios begin with these two steps and end at zero.
    const steps: NominalTrialResult["steps"] = [
      { kind: "CREDIT", amount: 10_000_000, balance: 10_000_000, reserved: 0 },
      { kind: "RESERVE", amount: 10_000_000, balance: 10_000_000, reserved: 10_000_000 },
    ];
    if (scenario === "PAYOUT") {
      // The commission lowers balance and reserve alike, 10 000 000 less 700 000 being 9 300 000,
      // and the payout takes exactly that remainder.
      steps.push(
        { kind: "COMMISSION", amount: 700_000, balance: 9_300_000, reserved: 9_300_000 },
        { kind: "PAYOUT", amount: 9_300_000, balance: 0, reserved: 0 },
      );
    } else steps.push({ kind: "REFUND", amount: 10_000_000, balance: 0, reserved: 0 });
    return c.json({ scenario, steps } satisfies NominalTrialResult);
  });

  routes.get("/requests/:id/payment-readiness", (c) => {
    assertMay(c.var.user, "payments:read");
    const { deal, client } = billed(visibleRequest(world, c));
    // Past this line a request without a deal has a client, on which client! below relies.
    if (!deal && !client) throw notFound("Платить некому");
    // A deal has no issues of this kind, as the company sends no invoice of its own for it.
    return c.json({ issues: deal ? [] : billingIssues(world, c.var.user.company, client!.id) });
  });
});

/** Nothing but the end of an archive. */
export const EMPTY_ZIP = new Uint8Array([0x50, 0x4b, 5, 6, ...Array<number>(18).fill(0)]);
