import type { Page } from "@playwright/test";
import { demo, expect, signIn, test } from "./road";

test.describe.configure({ timeout: 180_000 });

const press = (page: Page, name: string) =>
  page.getByRole("button", { name, exact: true }).filter({ visible: true }).first().click();
const answer = (page: Page, name = "OK") =>
  page.getByRole("alertdialog").getByRole("button", { name, exact: true }).click();

test("a fleet looks at its claim with the factory's eyes, and sends it once", async ({ page }) => {
  await signIn(page, "dispatcher@fleet.example.com");
  await press(page, "+ Новая заявка");
  await page.getByRole("radio", { name: /БЛ-201/ }).click();
  await page.getByRole("radio", { name: /южный борт/ }).click();
  await press(page, "Дальше");
  await page.getByLabel("Опишите неисправность или работы").fill("Стрела опускается сама");
  await page.getByRole("radio", { name: "Рекламация" }).click();
  await press(page, "Сохранить для предпросмотра");

  await press(page, "Что видит производитель");
  await expect(page.getByText("Завод «Горан» · Черновик")).toBeVisible();
  await expect(page.getByText("Фото неисправности пока не загружены.")).toBeVisible();
  await demo.fault({ method: "POST", path: "/requests/*/manufacturer-claim/route", lostAnswer: true });
  await press(page, "Проверить получателя и отправить");
  await answer(page);
  await expect(page.getByText(/^Ждём ответ от «Завод «Горан»» до/)).toBeVisible();
});
