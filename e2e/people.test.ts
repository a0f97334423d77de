import type { Page } from "@playwright/test";
import { expect, signIn, test } from "./road";

/** On the screen on top: the covered ones stay in the page. */
const press = (page: Page, name: string | RegExp) =>
  page
    .getByRole("button", { name, exact: typeof name === "string" })
    .and(page.locator(":not([inert] *)"))
    .first()
    .click();

test("an administrator adds an engineer, who signs in with the password of his invitation", async ({
  page,
  browser,
  baseURL,
  context,
}) => {
  await context.grantPermissions(["clipboard-read", "clipboard-write"]);
  await signIn(page, "admin@service.example.com");
  await page.getByTestId("tab-profile").click();
  await press(page, "Пользователи");
  await press(page, "Добавить пользователя");
  await page.getByLabel("Фамилия, имя, отчество").fill("Лосев Антон Ильич");
  await page.getByLabel("Электронная почта — логин").fill("engineer@service.example.com");
  await press(page, "Добавить");
  await expect(page.getByText("Сотрудник с такой почтой уже есть")).toBeVisible();
  await page.getByLabel("Электронная почта — логин").fill("losev@service.example.com");
  await press(page, "Добавить");
  await press(page, "Отправить сотруднику");
  const invitation = await page.evaluate(() => navigator.clipboard.readText());
  expect(invitation).toContain(
    "Антон, здравствуйте.\nДля вас создана учётная запись в КАЛВОР — Сервисный центр",
  );
  await press(page, "Готово");
  await press(page, /^Лосев Антон Ильич/);
  await expect(page.getByText("не установлено или не входил")).toBeVisible();

  const phone = await (await browser.newContext({ baseURL })).newPage();
  await phone.goto("/");
  await phone.getByTestId("login-email").fill(/Логин: (.*)/.exec(invitation)![1]!);
  await phone.getByTestId("login-password").fill(/пароль: (.*)/.exec(invitation)![1]!);
  await phone.getByTestId("login-submit").click();
  await phone.getByTestId("login-code").fill("123456");
  await phone.getByTestId("login-submit").click();
  await expect(phone.getByRole("heading", { name: "Смена пароля" })).toBeVisible();
});
