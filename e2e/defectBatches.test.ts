/*
 * Takes a defective batch from assignment to conclusion, with two users of the same factory in
 * separate sessions. The dispatcher names a checker and a deadline, then the administrator opens
 * the same summary and records the cause and the decision. Both saves lose their answer, and the
 * outcome must appear without a second press.
 */
import type { Page } from "@playwright/test";
import { demo, expect, phoneOf, signIn, test } from "./road";

test.describe.configure({ timeout: 180_000 });

/**
 * The first visible match is taken, so a caption may occur more than once on the screen.
 */
const press = (page: Page, name: string) =>
  page.getByRole("button", { name, exact: true }).filter({ visible: true }).first().click();
const shown = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();

async function open(page: Page) {
  await press(page, "Входящие рекламации");
  await press(page, "Сводка дефектов");
}

test("a factory has a defective batch checked, and reads what came out", async ({
  page,
  browser,
  baseURL,
}) => {
  await signIn(page, "dispatcher@factory.example.com");
  await open(page);
  await press(page, "Назначить проверку");
  await page.getByRole("radio", { name: "Сомова Вера Артёмовна" }).click();
  // February has no 31st day, so the date is complete but impossible and saving stays disabled; 1
  // March opens it.
  await page.getByLabel("Срок проверки").fill("31.02.2027");
  await expect(page.getByRole("button", { name: "Сохранить назначение" })).toBeDisabled();
  await page.getByLabel("Срок проверки").fill("01.03.2027");
  await demo.fault({ method: "PATCH", path: "/incoming-claims/batch-investigations/*", lostAnswer: true });
  await press(page, "Сохранить назначение");
  await shown(page, "Проверяется · Сомова Вера Артёмовна · срок 01.03.2027");

  const checker = await phoneOf(browser, baseURL, "admin@factory.example.com");
  await open(checker);
  await press(checker, "Завершить проверку");
  await checker.getByLabel("Причина", { exact: true }).fill("Раковины в литье корпуса");
  // Cancelling must not lose the cause already typed: the form is reopened, only the decision is
  // filled in, and the cause is still expected in the saved result.
  await press(checker, "Отмена");
  await press(checker, "Завершить проверку");
  await checker.getByLabel("Решение", { exact: true }).fill("Отозвать партию со склада");
  await demo.fault({ method: "PATCH", path: "/incoming-claims/batch-investigations/*", lostAnswer: true });
  await press(checker, "Сохранить решение");
  await shown(checker, "Причина · Раковины в литье корпуса");
  await shown(checker, /^Завершена\s· Сомова Вера Артёмовна/);
});
