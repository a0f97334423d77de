/*
 * Ends the app and starts it again without a network, then checks that the work can go on from
 * what the phone has stored. Each road prepares its data on the server, signs in, and names pieces
 * of text that have to be on the phone before the line is cut. The new page belongs to the same
 * browser context, so it finds the same storage and the same cut network. What is done offline
 * afterwards may go out once the network is back.
 */
import type { BrowserContext, Page } from "@playwright/test";
import { FIELD_REPAIRS } from "../demo/subsystems/fieldWorkSample";
import { answer, colleague, demo, expect, kept, press, signIn, test } from "./road";

/** The home has read ahead. The network goes, the phone ends the app, and its user opens it again. */
async function restart(
  page: Page,
  context: BrowserContext,
  cut: () => Promise<unknown>,
  ...ahead: string[]
): Promise<Page> {
  // This wait has to come before the cut: what has not been read and written down by then could no
  // longer be fetched.
  await kept(page, ...ahead);
  await cut();
  await page.close();
  const next = await context.newPage();
  await next.goto("/");
  return next;
}

test("what a fleet has agreed on about a visit is there after a restart without a network", async ({
  page,
  context,
  network,
}) => {
  const dispatcher = await colleague("dispatcher@fleet.example.com");
  // Takes the first request that the search by title finds, so the title must lead to the right
  // one. The empty body is not sent with a GET.
  const idOf = async ({ title }: { title: string }): Promise<string> =>
    (await dispatcher(`/requests?search=${encodeURIComponent(title)}`, {}, "GET")).items[0].id;
  const path = `/fleet/field-work/${await idOf(FIELD_REPAIRS.heating)}`;
  // 200 hours ahead is a little over eight days, counted from now so that the visit always lies in
  // the future.
  const startsAt = new Date(Date.now() + 200 * 3_600_000).toISOString();
  const requestIds = [await idOf(FIELD_REPAIRS.steering)];
  await dispatcher(`${path}/visit-group`, { startsAt, requestIds, minutesPerRequest: 60 });

  await signIn(page, "engineer@fleet.example.com");
  await expect(page.getByText(FIELD_REPAIRS.hub.title).first()).toBeVisible();
  // These are looked for in the raw text of the stored files, hence the quotes and the missing
  // blank after the colon.
  const ahead = ["Уплотнения привезут завтра", '"visitGroup":{', '"preparedAt"'];
  // `network.cut` is handed over uncalled; `restart` calls it when the texts are in place.
  const next = await restart(page, context, network.cut, ...ahead);
  await next.getByText(FIELD_REPAIRS.hub.title).first().click();
  await expect(next.getByText(/\s· Согласовано$/)).toBeVisible();
  await next.goBack();
  await next.getByText(FIELD_REPAIRS.heating.title).first().click();
  await press(next, "Открыть подготовку выезда");
  await expect(next.getByText("Подготовка не завершена")).toHaveCount(2);
});

test("returned works are handed in again after a restart without a network", async ({
  page,
  context,
  network,
}) => {
  const title = "Заменить стартер мини-экскаватора";
  const dispatcher = await colleague("dispatcher@service.example.com");
  const found = await dispatcher(`/requests?search=${encodeURIComponent(title)}`, {}, "GET");
  // The return is made before the engineer signs in, so the reason is among what his phone reads
  // ahead.
  await dispatcher(`/requests/${found.items[0].id}/return`, { returnReason: "Нет фото нового стартера" });

  await signIn(page, "engineer@service.example.com");
  await expect(page.getByText(title).first()).toBeVisible();
  const next = await restart(page, context, network.cut, "Нет фото нового стартера");
  await next.getByText(title).first().click();
  await expect(next.getByText("Нет фото нового стартера")).toBeInViewport();
  await press(next, "Завершить работы");
  await next.getByLabel("Что сделано").fill("Заменил стартер, снял его шильдик.");
  await next.getByLabel("Затрачено часов").fill("4");
  await press(next, "Отправить диспетчеру");
  await answer(next, "Понятно");
  const bar = next.getByTestId("action-bar");
  await expect(bar).toHaveText("Отчёт: ждёт связи, отправится сам");
  await network.back();
  // Nothing is pressed after the network returns: the waiting report goes by itself, within 40
  // seconds.
  await expect(bar).toHaveText("Работы отправлены диспетчеру на проверку", { timeout: 40_000 });
  // The log starts empty with each test, so one entry means that the report was neither lost nor
  // sent twice.
  expect((await demo.log()).filter(({ what }) => what.endsWith("/complete"))).toHaveLength(1);
});

test("who works alone has his cards with him, that of a request made just now too", async ({
  page,
  context,
  network,
}) => {
  await signIn(page, "owner@solo.example.com");
  await press(page, "+ Новая заявка");
  for (const row of ["Заречье", "ЭП-5", "Ферма"]) await page.getByRole("radio", { name: row }).click();
  await press(page, "Дальше");
  await page.getByLabel("Опишите неисправность или работы").fill("Лопнул шланг");
  await press(page, "Создать и начать работу");
  await expect(page).toHaveURL(/\/request\/[0-9a-f-]+$/);
  // The first piece needs the title directly followed by the status. A change in the order of the
  // stored fields would leave `kept` waiting until it fails.
  const ahead = [
    '"title":"Лопнул шланг","status"',
    '"description":"Лопнул шланг"',
    "Масло под нижним пальцем стрелы",
  ];
  const next = await restart(page, context, network.cut, ...ahead);
  for (const title of ["Лопнул шланг", "Подтекает стрела погрузчика"]) {
    // Screens that are covered stay in the page, so a hidden copy of the title has to be passed
    // over.
    await next.getByText(title).filter({ visible: true }).first().click();
    await expect(next.getByTestId("action-bar")).toContainText("Прибыл на объект");
    await next.goBack();
  }
});
