import type { Page } from "@playwright/test";
import { colleague, demo, expect, phoneOf, signIn, test } from "./road";

const press = (page: Page, name: string) =>
  page.getByRole("button", { name, exact: true }).filter({ visible: true }).first().click();

test("a visit's window is proposed, confirmed, moved and confirmed again", async ({
  page,
  browser,
  baseURL,
}) => {
  const dispatcher = await colleague("dispatcher@fleet.example.com");
  const title = encodeURIComponent("Стук в заднем мосту");
  const { id } = (await dispatcher(`/requests?search=${title}`, {}, "GET")).items[0];
  const lose = (path: string) =>
    demo.fault({ method: "PUT", path: `/fleet/field-work/*/${path}`, lostAnswer: true });
  await page.clock.install();
  await signIn(page, "dispatcher@fleet.example.com");
  await page.goto(`/request/${id}`);
  await press(page, "Предложить окно");
  await page.getByLabel(/^Начало окна/).fill("01.03.2027 10:00");
  await page.getByLabel(/^Конец окна/).fill("01.03.2027 09:00");
  await expect(page.getByText("Окончание должно быть позже начала")).toBeVisible();
  await page.getByLabel(/^Конец окна/).fill("01.03.2027 12:00");
  await lose("visit");
  await press(page, "Отправить предложение");
  await expect(page.getByText("01.03.2027, 10:00 — 01.03.2027, 12:00 · Ждёт инженера")).toBeVisible();

  const engineer = await phoneOf(browser, baseURL, "engineer@fleet.example.com");
  await engineer.goto(`/request/${id}`);
  await lose("visit/confirm");
  await press(engineer, "Подтвердить окно");
  await expect(engineer.getByText("01.03.2027, 10:00 — 01.03.2027, 12:00 · Согласовано")).toBeVisible();

  await page.clock.fastForward("00:31");
  await expect(page.getByText(/ · Согласовано$/)).toBeVisible();
  await press(page, "Предложить другое время");
  await press(page, "Найти окно с действующими допусками");
  await press(page, "01.03.2027, 13:00 — 01.03.2027, 15:00");
  await page.getByRole("radio", { name: "Запчасти" }).click();
  await page.getByLabel("Причина переноса").fill("Колодки привезут к обеду");
  await lose("visit");
  await press(page, "Отправить предложение");
  const move = "01.03.2027, 13:00 — 01.03.2027, 15:00 · Запчасти · Колодки привезут к обеду";
  await expect(page.getByText(`Предложен перенос на ${move}`)).toBeVisible();

  await engineer.clock.fastForward("00:31");
  await expect(engineer.getByText(`Предложен перенос на ${move}`)).toBeVisible();
  await lose("visit/confirm");
  await press(engineer, "Подтвердить перенос");
  await expect(engineer.getByText("01.03.2027, 13:00 — 01.03.2027, 15:00 · Согласовано")).toBeVisible();
  expect((await demo.log()).filter(({ what }) => what.includes("/visit"))).toHaveLength(4);
});
