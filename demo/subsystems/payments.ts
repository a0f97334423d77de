import { z } from "zod";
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
  invoiceDueDate,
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
import { actRowsOf, totalOf } from "./actTotals";
import { actOf, agreedPrice, type Deal } from "./deals";
import type { RequestRecord } from "./requestRecords";
import { assertMay, visibleRequest } from "./requestRules";
import { REFUNDED } from "./sampleRequests";

const REFUND = 9_000;

const isRefunded = ({ title }: RequestRecord) => title === REFUNDED.title;
/** Its customer is not satisfied, and the contractor's money waits. */
const isDisputed = ({ title }: RequestRecord) => title === "Ремонт гидромотора хода";

/** Plain weeks. */
const CALENDAR: WorkingDayCalendar = { workdays: new Set(), daysOff: new Set() };
const dayOf = (instant: string) => todayIso(new Date(instant));

/** Both sides of a deal have the same invoice. Customers of the sample pay on the day on which they get it. */
function invoiceOf(world: World, deal: Deal, feePercent: number): RequestPayment["invoice"] {
  const { customers, contractors, prepaid } = deal;
  const acceptedOn = customers.closedAt && dayOf(customers.closedAt);
  if (!acceptedOn && !prepaid) return null;
  const issuedOn = prepaid ? dayOf(contractors.createdAt) : acceptedOn!;
  const amount = acceptedOn ? totalOf(actRowsOf(world, deal)) : (agreedPrice(deal) ?? 0);
  const sequence = Number(contractors.number.replace(/\D/g, ""));
  const refund = isRefunded(customers) ? REFUND : 0;
  const kept = toKopecks(amount) - toKopecks(refund);
  const dueOn = acceptedOn && payoutDueDate(acceptedOn, issuedOn, undefined, CALENDAR);
  const held = isDisputed(customers);
  return {
    id: sampleId("invoice", sequence),
    kind: prepaid ? "PREPAYMENT" : "ACT",
    number: kalvorInvoiceNumber(issuedOn.slice(0, 4), sequence),
    amount,
    statusText: "Оплачен",
    dueDate: invoiceDueDate(issuedOn, null, undefined, CALENDAR),
    demo: false,
    payout: dueOn
      ? {
          held,
          status: !held && dueOn < todayIso() ? "DONE" : "PLANNED",
          amount: toRubles(kept - feeKopecks(kept, feePercent)),
          dueOn,
        }
      : null,
    refund: refund ? { status: "DONE", amount: refund } : null,
  };
}

/** A deal of the exchange goes through the platform, on the terms of its listing. */
function paymentOf(world: World, request: RequestRecord): RequestPayment | null {
  const { deal } = request;
  if (!deal) return null;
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
  if (!request.deal && !request.act) throw notFound("Сделки ещё нет");
  return request;
}

/** The money of requests that are paid for through the platform. */
export const payments = subsystem(
  () => ({}),
  (routes, world) => {
    routes.get("/requests/:id/payment", (c) => {
      assertMay(c.var.user, "payments:read");
      return c.json({ payment: paymentOf(world, visibleRequest(world, c)) });
    });

    routes.get("/requests/:id/deal-claim", (c) => {
      const request = visibleRequest(world, c);
      const side = request.deal?.customers === request ? "customer" : "contractor";
      if (request.status !== "CLOSED" || !(isDisputed(request) || isRefunded(request)))
        return c.json({ side } satisfies DealClaimAnswer);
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
              createdAt: new Date().toISOString(),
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
      if (!invoiceAvailable({ status, hasAct: !!act, hasCustomer: !!client }, role) || deal)
        throw notFound("Счёт не выставляется");
      const missing = invoiceSellerMissing(world.companies[company]);
      if (missing.length > 0) throw new AppError("VALIDATION_ERROR", invoiceSellerMissingMessage(missing));
      return c.body(EMPTY_PDF, 200, { "Content-Type": "application/pdf" });
    });

    routes.post("/demo-payments/nominal-trial", async (c) => {
      assertMay(c.var.user, "payments:read");
      const { scenario } = await bodyOf(c, z.object({ scenario: z.enum(NOMINAL_TRIALS) }));
      const steps: NominalTrialResult["steps"] = [
        { kind: "CREDIT", amount: 10_000_000, balance: 10_000_000, reserved: 0 },
        { kind: "RESERVE", amount: 10_000_000, balance: 10_000_000, reserved: 10_000_000 },
      ];
      if (scenario === "PAYOUT") {
        steps.push(
          { kind: "COMMISSION", amount: 700_000, balance: 9_300_000, reserved: 9_300_000 },
          { kind: "PAYOUT", amount: 9_300_000, balance: 0, reserved: 0 },
        );
      } else steps.push({ kind: "REFUND", amount: 10_000_000, balance: 0, reserved: 0 });
      return c.json({ scenario, steps } satisfies NominalTrialResult);
    });

    routes.get("/requests/:id/payment-readiness", (c) => {
      assertMay(c.var.user, "payments:read");
      const { deal } = billed(visibleRequest(world, c));
      const issues = deal ? [] : [{ owner: "CUSTOMER", message: "Не указан ИНН" }];
      return c.json({ issues } satisfies PaymentReadiness);
    });
  },
);

/** Nothing but the end of an archive. */
export const EMPTY_ZIP = new Uint8Array([0x50, 0x4b, 5, 6, ...Array<number>(18).fill(0)]);
