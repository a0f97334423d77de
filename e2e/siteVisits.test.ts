/*
 * Plays the work around visits to a fleet's machines: obstacles on the site, several requests in
 * one visit, substitute machines and moves of a visit. A dispatcher works in the main page, an
 * engineer or an operator on a phone of his own, and colleague calls make changes behind the back
 * of an open page. Many steps lose the answer to a call, so the page has to find out by itself
 * what became of it. Three tests end by counting calls in the demo log, which shows whether
 * something was sent more often than it should be.
 */
import type { Page } from "@playwright/test";
import { colleague, demo, expect, phoneOf, reopen, signIn, takePhoto, test } from "./road";

/**
 * Hidden matches are dropped before the first is taken, so a hidden button of the same name is not
 * the one clicked or checked. A string must match the whole name; for a pattern, exact has no
 * effect.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true }).filter({ visible: true }).first();
const press = (page: Page, name: string | RegExp) => button(page, name).click();

const lose = (method: string, path: string) => demo.fault({ method, path, lostAnswer: true });
/**
 * Moves the page's clock 31 seconds on, so that timers due by then fire and the page shows what
 * others have done. The tests that call it install the clock before they sign in.
 */
const readAgain = (page: Page) => page.clock.fastForward("00:31");

const DISPATCHER = "dispatcher@fleet.example.com";
const ENGINEER = "engineer@fleet.example.com";

/**
 * Takes the first request that the search finds, so the title has to be specific enough to put the
 * wanted one first.
 */
async function openRequest(page: Page, title: string): Promise<void> {
  const dispatcher = await colleague(DISPATCHER);
  const { items } = await dispatcher(`/requests?search=${encodeURIComponent(title)}`, {}, "GET");
  await page.goto(`/request/${items[0].id}`);
}

async function proposeMove(title: string): Promise<void> {
  const dispatcher = await colleague(DISPATCHER);
  const { items } = await dispatcher(`/requests?search=${encodeURIComponent(title)}`, {}, "GET");
  const path = `/fleet/field-work/${items[0].id}`;
  // The visit's present version is read first and sent back as previousVersion, which ties the
  // proposal to the state it was made from.
  const { visit } = await dispatcher(path, {}, "GET");
  const window = { startsAt: "2027-03-02T02:00:00Z", endsAt: "2027-03-02T04:00:00Z" };
  const why = { reason: "Ждём погрузчик", delayCause: "ACCESS" };
  await dispatcher(`${path}/visit`, { ...window, ...why, previousVersion: visit.version }, "PUT");
}

test("an obstacle on the site is removed", async ({ page, browser, baseURL, network }) => {
  const title = "Не держит стояночный тормоз";
  await page.clock.install();
  await signIn(page, DISPATCHER);
  await openRequest(page, title);
  await press(page, "Сообщить о препятствии");
  // Without the spaces around it this text has two letters, and that must not be enough to send an
  // answer.
  await page.getByLabel("Что мешает выезду").fill("  ям ");
  await expect(button(page, "Отправить ответ")).toBeDisabled();
  await page.getByLabel("Что мешает выезду").fill("Подъезд завален породой");
  await lose("PUT", "/fleet/field-work/*/site-readiness");
  await press(page, "Отправить ответ");
  await expect(page.getByText("Есть препятствие для выезда")).toBeVisible();

  await press(page, "Назначить ответственного");
  await press(page, "Выбрать ответственного");
  await page.getByRole("radio", { name: /^Барсуков/ }).click();
  // Just the day is typed here; the saved line below shows 18:00 with it.
  await page.getByLabel(/^Устранить до/).fill("01.03.2027");
  // A colleague's proposal of another window makes the visit another version, and is nothing to the obstacle.
  await proposeMove(title);
  await press(page, "Сохранить поручение");
  await expect(page.getByText(/^Барсуков Олег Никитич\s· Устранить до 01.03.2027,\s18:00$/)).toBeVisible();
  // The dispatcher can't confirm that the site is ready while the obstacle is still to be removed.
  // The button comes back after the engineer's report.
  await expect(button(page, "Подтвердить готовность")).toHaveCount(0);

  const engineer = await phoneOf(browser, baseURL, ENGINEER);
  await openRequest(engineer, title);
  await press(engineer, "Сообщить об устранении");
  await engineer.getByLabel("Что сделано").fill("Расчистили погрузчиком");
  await lose("PUT", "/fleet/field-work/*/site-obstacle");
  await press(engineer, "Отправить отчёт");
  await expect(engineer.getByText("Ждём повторного подтверждения заказчика")).toBeVisible();

  // The report was made on another phone, so this page has to read the request again before it
  // offers the confirmation.
  await readAgain(page);
  await press(page, "Подтвердить готовность");
  // The first try is made without a network: an alert must appear, and the form must stay so that
  // the same answer can be sent again.
  await network.cut();
  await press(page, "Отправить ответ");
  await expect(page.getByRole("alert").filter({ visible: true }).first()).toBeVisible();
  await network.back();
  // On a slow line the form stays until the card shows the answer: else it would be given once more.
  await demo.fault({ method: "GET", path: "/fleet/field-work/*", delayMs: 1500 });
  await press(page, "Отправить ответ");
  await expect(page.getByLabel("Комментарий к готовности")).toHaveCount(0);
  // Unlike toHaveCount, count() looks once and does not wait. The answer must therefore be on the
  // card already at the moment when the form has gone.
  expect(await page.getByText("Объект готов к выезду").count()).toBe(1);
  await expect(page.getByText("Готовность подтверждена")).toBeVisible();
  // The obstacle, the order to remove it, the engineer's report and the confirmation make four. A
  // repeat after a lost answer would raise the number.
  expect((await demo.log()).filter(({ what }) => what.includes("/site-"))).toHaveLength(4);
});

/** A dispatcher names the tools for the machine whose request is open on this phone. */
async function prepare(page: Page, tools: string): Promise<void> {
  const dispatcher = await colleague(DISPATCHER);
  // The request's id is the last part of the page's address, so the page must stand on /request/
  // with an id, as openRequest leaves it.
  const path = `/fleet/field-work/${new URL(page.url()).pathname.split("/").pop()}/visit-group/preparation`;
  const { rows } = await dispatcher(path, {}, "GET");
  await dispatcher(path, { tools, prepared: false, previousVersion: rows[0].version }, "PUT");
}

test("three requests share one visit", async ({ page, browser, baseURL }) => {
  const title = "Стук в заднем мосту";
  await page.clock.install();
  await signIn(page, DISPATCHER);
  await openRequest(page, title);
  await press(page, "Добавить заявки к выезду");
  for (const joined of ["Люфт рулевой тяги", "Не греет кузов"])
    await page.getByRole("checkbox", { name: new RegExp(`^Добавить · .*${joined}$`) }).click();
  await page.getByLabel("Начало общего выезда").fill("01.03.2027 09:00");
  // With 45 minutes the visit can't be proposed, with 90 it can, and the visit then shown runs
  // from 09:00 to 10:30.
  await page.getByLabel(/^Минут на заявку/).fill("45");
  await expect(button(page, "Предложить общий выезд")).toBeDisabled();
  await page.getByLabel(/^Минут на заявку/).fill("90");
  // The call is held until demo.release(), which gives the test time to fold the form and open it
  // again. The button must still be disabled then, or the same visit could be proposed twice.
  await demo.fault({
    method: "POST",
    path: "/fleet/field-work/*/visit-group",
    held: true,
    lostAnswer: true,
  });
  await press(page, "Предложить общий выезд");
  await press(page, "Свернуть");
  await press(page, "Добавить заявки к выезду");
  await expect(button(page, "Предложить общий выезд")).toBeDisabled();
  await demo.release();
  await expect(page.getByText("01.03.2027, 09:00 — 01.03.2027, 10:30 · Ждёт инженера")).toBeVisible();

  const engineer = await phoneOf(browser, baseURL, ENGINEER);
  await openRequest(engineer, title);
  await lose("POST", "/fleet/field-work/*/visit-group/confirm");
  await press(engineer, "Подтвердить общий выезд");
  await expect(engineer.getByText("01.03.2027, 09:00 — 01.03.2027, 10:30 · Согласовано")).toBeVisible();
  await press(engineer, "Открыть подготовку выезда");
  const tools = engineer.getByLabel("Инструмент и оснащение").first();
  await tools.fill("Съёмник подшипников");
  // A colleague saves other tools while the engineer's own text is still unsent. His first press
  // must not overwrite them: the page shows the colleague's entry instead, and he then sends a
  // text that names both tools.
  await prepare(engineer, "Домкрат");
  await press(engineer, "Отметить готовность");
  await expect(engineer.getByText("Инструмент · Домкрат")).toBeVisible();
  await tools.fill("Съёмник подшипников, домкрат");
  await lose("PUT", "/fleet/field-work/*/visit-group/preparation");
  await press(engineer, "Отметить готовность");
  // Only one machine is marked as prepared, although the visit covers three.
  await expect(engineer.getByText(/^Подготовлено /)).toHaveCount(1);

  await readAgain(page);
  await press(page, "Отметить препятствие по этой машине");
  await page.getByLabel("Что мешает работе по машине").fill("Машина в рейсе до обеда");
  await press(page, "Сохранить препятствие");
  await expect(page.getByText(/\s· Препятствие\s· Машина в рейсе до обеда$/)).toBeVisible();
  await press(page, "Снять препятствие");
  await expect(page.getByText(/\s· Препятствие\s· /)).toHaveCount(0);
  expect((await demo.log()).filter(({ what }) => what.includes("/visit-group"))).toHaveLength(6);
});

test("a standing machine gets a substitute", async ({ page, browser, baseURL, network }) => {
  await page.clock.install();
  await signIn(page, DISPATCHER);
  const dispatcher = await colleague(DISPATCHER);
  const { items } = await dispatcher(`/equipment?search=${encodeURIComponent("БЛ-101")}`, {}, "GET");
  await page.goto(`/equipment/${items[0].id}`);
  await lose("PUT", "/fleet/equipment/*/substitutions/*/cancel");
  await press(page, "Отменить подмену");
  await expect(page.getByText(/\s· Отменена$/)).toBeVisible();

  await press(page, "Назначить подмену");
  await press(page, "Выбрать машину");
  await press(page, "БЛ-1001");
  await press(page, "Выбрать объект");
  await press(page, "Белый Лог, южный борт");
  await page.getByLabel(/^Начало/).fill("01.03.2027 18:00");
  // A day without a time counts as 18:00 here, as the return date at the end of this test shows.
  // The end then equals the start, 01.03.2027 18:00, and is refused because it is not later.
  await page.getByLabel(/^Окончание/).fill("01.03.2027");
  await expect(page.getByText("Окончание должно быть позже начала.")).toBeVisible();
  await page.getByLabel(/^Окончание/).fill("05.03.2027");
  await demo.fault({
    method: "POST",
    path: "/fleet/equipment/*/substitutions",
    held: true,
    lostAnswer: true,
  });
  await press(page, "Проверить и назначить");
  // The pattern ends at "substitutions", so the cancelling done earlier in this test, whose path
  // goes on after that word, does not count as the new call.
  const isSent = async () => (await demo.log()).some(({ what }) => /^POST .*substitutions$/.test(what));
  // The network may be cut only once the call has arrived. Cut earlier, the substitution might
  // never be made, and the test would no longer show an answer lost on its way.
  await expect.poll(isSent).toBe(true);
  await network.cut();
  await demo.release();
  await expect(page.getByText(/^Нет связи/).first()).toBeVisible();
  await press(page, "Закрыть");
  await network.back();
  // The form was closed on a message about the missing connection, yet the substitution was made.
  // The page must show it once, without a second press, and drop the message.
  const substitute = page.getByRole("link", { name: "БЛ-1001 · СГ-45 · Белый Лог, южный борт" });
  await expect(substitute).toHaveCount(1);
  await expect(page.getByText(/^Нет связи/)).toHaveCount(0);

  const operator = await phoneOf(browser, baseURL, "operator@fleet.example.com");
  await press(operator, "Подтвердить получение");
  await operator.getByRole("textbox", { name: "Моточасы" }).fill("637");
  await operator.getByLabel("Состояние машины").fill("Исправна, бак полный");
  await takePhoto(operator, "Снять");
  await press(operator, "Подтвердить получение");
  await expect(button(operator, "Подтвердить возврат")).toBeVisible();

  await reopen(page);
  await expect(page.getByText("На объекте · вернуть до 05.03.2027, 18:00")).toBeVisible();
  // Once the operator has confirmed that he has the machine, the substitution can no longer be
  // cancelled.
  await expect(button(page, "Отменить подмену")).toHaveCount(0);
});

test("a substitution is cancelled once, also when nobody hears of it for a while", async ({ page }) => {
  await signIn(page, DISPATCHER);
  const dispatcher = await colleague(DISPATCHER);
  const { items } = await dispatcher(`/equipment?search=${encodeURIComponent("БЛ-101")}`, {}, "GET");
  await page.goto(`/equipment/${items[0].id}`);
  const path = "/fleet/equipment/*/substitutions/*/cancel";
  // The answer is lost and the line stays dead for six seconds, so for a while the page can't
  // learn whether the cancelling arrived.
  await demo.fault({ method: "PUT", path, lostAnswer: true, deadMs: 6000 });
  await press(page, "Отменить подмену");
  const unknown = page.getByText(/Дошло ли, пока неизвестно/);
  await expect(unknown).toBeVisible();
  // While the outcome is unknown the page must not tell the dispatcher to repeat, since the
  // cancelling may already have been done.
  await expect(page.getByText(/ повторите$/)).toHaveCount(0);
  // Fifteen seconds outlast the six of the dead line and leave time for the page to read the state
  // again.
  await expect(page.getByText(/\s· Отменена$/)).toBeVisible({ timeout: 15_000 });
  await expect(unknown.or(page.getByText(/ повторите$/))).toHaveCount(0);
  await expect(button(page, "Отменить подмену")).toHaveCount(0);
  expect((await demo.log()).filter(({ what }) => what.endsWith("/cancel"))).toHaveLength(1);
});

test("an engineer is reminded of a visit's move, which is then taken back", async ({ page }) => {
  await signIn(page, DISPATCHER);
  await page.goto("/fleet");
  await press(page, "Переносы ждут подтверждения");
  await lose("PUT", "/fleet/field-work/*/visit/reschedule-action");
  await press(page, "Напомнить инженеру");
  await expect(page.getByText(/^Напомнили /)).toBeVisible();
  await expect(button(page, "Напомнить инженеру")).toBeDisabled();
  // Set again for the withdrawal, which goes to the same path as the reminder before it.
  await lose("PUT", "/fleet/field-work/*/visit/reschedule-action");
  await press(page, "Отозвать предложение");
  const question = page.getByRole("alertdialog");
  await expect(question).toContainText("Действующее окно сохранится.");
  await question.getByRole("button", { name: "Отозвать" }).click();
  await expect(page.getByText("Предложений, ожидающих ответа, нет.")).toBeVisible();
});
