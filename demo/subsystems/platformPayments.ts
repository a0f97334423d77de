import type { Context } from "hono";
import { z } from "zod";
import type { BankPayment, BankSyncDay, BankSyncState } from "@/finance/bank/bankRecords";
import { outstandingOf } from "@/finance/bank/bankRules";
import { toKopecks } from "@/model/money/money";
import { idSchema } from "@/model/server/bodyFields";
import { AppError } from "@/model/server/errors";
import { day } from "@/model/server/fields";
import { todayIso } from "@/model/staff/credentials";
import { addDaysIso } from "@/model/time/days";
import { bodyOf, type Env, notFound } from "../http";
import { sampleId } from "../sampleId";
import { subsystem } from "../subsystem";
import { COMPANIES } from "./companies";
import { dealInvoices, receive } from "./payments";

const runSchema = z.object({ date: day.optional() });
const matchSchema = z.object({ invoiceId: idSchema, expectedOutstandingKop: z.int() });

function sample() {
  const fleet = COMPANIES.fleet.name;
  const payment = { docDate: addDaysIso(todayIso(), -1), payerName: fleet, payerInn: "2460000011" };
  const payments: Omit<BankPayment, "candidates">[] = [
    {
      ...payment,
      id: sampleId("bankPayment", 1),
      amount: 96_000,
      docNumber: "418",
      purpose: "Оплата за ремонт самосвала",
      reason: "В назначении нет номера счёта",
      canMatch: true,
    },
    {
      ...payment,
      id: sampleId("bankPayment", 2),
      amount: 120_500,
      docNumber: "77",
      payerName: null,
      payerInn: null,
      purpose: "По договору",
      reason: null,
      canMatch: true,
    },
    {
      ...payment,
      id: sampleId("bankPayment", 3),
      amount: 5000,
      docNumber: "421",
      purpose: "Ошибочный перевод",
      reason: "Возвращается плательщику",
      canMatch: false,
    },
  ];
  return { payments, days: sampleDays(), lastRunAt: new Date().toISOString() };
}

function sampleDays(): BankSyncDay[] {
  const plain = { operations: 0, error: null, integrity: null, continuity: null, canRetry: false };
  const daysAgo = (n: number) => addDaysIso(todayIso(), -n);
  const continuity = { previousDate: daysAgo(3), from: daysAgo(2), through: daysAgo(2), difference: 0 };
  return [
    { ...plain, date: todayIso(), status: "PENDING" },
    {
      ...plain,
      date: daysAgo(1),
      status: "PROCESSED",
      operations: 14,
      integrity: { status: "MATCHED", difference: 0 },
      continuity: { ...continuity, status: "GAP" },
    },
    { ...plain, date: daysAgo(2), status: "ERROR", error: "Банк не ответил", canRetry: true },
    {
      ...plain,
      date: daysAgo(3),
      status: "PROCESSED",
      operations: 9,
      integrity: { status: "MISMATCH", difference: -150_050 },
    },
  ];
}

export function assertPlatformAdmin(c: Context<Env>): void {
  if (!c.var.user.platformAdmin) throw new AppError("FORBIDDEN", "Раздел доступен владельцу платформы");
}

/** What customers have paid into the platform's bank account, and which invoices it is for. */
export const platformPayments = subsystem(sample, (routes, world) => {
  routes.use("/platform/payments/*", async (c, next) => {
    assertPlatformAdmin(c);
    await next();
  });

  routes.get("/platform/payments/bank-sync", (c) => {
    const { days, lastRunAt } = world.platformPayments;
    return c.json({
      configured: true,
      lastSuccessAt: lastRunAt,
      lastAttemptAt: lastRunAt,
      error: null,
      days: days.filter(({ date }) => date.startsWith(c.req.query("month") ?? "")),
    } satisfies BankSyncState);
  });
  routes.post("/platform/payments/bank-sync", async (c) => {
    const { date } = await bodyOf(c, runSchema);
    const data = world.platformPayments;
    data.lastRunAt = new Date().toISOString();
    data.days = data.days.map((one) =>
      one.date === date ? { ...one, status: "EMPTY", error: null, canRetry: false } : one,
    );
    return c.body(null, 204);
  });

  /** Proposes what the payer still owes to the kopeck. */
  const withCandidates = (payment: Omit<BankPayment, "candidates">): BankPayment => ({
    ...payment,
    candidates: dealInvoices(world)
      .filter(({ customer }) => customer.name === payment.payerName)
      .filter((invoice) => outstandingOf(invoice) === payment.amount)
      .map((invoice) => ({
        id: invoice.id,
        number: invoice.number,
        reasons: ["INN", "AMOUNT"],
        outstanding: outstandingOf(invoice),
        customerName: invoice.customer.name,
      })),
  });
  routes.get("/platform/payments/bank-payments", (c) =>
    c.json(world.platformPayments.payments.map(withCandidates)),
  );
  routes.get("/platform/payments/invoices", (c) => c.json(dealInvoices(world)));

  routes.post("/platform/payments/bank-payments/:id/match", async (c) => {
    const { invoiceId, expectedOutstandingKop } = await bodyOf(c, matchSchema);
    const { payments } = world.platformPayments;
    const invoices = dealInvoices(world);
    const payment = payments.find(({ id }) => id === c.req.param("id"));
    const matched = invoices.find(({ id }) => id === invoiceId);
    if (!payment?.canMatch || !matched) throw notFound("Платёж уже привязан");
    const outstanding = outstandingOf(matched);
    if (toKopecks(outstanding) !== expectedOutstandingKop) {
      throw new AppError("INVALID_TRANSITION", "Остаток по счёту изменился. Проверьте сумму");
    }
    receive(world, matched, payment.amount);
    world.platformPayments.payments = payments.filter((one) => one !== payment);
    return c.body(null, 204);
  });
});
