/*
 * Plays the life of a visit window between a dispatcher's page and an engineer's, through the
 * screens of the app against the demo server. Requests that are needed beforehand are looked up
 * through the API, and the pages then open them by id. Faults are set just before the press that
 * they should hit, so a step passes when the page shows the outcome although the answer was lost.
 * Where one side has to learn what the other did, the test moves that page's clock instead of
 * reloading it.
 */
import { FIELD_REPAIRS } from "../demo/subsystems/fieldWorkSample";
import { answer, colleague, demo, expect, phoneOf, press, signIn, test } from "./road";

test("a visit's window is proposed, confirmed, moved and confirmed again", async ({
  page,
  browser,
  baseURL,
}) => {
  const dispatcher = await colleague("dispatcher@fleet.example.com");
  const title = encodeURIComponent("Стук в заднем мосту");
  const { id } = (await dispatcher(`/requests?search=${title}`, {}, "GET")).items[0];
  // The star takes the place of the request's id. Call this right before the press that sends the
  // PUT, or an earlier one may use the fault up.
  const lose = (path: string) =>
    demo.fault({ method: "PUT", path: `/fleet/field-work/*/${path}`, lostAnswer: true });
  // The clock has to be in place before the app loads, so that its timers run on it and the jump
  // further down can fire them.
  await page.clock.install();
  await signIn(page, "dispatcher@fleet.example.com");
  await page.goto(`/request/${id}`);
  await press(page, "Предложить окно");
  await page.getByLabel(/^Начало окна/).fill("01.03.2027 10:00");
  // An end of 09:00 lies before the start at 10:00 and brings the message; 12:00 then makes a
  // window of two hours that can be sent.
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

  // This is 31 seconds, not minutes. Nothing is pressed or reloaded here, so the confirmation has
  // to come in through the page's own timer.
  await page.clock.fastForward("00:31");
  await expect(page.getByText(/\s· Согласовано$/)).toBeVisible();
  await press(page, "Предложить другое время");
  await press(page, "Найти окно с действующими допусками");
  await press(page, "01.03.2027, 13:00 — 01.03.2027, 15:00");
  await page.getByRole("radio", { name: "Запчасти" }).click();
  await page.getByLabel("Причина переноса").fill("Колодки привезут к обеду");
  await lose("visit");
  await press(page, "Отправить предложение");
  // The window found, the reason picked and the note typed come back as one line, which both the
  // dispatcher and the engineer must see.
  const move = "01.03.2027, 13:00 — 01.03.2027, 15:00 · Запчасти · Колодки привезут к обеду";
  await expect(page.getByText(`Предложен перенос на ${move}`)).toBeVisible();

  await engineer.clock.fastForward("00:31");
  await expect(engineer.getByText(`Предложен перенос на ${move}`)).toBeVisible();
  await lose("visit/confirm");
  await press(engineer, "Подтвердить перенос");
  await expect(engineer.getByText("01.03.2027, 13:00 — 01.03.2027, 15:00 · Согласовано")).toBeVisible();
  // Proposal, confirmation, move and confirmation make four. All four answers were lost, so an app
  // that blindly sent one again would leave a fifth entry.
  expect((await demo.log()).filter(({ what }) => what.includes("/visit"))).toHaveLength(4);
});

test("an engineer is on the road as soon as he has accepted, and says when he is late", async ({ page }) => {
  await signIn(page, "engineer@fleet.example.com");
  await page.getByText("Стук в заднем мосту").first().click();
  await expect(page.getByText("Сообщения машинистов")).toBeVisible();
  await press(page, "Принять в работу");
  await answer(page);
  await demo.fault({ method: "PUT", path: "/fleet/field-work/*/journey", lostAnswer: true });
  await press(page, "Выехал");
  // The digit tells the recorded departure from the button, whose label is the same word without a
  // time.
  await expect(page.getByText(/^Выехал \d/)).toBeVisible();
  await press(page, "Сообщить о задержке");
  // A day without a time is enough: the arrival is shown as 18:00 of that day.
  await page.getByLabel(/^Новое время прибытия/).fill("01.03.2027");
  await page.getByLabel("Причина задержки").fill("Мост закрыт");
  await press(page, "Сообщить диспетчеру");
  await expect(page.getByText("Ожидаемое прибытие 01.03.2027, 18:00")).toBeVisible();
  await expect(page.getByText("Задержка · Мост закрыт")).toBeVisible();
});

test("an engineer refuses a new time, and a colleague gets the request with a window", async ({
  page,
  browser,
  baseURL,
}) => {
  const dispatcher = await colleague("dispatcher@fleet.example.com");
  const title = encodeURIComponent(FIELD_REPAIRS.hub.title);
  const { id } = (await dispatcher(`/requests?search=${title}`, {}, "GET")).items[0];
  const office = await phoneOf(browser, baseURL, "dispatcher@fleet.example.com");
  await office.goto(`/request/${id}`);
  await press(office, "Предложить другое время");
  const start = office.getByLabel(/^Начало окна/);
  // Kept for the comparison after the refusal. Typing an end below turns the form into a draft
  // that an update from the engineer must leave alone.
  const proposed = await start.inputValue();
  await office.getByLabel(/^Конец окна/).fill("01.03.2027 12:00");

  await signIn(page, "engineer@fleet.example.com");
  await page.goto(`/request/${id}`);
  await press(page, "Отклонить перенос");
  await page.getByLabel("Причина отказа").fill("В этот день медосмотр");
  // A counter-proposal needs both ends. With a start alone the refusal cannot be sent, and the end
  // typed next completes it.
  await page.getByLabel(/^Другой вариант, начало/).fill("02.03.2027 08:00");
  await expect(page.getByRole("button", { name: "Отправить отказ" })).toBeDisabled();
  await page.getByLabel(/^Другой вариант, конец/).fill("02.03.2027 18:00");
  await demo.fault({ method: "PUT", path: "/fleet/field-work/*/visit/reject", lostAnswer: true });
  await press(page, "Отправить отказ");
  await expect(
    page.getByText(/отклонён\s· В этот день медосмотр\s· Вариант инженера: 02\.03\.2027/),
  ).toBeVisible();

  await office.clock.fastForward("00:31");
  await expect(office.getByText(/отклонён\s· В этот день медосмотр/)).toBeVisible();
  // The half-typed window has not been mixed with the engineer's.
  await expect(start).toHaveValue(proposed);
  // Cancelling gives up the draft, so the form opened next starts from the engineer's 02.03.2027
  // 08:00 and not from the start remembered above.
  await press(office, "Отмена");
  await press(office, "Предложить другое время");
  await expect(start).toHaveValue("02.03.2027 08:00");
  await press(office, "Найти окно с действующими допусками");
  await press(office, "Подобрать резервного инженера");
  await press(office, "Тихонов Роман Ильич · 02.03.2027, 08:00");
  // A colleague changes the request meanwhile, and the answer is lost.
  await demo.fault({ method: "POST", path: "/requests/*/assign", stale: true });
  // Both faults are waiting before one single press, so the app has to get over the changed
  // request and the lost answer by itself.
  await demo.fault({ method: "POST", path: "/requests/*/assign", lostAnswer: true });
  await press(office, "Подтвердить замену инженера");
  // The window is the one that the first engineer offered, and it waits for a confirmation again
  // because another engineer now has the request.
  await expect(office.getByText("02.03.2027, 08:00 — 02.03.2027, 18:00 · Ждёт инженера")).toBeVisible();
  await expect(office.getByText("Тихонов Роман Ильич").first()).toBeVisible();
});
