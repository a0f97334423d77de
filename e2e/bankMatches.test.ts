/*
 * Walks the platform owner through bank reconciliation in the browser, from starting a run to
 * tying payments to invoices. The first test does it alone and loses the answer to one match on
 * the way. The second lets another session tie the same payment after the invoice is chosen but
 * before the button is pressed, so the screen has to tell the two outcomes apart.
 */
import type { MatchInvoice } from "@/finance/bank/bankRecords";
import { colleague, demo, expect, signIn, test } from "./road";

test("the platform's owner reconciles a day with the bank, and ties payments to their invoices", async ({
  page,
}) => {
  const press = (name: string | RegExp) => page.getByRole("button", { name }).last().click();
  await signIn(page, "platform@solo.example.com");
  await expect(page.getByText("Запланирована каждые 10 минут")).toBeVisible();
  await press("Календарь банковской сверки");
  // The calendar opens on the latest month it offers, so a way forward appears only after a step
  // back.
  await expect(page.getByRole("button", { name: "Следующий месяц" })).toHaveCount(0);
  await press("Предыдущий месяц");
  await press("Следующий месяц");
  await press("Запустить сверку сейчас");
  await expect(page.getByText("Запрос на сверку принят")).toBeVisible();

  await press("Разобрать платежи");
  await press("Подобрать счёт");
  // Typed with a leading space and in lower case, the search still has to offer «Горан».
  await page.getByLabel("Найти другой счёт").fill(" горан");
  await page.getByRole("radio", { name: /Завод «Горан»/ }).click();
  await expect(page.getByText(/Остаток после привязки 0.₽\s· переплата 500.₽/)).toBeVisible();
  await press("Привязать к счёту");
  await expect(page.getByText(/п\/п №\s77/)).toHaveCount(0);

  await press("Подобрать счёт");
  await page.getByRole("radio", { name: /ИНН плательщика, сумма остатка/ }).click();
  // Set before the press, so that this very match is stored while its answer is lost. The payment
  // must leave the list all the same.
  await demo.fault({ method: "POST", path: "/platform/payments/bank-payments/*/match", lostAnswer: true });
  await press("Привязать к счёту");
  await expect(page.getByText(/п\/п №\s418/)).toHaveCount(0);
  await expect(page.getByText("Возвращается плательщику")).toBeVisible();
  await expect(page.getByRole("button", { name: "Подобрать счёт" })).toHaveCount(0);
});

test("a payment that somebody else has tied meanwhile does not pass for tied to the chosen invoice", async ({
  page,
}) => {
  await signIn(page, "platform@solo.example.com");
  await page.getByRole("button", { name: "Разобрать платежи" }).click();
  await page.getByRole("button", { name: "Подобрать счёт" }).first().click();
  await page.getByRole("radio", { name: /ИНН плательщика, сумма остатка/ }).click();

  const other = await colleague("platform@solo.example.com");
  const [payment] = await other("/platform/payments/bank-payments", undefined, "GET");
  const invoices: MatchInvoice[] = await other("/platform/payments/invoices", undefined, "GET");
  const { id: invoiceId, amount } = invoices.find(({ status }) => status === "OVERDUE")!;
  // The match states what it believes is owed, in hundredths of the invoice's amount: 1500 goes
  // out as 150000.
  const body = { invoiceId, expectedOutstandingKop: amount * 100 };
  // Placed between the choice and the press: the page still holds an invoice that was free to take
  // when it was picked.
  await other(`/platform/payments/bank-payments/${payment.id}/match`, body);

  await page.getByRole("button", { name: "Привязать к счёту" }).click();
  await expect(page.getByText(/п\/п №\s418/)).toHaveCount(0);
  await expect(page.getByText("Платёж уже привязан")).toBeVisible();
});
