import { z } from "zod";
import { NOMINAL_TRIALS, type NominalTrialResult } from "@/finance/demoPayments";
import { invoiceAvailable, invoiceSellerMissing, invoiceSellerMissingMessage } from "@/finance/invoiceRules";
import type {
  DealClaimAnswer,
  DealDocumentSet,
  PaymentReadiness,
  RequestPayment,
} from "@/finance/payment/paymentRecords";
import { kalvorInvoiceNumber } from "@/finance/platformInvoices";
import { AppError } from "@/model/server/errors";
import { todayIso } from "@/model/staff/credentials";
import { addDaysIso } from "@/model/time/days";
import { dealFeePercent } from "@/platform/finance/feeProgram";
import { EMPTY_PDF } from "../emptyPdf";
import { bodyOf, notFound } from "../http";
import { SAMPLE_PICTURE } from "../pictures";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import type { RequestRecord } from "./requestRecords";
import { assertMay, visibleRequest } from "./requestRules";
import { REFUNDED } from "./sampleRequests";

const SAMPLE_PRICE = 96_000;
const REFUND = 9_000;

const isRefunded = ({ title }: RequestRecord) => title === REFUNDED.title;

/** A deal of the exchange goes through the platform; its customer pays after the works. */
function paymentOf(request: RequestRecord): RequestPayment | null {
  const { deal, status } = request;
  if (!deal) return null;
  const isClosed = status === "CLOSED";
  const amount = deal.price ?? SAMPLE_PRICE;
  const feePercent = dealFeePercent(null, new Date());
  const refund = isRefunded(request) ? REFUND : 0;
  const invoice = {
    id: sampleId("invoice", Number(request.number.replace(/\D/g, ""))),
    kind: "ACT",
    number: kalvorInvoiceNumber(new Date().getFullYear(), request.number.replace(/\D/g, "").slice(-5)),
    amount,
    statusText: "Оплачен",
  } as const;
  return {
    mode: "AFTER_ACCEPTANCE",
    side: deal.customers === request ? "customer" : "contractor",
    deferDays: null,
    payDueWorkingDays: 3,
    feePercent,
    awaitingPrepayment: request.awaitingPrepayment ?? false,
    payoutDelayWorkingDays: 2,
    invoice: isClosed
      ? {
          ...invoice,
          dueDate: todayIso(),
          demo: false,
          payout: {
            held: !refund,
            status: refund ? "DONE" : "PLANNED",
            amount: (amount - refund) * (1 - feePercent / 100),
            dueOn: addDaysIso(todayIso(), 2),
          },
          refund: refund ? { status: "DONE", amount: refund } : null,
        }
      : null,
    invoices: isClosed ? [invoice] : [],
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
      return c.json({ payment: paymentOf(visibleRequest(world, c)) });
    });

    routes.get("/requests/:id/deal-claim", (c) => {
      const request = visibleRequest(world, c);
      const side = request.deal?.customers === request ? "customer" : "contractor";
      if (!request.deal || request.status !== "CLOSED") return c.json({ side } satisfies DealClaimAnswer);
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
      const { act, status } = billed(visibleRequest(world, c));
      return c.json({
        files: act ? [{ key: "act", label: `Акт ${act.number}` }] : [],
        waiting: status === "CLOSED" ? [] : ["Акт — после закрытия заявки"],
      } satisfies DealDocumentSet);
    });
    routes.get("/requests/:id/deal-documents/zip", (c) => {
      if (!visibleRequest(world, c).act) throw notFound("Документов ещё нет");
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
