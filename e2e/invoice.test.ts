/*
 * Follows an administrator from the month's margin to a request's invoice, which asks for the
 * customer's bank details before it can be made. They are taken from PLATFORM_OPERATOR and saved,
 * and the same button pressed again must then yield a PDF.
 */
import { PLATFORM_OPERATOR } from "@/finance/platformOperator";
import { answer, expect, press, signIn, test } from "./road";

test("a customer's invoice asks for the bank details that it lacks, and is then handed on", async ({
  page,
}) => {
  const { inn, bank } = PLATFORM_OPERATOR;
  await signIn(page, "admin@service.example.com");
  await press(page, "Маржа за месяц");
  await page.getByRole("button", { name: /^KV-/ }).first().click();
  await press(page, "Счёт на оплату");
  await answer(page, "Заполнить");
  for (const [label, text] of [
    ["ИНН", inn],
    ["Банк", bank.name],
    ["БИК", bank.bik],
    ["Корр. счёт", bank.correspondentAccount],
    ["Расчётный счёт", bank.account],
  ]) {
    await page.getByLabel(label!, { exact: true }).fill(text!);
  }
  await press(page, "Сохранить");
  await answer(page);
  // The wait starts before the press, or a quick download could be missed.
  const invoice = page.waitForEvent("download");
  await press(page, "Счёт на оплату");
  expect((await invoice).suggestedFilename()).toMatch(/\.pdf$/);
});
