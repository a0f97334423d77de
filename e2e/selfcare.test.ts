import type { Page } from "@playwright/test";
import { demo, expect, signIn, test } from "./road";

const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).first().click();
const answer = (page: Page, name = "OK") =>
  page.getByRole("alertdialog").getByRole("button", { name, exact: true }).click();

async function fillRegistration(page: Page, email: string) {
  await page.goto("/login");
  await page.getByTestId("login-register").click();
  await page.getByRole("radio", { name: /Сервисный центр/ }).click();
  await page.getByLabel("Название организации").fill("ООО «Новый ковш»");
  await page.getByLabel("ФИО администратора").fill("Гринёва Алла Петровна");
  await page.getByLabel("Электронная почта — логин").fill(email);
  await page.getByRole("textbox", { name: "Пароль", exact: true }).fill("kovsh-2026-new");
  await page.getByLabel("Пароль ещё раз").fill("kovsh-2026");
  // On the box: the text beside it is mostly a link.
  for (const row of await page.getByRole("checkbox").all()) await row.click({ position: { x: 12, y: 24 } });
}

test("a company registers, and its administrator is in", async ({ page }) => {
  await fillRegistration(page, "admin@service.example.com");
  await press(page, "Зарегистрироваться");
  await expect(page.getByText("Пароли не совпадают")).toBeVisible();
  await page.getByLabel("Пароль ещё раз").fill("kovsh-2026-new");
  await press(page, "Зарегистрироваться");
  await expect(page.getByText("Такая почта уже зарегистрирована")).toBeVisible();
  await page.getByLabel("Электронная почта — логин").fill("grineva@kovsh.example.com");
  await press(page, "Зарегистрироваться");
  await expect(page.getByRole("heading", { name: "Гринёва Алла Петровна" })).toBeVisible();
});

test("a registered company whose sign-in fails is not registered twice", async ({ page }) => {
  await demo.fault({ path: "/auth/login", status: 500 });
  await fillRegistration(page, "grineva@kovsh.example.com");
  await page.getByLabel("Пароль ещё раз").fill("kovsh-2026-new");
  await press(page, "Зарегистрироваться");
  await answer(page);
  await expect(page.getByTestId("login-email").filter({ visible: true })).toHaveValue(
    "grineva@kovsh.example.com",
  );
  expect((await demo.log()).filter(({ what }) => what === "POST /auth/register")).toHaveLength(1);
});

test("a problem reported without a network goes out by itself", async ({ page, network }) => {
  await signIn(page, "engineer@service.example.com");
  await page.goto("/my-feedback");
  await expect(page.getByText("Разобрано", { exact: true })).toBeVisible();
  await press(page, "Сообщить о проблеме");
  await network.cut();
  await page.getByLabel("Что случилось").fill("Не открывается акт по заявке");
  await press(page, "Отправить");
  await expect(page.getByText("Сообщение сохранено на телефоне")).toBeVisible();
  await answer(page);
  await expect(page.getByText("Ждёт связи", { exact: true })).toBeVisible();
  await network.back();
  // The app starts anew, and sends what an earlier run left.
  await page.reload();
  await expect(page.getByText("Ждёт связи", { exact: true })).toBeHidden();
  await page.reload();
  await expect(page.getByText("На рассмотрении", { exact: true })).toBeVisible();
});

test("a screen that fails is reported, and the app goes on", async ({ page, context }) => {
  await signIn(page, "engineer@service.example.com");
  const path = "/my-feedback";
  await context.route("**/api/v1/feedback", (route) =>
    route.fulfill({ json: [{ id: "1", request: {} }, null] }),
  );
  const reported = page.waitForRequest("**/client-errors");
  await page.goto(path);
  await expect(page.getByRole("heading", { name: "Сбой экрана" })).toBeVisible();
  expect((await reported).postDataJSON()).toMatchObject({ screen: path, fatal: false });
  await context.unroute("**/api/v1/feedback");
  await press(page, "Перезапустить экран");
  await expect(page.getByRole("heading", { name: "Орлов Игорь Викторович" })).toBeVisible();
});
