/*
 * Plays a machine operator's day in a browser against the demo server, largely with the network
 * cut, an answer lost or a refusal. Each test signs in as the same operator and sets up a fault
 * before the step that is to meet it. What the screen then says shows what the app believes, while
 * the server's log, read by `dayDone`, shows what was really taken. The two are compared where
 * work could be lost, doubled or sent out of order.
 */
import type { Page } from "@playwright/test";
import { demo, expect, kept, sign, signIn, takePhoto, test } from "./road";

const OPERATOR = "operator@fleet.example.com";

/**
 * A form's submit button can bear the same name as the button that opened it, so the last visible
 * match is taken: with the form open, that is the form's own.
 */
const press = (page: Page, name: string) =>
  page.getByRole("button", { name, exact: true }).filter({ visible: true }).last().click();
/**
 * Waits for the text before it clicks, so that when dialogs follow one another it does not close
 * the wrong one.
 */
const answer = async (page: Page, text: string, button = "OK") => {
  const dialog = page.getByRole("alertdialog");
  await expect(dialog).toContainText(text);
  await dialog.getByRole("button", { name: button }).click();
};

/** What the server took of the operator's day, in order. */
const dayDone = async () =>
  (await demo.log())
    .filter(({ what }) => what.startsWith("POST /operator/"))
    .map(({ what }) => what.split("/").at(-1));

test("a whole shift without a network, in an app that started without one", async ({
  page,
  context,
  network,
  browser,
}) => {
  // The sending near the end may take 60 seconds by itself, on top of the whole shift.
  test.setTimeout(180_000);
  await signIn(page, OPERATOR);
  await expect(page.getByText("Мои машины · 3")).toBeVisible();
  // Has to come before the cut: the page opened below has only what this one has left in the
  // browser context they share.
  await kept(page, "БЛ-301");
  await network.cut();
  await page.close();
  const phone = await context.newPage();
  await phone.goto("/");

  await press(phone, "Осмотр перед сменой");
  const lights = phone.getByRole("radiogroup", { name: "Свет, звуковой сигнал, маячок" });
  await lights.getByRole("radio", { name: "Не в порядке" }).click();
  await phone.getByLabel("Что не так").fill("Не горит маячок");
  await press(phone, "Отправить замечания: 1");
  await answer(phone, "Нет связи — замечания сохранены");

  await press(phone, "Начать смену");
  await phone.getByLabel("Моточасы на начало смены").fill("500");
  // The same name twice: the first press opened the form, this one sends it.
  await press(phone, "Начать смену");
  await expect(phone.getByText("Смена идёт")).toBeVisible();
  await press(phone, "Простой");
  await phone.getByRole("button", { name: /^Непогода/ }).click();
  await expect(phone.getByText(/^Простой: непогода с/)).toBeVisible();

  await press(phone, "Сообщить о поломке");
  await phone.getByLabel("Что случилось").fill("Течёт радиатор");
  await takePhoto(phone, "Снять");
  await press(phone, "Отправить диспетчеру парка");
  await answer(phone, "Нет связи — сообщение сохранено");
  // The browser goes back a moment after the form has closed, and would break off the start or begin on the form.
  await expect(phone).toHaveURL("/");

  // The phone's battery is empty, and the app starts anew.
  await phone.reload();
  // Two reports are the inspection's remark and the radiator; two marks are the start of the shift
  // and the downtime. All four were made before the reload, so they come from the phone's storage.
  await expect(phone.getByTestId("outbox-banner")).toContainText("2 сообщения о поломке, смена — 2 отметки");
  await press(phone, "Закончить смену");
  await phone.getByLabel("ФИО").fill("Яшин Олег Петрович");
  await phone.getByLabel("Должность").fill("прораб");
  await sign(phone);
  // A signature alone does not end the shift: the closing reading is asked for first.
  await expect(phone.getByText("Не хватает: моточасы на конец смены")).toBeVisible();
  await phone.getByLabel("Моточасы на конец смены").fill("508");
  await press(phone, "Подписано — закончить смену");
  await answer(phone, "Рапорт подписан заказчиком");
  await expect(phone.getByText("Смена идёт")).toHaveCount(0);
  await press(phone, "Начать смену");
  // The next shift begins from the reading that ended the last one, 508, though the server has
  // heard of neither yet. The form is then left unsent, so no second start may turn up in the log.
  await expect(phone.getByLabel("Моточасы на начало смены")).toHaveValue("508");
  await phone.goBack();
  await expect(phone).toHaveURL("/");

  for (const path of ["/operator/shifts", "/operator/reports"])
    await demo.fault({ method: "POST", path, lostAnswer: true });
  // With the answers to the start and to a report lost, the app cannot know that they arrived and
  // has to send them again.
  await network.back();
  // One press need not empty the outbox while answers get lost, so the press and the look at the
  // banner are repeated together.
  await expect(async () => {
    await press(phone, "Отправить сейчас");
    await expect(phone.getByTestId("outbox-banner")).toHaveCount(0);
  }).toPass({ timeout: 60_000 });
  const done = await dayDone();
  // The marks of a shift must arrive in the order they were made. Reports are left out here, as
  // they may come anywhere between them.
  expect(done.filter((what) => what !== "reports")).toEqual(["shifts", "downtimes", "end"]);
  // The remark and the radiator, once each: a report sent again after its lost answer must not
  // count as a third.
  expect(done.filter((what) => what === "reports")).toHaveLength(2);

  await expect(phone.getByText("Подписал: Яшин Олег Петрович")).toBeVisible();
  await expect(
    phone.getByText("Осмотр перед сменой: Свет, звуковой сигнал, маячок — Не горит маячок"),
  ).toBeVisible();
  await press(phone, "Мои часы за месяц");
  await expect(phone.getByText(/^Машины: БЛ-1000/)).toBeVisible();

  // A page from `browser` gets a context of its own, so the dispatcher's sign-in leaves the
  // operator's alone, and what it shows can only have come through the server.
  const office = await browser.newPage();
  await signIn(office, "dispatcher@fleet.example.com");
  await press(office, "Рапорты машинистов");
  await office.getByText(/^БЛ-1000/).click();
  await expect(office.getByText("Яшин Олег Петрович, прораб")).toBeVisible();
  await expect(office.getByText(/Непогода/)).toBeVisible();
  await office.close();
});

test("a start that the server refuses is told with its reason, and goes at the next try", async ({
  page,
}) => {
  await signIn(page, OPERATOR);
  await demo.fault({
    method: "POST",
    path: "/operator/shifts",
    code: "FORBIDDEN",
    message: "Нет наряда на машину",
  });
  await press(page, "Начать смену");
  // Without this wait the next press could hit the button that opens the form instead of the one
  // that sends it.
  await page.getByLabel("Моточасы на начало смены").waitFor();
  await press(page, "Начать смену");
  const refused = page.getByTestId("refused-work");
  await expect(refused).toContainText("Нет наряда на машину");
  // A refusal does not undo the shift on the phone: it goes on, with the refused start kept beside
  // it to be sent again.
  await expect(page.getByText("Смена идёт")).toBeVisible();
  await refused.getByRole("button", { name: "Отправить снова" }).click();
  await expect(refused).toHaveCount(0);
  expect(await dayDone()).toEqual(["shifts"]);
});

test("a report on its way is not offered again as a draft", async ({ page }) => {
  await signIn(page, OPERATOR);
  await press(page, "Сообщить о поломке");
  const description = page.getByLabel("Что случилось");
  await description.fill("Течёт радиатор");
  await demo.fault({ method: "POST", path: "/operator/reports", held: true });
  await press(page, "Отправить диспетчеру парка");
  await page.getByLabel(/back/i).last().click();
  await press(page, "Сообщить о поломке");
  // Let go only once the form is open again, so that the form was opened while its report was
  // still under way.
  await demo.release();
  await answer(page, "Отправлено");
  await expect(description).toHaveValue("");
  await expect(page.getByText(/^Черновик от/)).toHaveCount(0);
});

test("whether a repair has held is not asked again while the answer waits on the phone", async ({
  page,
  network,
}) => {
  await signIn(page, OPERATOR);
  const question = page.getByText(/Неисправность устранена\?$/);
  // `all()` below takes what is on the page at that moment and does not wait, so the machines have
  // to be there first.
  await question.waitFor();
  for (const problem of await page.getByRole("radio", { name: "Есть проблема" }).all()) await problem.click();
  await press(page, "Неисправность повторилась");
  await page.getByLabel("Что случилось").fill("Снова течёт под стрелой");
  await network.cut();
  await press(page, "Отправить диспетчеру парка");
  await answer(page, "Нет связи — сообщение сохранено");
  await expect(page).toHaveURL("/");
  await expect(page.getByText("Сообщение ждёт связи")).toBeVisible();
  await expect(question).toHaveCount(0);
  await expect(page.getByText("Снова течёт под стрелой")).toBeVisible();

  await demo.fault({ method: "POST", path: "/operator/reports", code: "FORBIDDEN", message: "Не принято" });
  await network.back();
  await press(page, "Отправить сейчас");
  // Once refused, the report no longer stands for an answer, so the question comes back.
  await expect(question).toBeVisible();
  // The line breaks before the machines are read anew.
  await demo.fault({ path: "/operator/machines", lostAnswer: true, times: 99 });
  await press(page, "Отправить снова");
  await expect(page.getByTestId("refused-work")).toHaveCount(0);
  await expect(page.getByText("Сообщение ждёт связи")).toHaveCount(0);
  // The list of machines could not be read anew, so the one on the phone still dates from before
  // the report. The app itself has to remember that the question is answered.
  await expect(question).toHaveCount(0);
});

/**
 * Unlike a report, an inspection without an answer is not promised to be sent later: the operator
 * is told to mark it again.
 */
const INSPECT_LATER = "Нет связи — отметьте осмотр, когда появится сеть";

test("links between texts stand close to them, and each is large enough for a finger", async ({ page }) => {
  await signIn(page, OPERATOR);
  // The same words are measured both as text and as a link, since the area that takes a finger can
  // be larger than the text in it.
  const boxOf = async (text: RegExp, role?: "button" | "link") => {
    const found = role ? page.getByRole(role, { name: text }) : page.getByText(text);
    const { y, height } = (await found.first().boundingBox())!;
    return { top: y, bottom: y + height, height };
  };
  const state = await boxOf(/^Стоит \d+\sсут/);
  const words = await boxOf(/^Заявка BL-1983/);
  const request = await boxOf(/^Заявка BL-1983/, "link");
  const papers = await boxOf(/^Документы: истёк срок/, "link");
  expect(words.top - state.bottom).toBeLessThan(8);
  expect(Math.min(request.height, papers.height)).toBeGreaterThanOrEqual(48);
  // The areas may touch but not overlap: if the first link ends at 148, the second starts at 148
  // or lower.
  expect(papers.top).toBeGreaterThanOrEqual(request.bottom);
});

test("an inspection of which nobody heard for a while is recorded once", async ({ page }) => {
  await signIn(page, OPERATOR);
  await page.getByRole("button", { name: "Осмотр перед сменой" }).first().click();
  await demo.fault({ method: "POST", path: "/operator/inspections", lostAnswer: true, deadMs: 6000 });
  await press(page, "Всё в порядке — отметить");
  await answer(page, INSPECT_LATER);
  await press(page, "Всё в порядке — отметить");
  await answer(page, INSPECT_LATER);
  // No press comes before this dialog: the app settles the matter by itself once the server can be
  // heard again.
  await answer(page, "Осмотр отмечен");
  await expect(page.getByText(/^Осмотр сегодня в/)).toHaveCount(1);
  expect(await dayDone()).toEqual(["inspections"]);
});

test("each machine is inspected, also when nobody hears of the first one for a while", async ({ page }) => {
  await signIn(page, OPERATOR);
  const inspect = page.getByRole("button", { name: "Осмотр перед сменой" }).filter({ visible: true });
  await inspect.first().click();
  await demo.fault({ method: "POST", path: "/operator/inspections", lostAnswer: true, deadMs: 6000 });
  await press(page, "Всё в порядке — отметить");
  await answer(page, INSPECT_LATER);
  await page.goBack();
  await inspect.nth(1).click();
  // Waits out the dead time, so that the second inspection does not fail for the first one's
  // reason.
  await expect.poll(demo.isReached).toBe(true);
  await press(page, "Всё в порядке — отметить");
  await answer(page, "Осмотр отмечен");
  // The first machine counts too, without a second press for it.
  await expect(page.getByText(/^Осмотр сегодня в/)).toHaveCount(2);
  expect(await dayDone()).toEqual(["inspections", "inspections"]);
});

test("engine hours are not called saved while nobody knows, and saved once", async ({ page }) => {
  await signIn(page, OPERATOR);
  await press(page, "Моточасы");
  const hours = page.getByLabel("Показание счётчика, мото·ч");
  await hours.fill("99 000");
  await demo.fault({ method: "POST", path: "/operator/machines/*/hours", lostAnswer: true, deadMs: 6000 });
  await press(page, "Сохранить");
  await answer(page, "Не сохранено");
  await press(page, "Сохранить");
  await answer(page, "Нет связи с сервером. Проверьте интернет и повторите");
  // This too comes without a press, after two failures, and only then does the form close.
  await answer(page, "99 000 мото·ч");
  await expect(hours).toHaveCount(0);
});

test("a link to the engine hours that names none asks for them all the same", async ({ page }) => {
  await signIn(page, OPERATOR);
  await page.goto("/operator/hours?title=KV&current=abc");
  await expect(page.getByLabel("Показание счётчика, мото·ч")).toBeVisible();
  // A text search does not look into placeholders, so the unreadable `abc` is looked for there and
  // in the text separately.
  await expect(page.getByPlaceholder(/abc|NaN/)).toHaveCount(0);
  await expect(page.getByText("NaN")).toHaveCount(0);
});
