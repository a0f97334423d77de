/*
 * Follows figures and reports down to the records behind them, and checks that costs load once the
 * network is back. Each path presses a figure, follows a link where there is one and looks for a
 * text that belongs to the record, then goes back for the next figure. The expected numbers and
 * names come from the demo data, so a change there has to be made here too.
 */
import type { Page } from "@playwright/test";
import { expect, press, signIn, test } from "./road";

const follow = (page: Page, name: string | RegExp) =>
  page
    .getByRole("link", { name, exact: typeof name === "string" })
    .first()
    .click();
/**
 * One visible match is enough; hidden copies and further matches do not matter.
 */
const seen = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();

test("a month's figures lead to the machines, requests and steps that they count", async ({ page }) => {
  await signIn(page, "manager@fleet.example.com");
  await press(page, "Показатели");
  await seen(page, /^\d+ из \d+ машино-дней$/);

  await press(page, /^Ждёт запчасть · 72 ч/);
  await follow(page, "БЛ-201 · ЭГ-380");
  await seen(page, "Паспорт");
  await page.goBack();

  await press(page, /^Юг Простой · /);
  await follow(page, /^ТО · /);
  await seen(page, "Ремонт поворотного редуктора");
  await page.goBack();

  // The pattern fixes the branch, the two moves and the total delay of 2 days 14 hours, but leaves
  // the first word open.
  await press(page, /^\S+ · Юг Переносов 2 · Позже на 2 дн\. 14 ч/);
  await press(page, "Открыть историю");
  await seen(page, "Причина переноса — Запчасти · Гидромотор едет из Красноярска");
  await page.goBack();

  // Two steps back from the month shown: the first lands in a closed month, the second in one
  // without recorded downtime.
  await press(page, "Раньше");
  await seen(page, "Месяц закрыт.");
  await press(page, "Раньше");
  await seen(page, "За этот месяц простой не зафиксирован.");
});

test("reports on repairs and downtimes lead to the checks and stops of their period", async ({ page }) => {
  await signIn(page, "dispatcher@fleet.example.com");
  await press(page, "Парк");
  await press(page, "Открыть отчёт");
  await press(page, "Все исполнители");
  await press(page, "Сервисный центр «Ковш»");
  await press(page, "Повторная поломка · 1");
  // Starting with a digit and ending with the reason, the pattern matches a dated entry and not
  // the button just pressed, which starts with the reason and ends with its count.
  await seen(page, /^\d.+\s· Повторная поломка$/);
  const from = page.getByLabel("С даты");
  // Moving the start alone to 2020 stretches the period past 93 days, which brings the message and
  // blocks the button.
  await from.fill("01.01.2020");
  await seen(page, "Выберите период до 93 дней.");
  await expect(page.getByRole("button", { name: "Показать", exact: true })).toBeDisabled();

  await press(page, "Свернуть отчёт");
  await press(page, "Открыть анализ простоев");
  await page.getByRole("button", { name: "Самые долгие простои" }).first().click();
  await follow(page, "БЛ-101 · СГ-45");
  await press(page, "Открыть анализ простоев");
  await seen(page, "Хронология простоя");
});

test("costs that could not be read come with the network", async ({ page, network }) => {
  await page.clock.install();
  await signIn(page, "dispatcher@fleet.example.com");
  // Cut before the costs are opened for the first time, so that there are none on the screen to
  // fall back on.
  await network.cut();
  await press(page, "Затраты по технике");
  await page.clock.runFor(10_000);
  await seen(page, "Нет связи — затраты загрузятся, когда появится сеть.");
  await network.back();
  // Nobody presses anything after the network is back; 31 seconds on the page's clock must be
  // enough for the app to read the costs.
  await page.clock.runFor(31_000);
  await seen(page, "часто отказывает: 4 за 90 дней");
});
