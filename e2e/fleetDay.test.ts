/*
 * Walks through a dispatcher's day on the fleet screen: next steps for events, the calendar of
 * works, the handover of a shift and the cover of another branch. Most actions are made with a
 * lost answer, a stale request or a dead line, and the tests then look for the result on the
 * screen, in the history or in the server's log. Colleagues act either through the API or in a
 * browser context of their own. The tests on covers also move the page's clock, which is installed
 * before the sign-in.
 */
import type { Page } from "@playwright/test";
import { colleague, demo, expect, signIn, test } from "./road";

/**
 * Takes the first visible match, since a label can occur more than once. A count on this locator
 * is therefore 0 or 1: toHaveCount(1) means that at least one is visible, and toHaveCount(0) that
 * none is. The exact match applies to strings; a pattern has to bring its own anchors.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true }).filter({ visible: true }).first();
const openFleet = async (page: Page, email: string) => {
  await signIn(page, email);
  await button(page, "Парк").click();
  await expect(page.getByText("Требует внимания")).toBeVisible();
};

test("an event gets a next step, the mechanic does it, and the request tells both", async ({
  page,
  browser,
  baseURL,
}) => {
  await openFleet(page, "dispatcher@fleet.example.com");
  await page.getByRole("radio", { name: /^Просрочено · / }).click();
  await button(page, "Назначить следующий шаг").click();
  await page.getByLabel("Поиск ответственного").fill("барс");
  await page.getByRole("radio", { name: /^Барсуков/ }).click();
  // February has no 30th, so the step cannot be saved; the 28th is accepted.
  await page.getByLabel("Срок следующего шага").fill("2027-02-30 14:30");
  await expect(button(page, "Сохранить срок")).toBeDisabled();
  await page.getByLabel("Срок следующего шага").fill("2027-02-28 14:30");

  // A colleague names another step first: it stays until the dispatcher has seen it, and says why he moves it.
  const other = await colleague("dispatcher@fleet.example.com");
  // The address of the page names the open event, so this works only while that event is open. It
  // lets the colleague change the very same one through the API.
  const event = new URL(page.url()).searchParams;
  const path = `/fleet/attention/${event.get("kind")}/${event.get("sourceId")}`;
  const [{ id: assigneeId }] = await other(`${path}/assignees`, undefined, "GET");
  // 09:00 UTC is what the page shows below as 16:00, seven hours ahead. The step is written behind
  // the back of the open form, whose next save is therefore refused.
  await other(`${path}/follow-up`, { assigneeId, dueAt: "2027-02-20T09:00:00Z" }, "PUT");
  await button(page, "Сохранить срок").click();
  await expect(page.getByText("Шаг уже изменил коллега. Проверьте его и повторите")).toBeInViewport();
  const theirs = page.getByText("Следующий шаг до 20.02.2027, 16:00").filter({ visible: true });
  // The colleague's step must be on the screen once, next to the refusal, so that the dispatcher
  // decides with it in view.
  await expect(theirs).toHaveCount(1);
  await button(page, "Причина переноса срока").click();
  await button(page, "Запчасти").click();
  // Set after the refused save, so that it strikes the one that goes through.
  await demo.fault({ method: "PUT", path: "/fleet/attention/*/*/follow-up", lostAnswer: true });
  await button(page, "Сохранить срок").click();
  const step = page.getByText("Следующий шаг до 28.02.2027, 14:30 · Барсуков Олег Никитич");
  await expect(page.getByRole("radio", { name: /^Все · / })).toBeVisible();
  // The list was narrowed to overdue events at the start. With a term ahead of it the event is
  // looked for among all of them.
  await page.getByRole("radio", { name: /^Все · / }).click();
  await expect(step).toBeVisible();

  // A context of its own keeps this sign-in apart from the dispatcher's, whose page stays open and
  // is used again below.
  const engineer = await (await browser.newContext({ baseURL })).newPage();
  await signIn(engineer, "engineer@fleet.example.com");
  await button(engineer, "Мои задачи").click();
  await demo.fault({ method: "PUT", path: "/fleet/my-tasks/*/*/complete", lostAnswer: true });
  await button(engineer, "Шаг выполнен").click();
  await expect(engineer.getByText("Нет открытых задач")).toBeVisible();

  await step.click();
  await expect(page.getByText(/^Назначен шаг\s· /)).toBeVisible();
  // The completion lost its answer too. A second entry in the history would mean that it had been
  // carried out twice.
  await expect(page.getByText(/^Шаг выполнен\s· /)).toHaveCount(1);
});

test("a next step that is done on a dead line stays done", async ({ page }) => {
  await openFleet(page, "dispatcher@fleet.example.com");
  await page.getByRole("radio", { name: /^Просрочено · / }).click();
  await button(page, "Назначить следующий шаг").click();
  await page.getByRole("radio", { name: /^Барсуков/ }).click();
  await page.getByLabel("Срок следующего шага").fill("2027-02-28 14:30");
  await button(page, "Сохранить срок").click();
  await page.getByRole("radio", { name: /^Все · / }).click();
  await button(page, "Изменить срок").click();
  // The line stays dead for 6000 ms after the lost answer, so the app cannot find out at once
  // whether the step was done.
  await demo.fault({ method: "PUT", path: "/fleet/attention/*/*/follow-up", lostAnswer: true, deadMs: 6000 });
  await button(page, "Шаг выполнен").click();
  await expect(page.getByText(/Дошло ли, пока неизвестно/)).toBeVisible();
  // As long as the outcome is unknown, no message may ask the dispatcher to repeat: the step may
  // already be done.
  await expect(page.getByText(/ повторите$/)).toHaveCount(0);
  // The form closes once the app has learned the outcome. The limit of 15 seconds leaves room for
  // the six on which the line is dead.
  await expect(page.getByLabel("Срок следующего шага")).toHaveCount(0, { timeout: 15_000 });
  const sent = (await demo.log()).filter(({ what }) => what.endsWith("/follow-up"));
  // One PUT saved the term and one marked the step as done. A third would be the completion sent
  // again.
  expect(sent).toHaveLength(2);
});

test("the machines that stand are one press away, however much waits above them", async ({ page }) => {
  await openFleet(page, "dispatcher@fleet.example.com");
  // The same pattern finds the button and the heading to which it leads, whatever the number of
  // machines. The button is gone once the heading is in view.
  const stopped = /^Стоят и в ремонте · \d+$/;
  await button(page, stopped).click();
  await expect(page.getByRole("heading", { name: stopped })).toBeInViewport();
  await expect(button(page, stopped)).toHaveCount(0);
});

test("a job without a date is planned from the calendar, also when a colleague has changed it", async ({
  page,
}) => {
  await openFleet(page, "dispatcher@fleet.example.com");
  await button(page, "Календарь работ").click();
  await button(page, /^Без даты · /).click();
  // This link belongs to the list of jobs without a date. It serves again below, where its absence
  // shows that the job has left that list.
  const job = page.getByRole("link", { name: /^Ремонт · БЛ-102/ });
  await expect(job).toBeVisible();
  await button(page, "Назначить срок").click();
  const due = page.getByLabel(/^Плановый срок/);
  await due.fill("31.02.2027");
  await expect(page.getByText("Введите дату в формате ДД.ММ.ГГГГ")).toBeVisible();
  await due.fill("15.04.2027");
  await demo.fault({ method: "PATCH", path: "/requests/*", stale: true });
  // One press has to survive both the stale request and the lost answer; nothing is typed or
  // pressed again afterwards.
  await demo.fault({ method: "PATCH", path: "/requests/*", lostAnswer: true });
  await button(page, "Сохранить срок").click();
  // The seven days shown start with the new date itself, 15.04 to 21.04, and the job stands there
  // at 18:00 although no time was typed.
  await expect(page.getByText("15.04.2027 — 21.04.2027")).toBeVisible();
  await expect(job).toHaveCount(0);
  await expect(page.getByText(/^18:00\s· Ремонт\s· БЛ-102/)).toBeVisible();

  // Two quick presses lead two weeks on, also on a slow line.
  await demo.fault({ path: "/fleet/calendar", delayMs: 1500 });
  await button(page, "Следующая неделя").click();
  // The second press does not wait for the first week to load. Both must count: 15.04 plus 14 days
  // is 29.04, and a press lost on the way would leave the calendar at 22.04.
  await button(page, "Следующая неделя").click();
  await expect(page.getByText("На эту неделю работ и поставок нет.")).toBeVisible();
  await expect(page.getByText("29.04.2027 — 05.05.2027")).toBeVisible();
});

test("a shift is handed over once, and its recipient confirms it", async ({ page, browser, baseURL }) => {
  await openFleet(page, "dispatcher@fleet.example.com");
  await button(page, "Кому передать смену").click();
  await button(page, "Ларина Дарья Павловна").click();
  await page.getByLabel("Комментарий к передаче").fill("Подшипник для БЛ-201 привезут к обеду");
  await demo.fault({ method: "POST", path: "/fleet/handovers", lostAnswer: true });
  await button(page, "Передать смену").click();
  // The handover can be opened and its form is gone, though the answer to the POST never came.
  await expect(button(page, "Открыть передачу")).toHaveCount(1);
  await expect(page.getByLabel("Комментарий к передаче")).toHaveCount(0);

  const recipient = await (await browser.newContext({ baseURL })).newPage();
  await openFleet(recipient, "north@fleet.example.com");
  await button(recipient, "Вам передали смену").click();
  await button(recipient, /^События на момент передачи · \d+$/).click();
  await button(recipient, "Подтвердить ознакомление").click();
  await expect(recipient.getByText(/Ознакомление подтверждено/).filter({ visible: true })).toBeVisible();

  // The sender's page has not been reloaded since the handover, yet opening it must show what the
  // recipient has just confirmed.
  await button(page, "Открыть передачу").click();
  await expect(page.getByText(/Ознакомление подтверждено/).filter({ visible: true })).toBeVisible();
});

test("a shift is handed over once, also when nobody hears of it for a while", async ({ page }) => {
  await openFleet(page, "dispatcher@fleet.example.com");
  await button(page, "Кому передать смену").click();
  await button(page, "Ларина Дарья Павловна").click();
  await page.getByLabel("Комментарий к передаче").fill("Подшипник для БЛ-201 привезут к обеду");
  await demo.fault({ method: "POST", path: "/fleet/handovers", lostAnswer: true, deadMs: 6000 });
  await button(page, "Передать смену").click();
  // Held as a locator because it is needed twice: the notice has to appear while the line is dead
  // and to be gone once the handover is known.
  const unknown = page.getByText(/Дошло ли, пока неизвестно/);
  await expect(unknown).toBeVisible();
  await expect(page.getByText(/ повторите$/)).toHaveCount(0);
  await expect(button(page, "Открыть передачу")).toHaveCount(1, { timeout: 15_000 });
  await expect(unknown.or(page.getByText(/ повторите$/))).toHaveCount(0);
  await expect(page.getByLabel("Комментарий к передаче")).toHaveCount(0);
  // The exact text leaves out requests to longer paths. One entry proves that the app looked for
  // its handover and did not post it again.
  expect((await demo.log()).filter(({ what }) => what === "POST /fleet/handovers")).toHaveLength(1);
});

test("a cover takes the app to the other branch, and its end back, also without a network", async ({
  page,
  network,
}) => {
  await page.clock.install();
  await openFleet(page, "north@fleet.example.com");
  await expect(page.getByText("Текущий филиал · Север")).toBeVisible();
  // The server has switched, and the app could not follow yet.
  await demo.fault({
    method: "PUT",
    path: "/fleet/dispatcher-covers/select",
    lostAnswer: true,
    deadMs: 6000,
  });
  await button(page, "Переключиться на филиал замещения").click();
  await expect(page.getByText(/Дошло ли, пока неизвестно/)).toBeVisible();
  // The start page appears although the outcome is still unknown, and the fleet opened from there
  // must already be that of the other branch.
  await expect(page).toHaveURL("/");
  await button(page, "Парк").click();
  await expect(page.getByText("Текущий филиал · Юг")).toBeVisible();

  await network.cut();
  // Six hours and thirty seconds pass without a network. No answer can tell the app that the cover
  // is over, so it has to leave the branch by the clock and what it already knows.
  await page.clock.fastForward("06:00:30");
  await expect(page.getByText("Текущий филиал · Юг")).toHaveCount(0);
  await expect(page).toHaveURL("/");
});

/** A dispatcher works in the branch of his cover when a manager calls it off. */
async function calledOff(page: Page): Promise<void> {
  await page.clock.install();
  await openFleet(page, "north@fleet.example.com");
  await button(page, "Переключиться на филиал замещения").click();
  // Wait for the start page before going on: the switch leads there, and a press made earlier
  // could still land on the old screen.
  await expect(page).toHaveURL("/");
  await button(page, "Парк").click();
  await expect(page.getByText("Текущий филиал · Юг")).toBeVisible();
  const manager = await colleague("manager@fleet.example.com");
  const { items } = await manager("/fleet/dispatcher-covers", undefined, "GET");
  // The manager goes through the API, so nothing on the dispatcher's page announces the change.
  // The first cover in the list is taken to be the one in use.
  await manager(`/fleet/dispatcher-covers/${items[0].id}`, undefined, "DELETE");
}

test("a cover that is called off takes its dispatcher back to his own branch", async ({ page }) => {
  await calledOff(page);
  await demo.fault({ path: "/auth/me", code: "INTERNAL_ERROR" });
  // The profile request has been made to fail, so one round may not be enough. Each try moves the
  // clock on by 30 seconds and waits just a second for the address, which keeps a failed try
  // short.
  await expect(async () => {
    await page.clock.runFor(30_000);
    await expect(page).toHaveURL("/", { timeout: 1000 });
  }).toPass();
  await button(page, "Парк").click();
  await expect(page.getByText("Требует внимания")).toBeVisible();
  // Back in his own branch, with no cover left, he sees no line about the current branch at all.
  await expect(page.getByText(/^Текущий филиал/)).toHaveCount(0);
});

test("a dispatcher who switches to and fro on a dead line always sees the branch that he works in", async ({
  page,
}) => {
  await openFleet(page, "north@fleet.example.com");
  // The third step repeats the first on purpose: what is left of an earlier switch must not pass
  // for the result of the new one.
  const steps = [
    ["Переключиться на филиал замещения", "Юг"],
    ["Вернуться в свой филиал", "Север"],
    ["Переключиться на филиал замещения", "Юг"],
  ] as const;
  for (const [way, branch] of steps) {
    // Set anew in each round, because every switch has to lose its own answer.
    await demo.fault({ method: "PUT", path: "/fleet/dispatcher-covers/select", lostAnswer: true });
    await button(page, way).click();
    await expect(page).toHaveURL("/");
    await button(page, "Парк").click();
    await expect(page.getByText(`Текущий филиал · ${branch}`)).toBeVisible();
  }
});

test("a cover that is called off closes no other screen", async ({ page }) => {
  await calledOff(page);
  // The profile is on its way while he opens another screen.
  await demo.fault({ path: "/auth/me", held: true });
  // Listen before the clock moves, or the request could be gone before anybody waits for it.
  const asked = page.waitForRequest(/auth\/me/);
  await page.clock.runFor(31_000);
  await asked;
  await button(page, "Техника").click();
  await expect(page).toHaveURL(/equipment/);
  // Again the listener comes first, then the release. Waiting for the whole body makes sure that
  // the late answer has reached the page before the address is checked.
  const answered = page.waitForResponse(/auth\/me/);
  await demo.release();
  await (await answered).finished();
  // Another 61 seconds give the app's timers their chance to act on the profile. The equipment
  // screen must still be open after them.
  await page.clock.runFor(61_000);
  await expect(page).toHaveURL(/equipment/);
  await page.goBack();
  await expect(page).toHaveURL("/");
});

test("a manager names a deputy once, and calls the cover off", async ({ page }) => {
  await openFleet(page, "manager@fleet.example.com");
  await button(page, "Назначить заместителя").click();
  await button(page, "Выберите диспетчера").click();
  await button(page, "Ларина Дарья Павловна").click();
  await button(page, "Выберите филиал").click();
  await expect(button(page, "Юг")).toBeVisible();
  // Her own branch is not offered: the one on the screen is that of the handovers.
  await expect(page.getByRole("button", { name: "Север", exact: true })).toHaveCount(1);
  await button(page, "Юг").click();
  await page.getByLabel(/^Начало замещения/).fill("01.03.2027 08:00");
  // The end has no time and becomes 18:00, as the period below shows; the start keeps its typed
  // 08:00.
  await page.getByLabel(/^Окончание замещения/).fill("05.03.2027");
  await demo.fault({ method: "POST", path: "/fleet/dispatcher-covers", lostAnswer: true });
  await button(page, "Сохранить замещение").click();
  const period = page.getByText("01.03.2027, 08:00 — 05.03.2027, 18:00");
  // This locator has no first(), so a cover that was saved twice would be counted as two and fail
  // here.
  await expect(period).toHaveCount(1);
  await expect(button(page, "Сохранить замещение")).toHaveCount(0);
  // Other covers may have the same button, so the last one is taken. That it belonged to the new
  // cover shows in its period disappearing.
  await page.getByRole("button", { name: "Отменить замещение" }).last().click();
  await expect(period).toHaveCount(0);
});
