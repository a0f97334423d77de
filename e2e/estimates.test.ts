/*
 * Follows an estimate between contractor and customer in two sessions, then a separate comparison
 * of the act with its estimate. In the first test a form is filled, refused while incomplete,
 * split into three options, sent back for one price and finally approved. The amounts carry
 * through: what is typed at the start decides which options exceed the customer's limit and what
 * the approval says. Each side reloads before it reads what the other has done.
 */
import type { Page } from "@playwright/test";
import { answer, demo, expect, findRequest, signIn, test } from "./road";

const TITLE = "Не держит давление гидросистема";

const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true });

const openRequest = (page: Page, title = TITLE) => findRequest(page, title);

test("three ways to repair are offered, one is sent back, compared and approved within the limit", async ({
  page,
  browser,
  baseURL,
}) => {
  test.setTimeout(120_000);
  // Installed before the app loads, so that the test can later jump ahead instead of waiting.
  await page.clock.install();
  await signIn(page, "dispatcher@service.example.com");
  await openRequest(page);
  await button(page, "Составить смету").click();
  await page.getByLabel("Что сделать").fill("Замена насоса");
  // A unit in the field makes it no number, and the whole estimate is held back until it is
  // corrected.
  await page.getByLabel("Часы").fill("6 ч");
  await expect(page.getByText("Часы — числом")).toBeVisible();
  await expect(button(page, "Отправить смету")).toBeDisabled();
  await page.getByLabel("Часы").fill("6");
  await page.getByLabel("Ставка, ₽/ч").fill("2 500");
  await button(page, "+ Запчасть").click();
  await page.getByLabel("Наименование").fill("Насос");
  // A price without a quantity leaves the row incomplete, and the message names what is lacking.
  await page.getByLabel("Цена, ₽").fill("5");
  await expect(page.getByText("Больше нуля")).toBeVisible();
  await expect(page.getByText("Не хватает: количество")).toBeVisible();
  await expect(button(page, "Отправить смету")).toBeDisabled();
  await page.getByLabel("Кол-во, шт").fill("1");
  await button(page, "Предложить варианты ремонта").click();
  // The same form is refilled on each pass and added as one more option. The work stays at 6 × 2
  // 500 = 15 000 ₽, so with the parts the options come to 195 000, 110 000 and 35 000 ₽.
  for (const [name, price] of [
    ["Новый насос", "180000"],
    ["Восстановленный насос", "95000"],
    ["Ремкомплект", "20000"],
  ] as const) {
    await page.getByLabel("Цена, ₽").fill(price);
    await page.getByLabel("Название варианта").fill(name);
    await page.getByLabel("Срок работ, дней").fill("5");
    await button(page, "Добавить заполненный вариант").click();
  }
  await demo.fault({ method: "POST", path: "/requests/*/estimate-options", lostAnswer: true });
  await button(page, "Отправить варианты").click();
  await expect(page.getByText("Варианты отправлены")).toBeVisible();
  await answer(page);

  const other = await browser.newContext({ baseURL });
  const customer = await other.newPage();
  await signIn(customer, "dispatcher@fleet.example.com");
  await openRequest(customer);
  // The two dearer options are over this dispatcher's limit, so one button to approve is left, for
  // the 35 000 ₽ option.
  await expect(customer.getByText("Дороже лимита — согласует руководитель или администратор")).toHaveCount(2);
  await expect(button(customer, "Согласовать")).toHaveCount(1);
  // Counting starts at zero, so this is the second option, the restored pump.
  await button(customer, "Запросить правку варианта").nth(1).click();
  // Row 1 is the work and row 2 the part; the remark goes to the part.
  await customer.getByLabel("2. Насос").fill("У других дешевле");
  await demo.fault({ method: "POST", path: "/estimates/*/request-refresh", lostAnswer: true });
  await button(customer, "Отправить запрос на правку").click();
  await expect(customer.getByText("Замечание: У других дешевле")).toBeVisible();

  // What was read less than half a minute ago counts as fresh.
  await page.clock.fastForward("00:31");
  await page.reload();
  await button(page, "Доработать вариант").click();
  // An exact label is needed because an inexact one also matches longer labels containing the
  // word. Emptying the price must block sending just as it does in a new estimate.
  await page.getByLabel("Насос", { exact: true }).fill("");
  await expect(page.getByText("Не хватает: цена")).toBeVisible();
  await expect(button(page, "Отправить правку варианта")).toBeDisabled();
  await page.getByLabel("Насос", { exact: true }).fill("78 000");
  await demo.fault({ method: "POST", path: "/requests/*/estimate-options/*/revise", lostAnswer: true });
  await button(page, "Отправить правку варианта").click();
  await expect(button(page, "Доработать вариант")).toHaveCount(0);

  await customer.reload();
  await expect(
    customer.getByText("Изменили Насос · 1 шт × 95 000 ₽ = 95 000 ₽ → 1 шт × 78 000 ₽ = 78 000 ₽"),
  ).toBeVisible();
  await button(customer, "Открыть предыдущую версию").click();
  // The line about the change contains this very text, so only an exact match proves that the
  // earlier version is open.
  await expect(customer.getByText("Насос · 1 шт × 95 000 ₽ = 95 000 ₽", { exact: true })).toBeVisible();
  await demo.fault({ method: "POST", path: "/estimates/*/approve", lostAnswer: true });
  // The revised option now costs 15 000 + 78 000 = 93 000 ₽ and may be approved here, while 110
  // 000 ₽ could not. More than one option can therefore offer the button, and the message below
  // confirms that the first was the revised one.
  await button(customer, "Согласовать").first().click();
  await expect(customer.getByText("Смета на 93 000 ₽ — подрядчик получит уведомление")).toBeVisible();
  await answer(customer);
  await expect(customer.getByText(/^Согласована\s· Сервисный центр/)).toBeVisible();
  await other.close();
});

test("the customer approves what the act adds to its estimate, and sends a row back", async ({ page }) => {
  await signIn(page, "dispatcher@fleet.example.com");
  await openRequest(page, "Ремонт гидромотора хода");
  await button(page, "Решение · Замена гидромотора").click();
  await page.getByLabel("Комментарий к решению").fill("Два часа на проверку хода");
  // The first press is refused because the comparison has changed meanwhile. The comment is not
  // typed again, so the second press also proves that it survived the refusal.
  await demo.fault({
    path: "/requests/*/estimate-reconciliation/decisions",
    code: "STALE_VERSION",
    message: "Сверку уже изменили",
  });
  await button(page, "Согласовать отклонение").click();
  await expect(page.getByText("Сверку уже изменили")).toBeVisible();
  await button(page, "Согласовать отклонение").click();
  await expect(page.getByText("Согласовано · Два часа на проверку хода")).toBeVisible();

  await button(page, "Решение · Кольцо уплотнительное").click();
  await page.getByLabel("Комментарий к решению").fill("Где кольца?");
  // Here the answer is lost and the line stays dead for a while as well. The returned row must
  // still show up without another press.
  await demo.fault({
    path: "/requests/*/estimate-reconciliation/decisions",
    lostAnswer: true,
    deadMs: 6000,
  });
  await button(page, "Вернуть строку на уточнение").click();
  await expect(page.getByText("На уточнение · Где кольца?")).toBeVisible();
});
