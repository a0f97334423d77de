/*
 * Follows two ways out of the dispatcher's dashboard: from overdue maintenance to a new request,
 * and from a supplier's figures to a price request he had a part in. Both check the screen that
 * the dashboard leads to, and the first goes back to see that the offer to create a request has
 * given way to links.
 */
import { expect, signIn, test } from "./road";

test("a machine that is due leads from the dashboard to a new request", async ({ page }) => {
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  // Text of a screen underneath may still be in the page, so hidden matches are left out before
  // the first is taken.
  const seen = (text: string | RegExp) =>
    expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();
  await signIn(page, "dispatcher@service.example.com");
  await press("Показатели");
  await seen("ТО просрочено, перепробег 120 мото·ч");
  await page.getByRole("radio", { name: "30 дней" }).click();
  await seen("Оценки заказчиков");

  await press("Создать заявку на ТО");
  await seen("Новая заявка");
  await seen(/Б-03/);
  await page.getByRole("radio", { name: /Карьер «Сосновый»/ }).click();
  await press("Дальше");
  await press("Создать заявку");
  // The form had the same text.
  await expect(page).toHaveURL(/\/request\/[0-9a-f-]{36}/);
  await seen(/Плановое ТО на/);

  // Nobody is led to a second request for the same maintenance.
  await page.goBack();
  await expect(page.getByRole("link", { name: /^Заявка на ТО: / })).toHaveCount(2);
  await expect(page.getByRole("button", { name: "Создать заявку на ТО", exact: true })).toHaveCount(0);
});

test("a supplier's part in each price request leads to it", async ({ page }) => {
  await signIn(page, "dispatcher@service.example.com");
  await page.getByRole("button", { name: "Показатели", exact: true }).click();
  await page.getByRole("button", { name: "Все поставщики за период" }).click();
  await page
    .getByRole("button", { name: /ответил \d/ })
    .first()
    .click();
  const quote = page.getByRole("link", { name: /^ЗЦ-\d+ · / }).first();
  // A link that reads «ЗЦ-12 · …» gives ЗЦ-12, and that number has to stand on the opened screen.
  const [number = ""] = (await quote.textContent())?.split(/\s·/) ?? [];
  await quote.click();
  await expect(page.getByText(number).filter({ visible: true }).first()).toBeVisible();
});
