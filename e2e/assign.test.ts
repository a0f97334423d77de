/*
 * Has a service dispatcher choose an engineer, move dates, keep permits and open a saved view
 * while answers get lost, arrive late or meet a colleague's change. Each test signs in afresh and
 * reaches its request through the screen, while colleague functions change the same data on the
 * server behind the page's back. A dead line gives two messages in turn: first that the outcome is
 * unknown, then what really happened. The assertions therefore follow the order of the presses,
 * and each alert has to be closed before the next one is read.
 */
import type { Locator, Page } from "@playwright/test";
import { colleague, demo, expect, findRequest, press, signIn, test } from "./road";

const DISPATCHER = "dispatcher@service.example.com";
const UNKNOWN = "Дошло ли, пока неизвестно. Не закрывайте приложение: оно скажет, если нужно повторить";

/** Reads the alert and closes it. */
async function told(page: Page, text: string | RegExp) {
  // The check waits for the text, so two calls in a row read two alerts, the second perhaps
  // seconds after the first.
  await expect(page.getByRole("alertdialog")).toContainText(text);
  await press(page, "OK");
}

test("a dispatcher finds the stopped machine's request and sends the engineer whom the server suggests", async ({
  page,
}) => {
  await signIn(page, DISPATCHER);
  await page.getByTestId("home-search").click();
  await page.getByLabel("Что найти").fill("э-1");
  await page.getByRole("link", { name: /Порван рукав высокого давления/ }).click();

  await press(page, "Назначить инженера");
  const best = page.getByRole("radio", { name: /Орлов/ });
  await expect(best).toContainText("подходит лучше · Аттестован Горан");

  // The site has begun to ask for a permit that he lacks. He goes all the same.
  await page.getByLabel("Требования к допускам").fill("Стропальщик");
  // The exact name is needed because other buttons begin with the same word, such as the one that
  // opened this form.
  const assign = page.getByRole("button", { name: "Назначить", exact: true });
  await best.click();
  // Requirements typed but not saved block the assignment. Once they are saved, the missing permit
  // is only a warning.
  await expect(assign).toBeDisabled();
  await press(page, "Сохранить требования");
  await expect(best).toContainText("⚠ Нет допуска «Стропальщик»");

  // There is no hour 25, so the form shows the expected format instead of taking the date.
  await page.getByLabel(/^Плановый срок/).fill("31.12.2099 25:00");
  await expect(page.getByText("Формат: 31.12.2027 или 31.12.2027 10:00")).toBeVisible();
  await page.getByLabel(/^Плановый срок/).fill("31.12.2099 10:00");
  // Nobody knows whether he has the request, until the line is back.
  await demo.fault({ method: "POST", path: "/requests/*/assign", lostAnswer: true, deadMs: 6000 });
  // One press brings both alerts: the unknown outcome while the line is dead for six seconds, then
  // the assignment itself.
  await assign.click();
  await told(page, UNKNOWN);
  await told(page, /назначена: Орлов Игорь Викторович получит уведомление/);
  await expect(page.getByText("31.12.2099, 10:00").first()).toBeVisible();
});

test("once a request is no longer under warranty, its visit has no say in the assignment", async ({
  page,
}) => {
  await page.clock.install();
  await signIn(page, DISPATCHER);
  await findRequest(page, "Порван рукав высокого давления");
  await page.waitForURL(/request\//);
  const service = await colleague(DISPATCHER);
  const path = `/requests/${/request\/([^/]+)/.exec(page.url())?.[1]}`;
  await service(path, { type: "WARRANTY" }, "PATCH");
  // A warranty visit that fleet and plant have not agreed to closes the assignment.
  await service(`${path}/warranty-visit`, {
    startsAt: "2030-03-04T07:00:00.000Z",
    work: "Замена рукава",
    crewRequested: false,
  });
  // The page does not read again what it read less than half a minute ago. Without the jump it
  // would still show the request as it was before the colleague's change.
  await page.clock.fastForward("00:31");
  await press(page, "Назначить инженера");
  await expect(page.getByText(/Назначение доступно после согласия парка и завода/)).toBeVisible();
  await press(page, "Отмена");

  // The visit itself is left in place. Only the type changes, which shows that the type decides
  // whether the visit counts.
  await service(path, { type: "REPAIR" }, "PATCH");
  await page.clock.fastForward("00:31");
  await press(page, "Назначить инженера");
  await page.getByRole("radio", { name: /Орлов/ }).click();
  await press(page, "Назначить");
  await told(page, /назначена: Орлов/);
});

test("a date and permits are changed while colleagues change the request too", async ({ page }) => {
  await signIn(page, DISPATCHER);
  await page.getByText("Проверить тормоз лебёдки").click();
  await expect(page.getByRole("button", { name: "Завтра 09:00" })).toBeVisible();
  // Both faults wait for the same kind of call, so one press meets a colleague's change and then a
  // lost answer. The date must still end up at 09:00.
  await demo.fault({ method: "PATCH", path: "/requests/*", stale: true });
  await demo.fault({ method: "PATCH", path: "/requests/*", lostAnswer: true });
  await press(page, "Завтра 09:00");
  await told(page, /Срок перенесён.* 09:00/);

  // A second press while the line is still dead moves nothing more.
  await demo.fault({ method: "PATCH", path: "/requests/*", lostAnswer: true, deadMs: 6000 });
  await press(page, "+2 часа");
  await told(page, UNKNOWN);
  await press(page, "+2 часа");
  await told(page, UNKNOWN);
  // 09:00 plus one step of two hours is 11:00. Had the second press counted as well, it would be
  // 13:00.
  await told(page, /Срок перенесён.* 11:00/);

  await press(page, "Назначить инженера");
  await page.getByLabel("Требования к допускам").fill("Сварщик НАКС");
  await demo.fault({ method: "PUT", path: "/requests/*/assign-requirements", stale: true });
  await press(page, "Сохранить требования");
  await expect(page.getByText("⚠ Нет допуска «Сварщик НАКС»").first()).toBeVisible();
});

test("the permits of a site keep what a colleague adds, also when an answer is lost", async ({ page }) => {
  await signIn(page, DISPATCHER);
  await page.getByText("Проверить тормоз лебёдки").click();
  await press(page, "Назначить инженера");
  await press(page, "Настроить допуски объекта и шаблонов");
  const permits = page.getByLabel(/^Допуски · /).first();
  await permits.fill("Высота\nСтропальщик");

  const other = await colleague(DISPATCHER);
  const id = /request\/([^/]+)/.exec(page.url())?.[1];
  const { site } = await other(`/requests/${id}`, undefined, "GET");
  // Saved after the dispatcher's screen was read, so his own list does not know of this permit.
  await other(`/sites/${site.id}`, { requiredPermits: ["Сварщик НАКС"] }, "PATCH");
  await demo.fault({ method: "PATCH", path: "/sites/*", lostAnswer: true, deadMs: 6000 });
  await press(page, "Сохранить допуски");
  await expect(page.getByText(UNKNOWN)).toBeVisible();
  // He thinks better of one while nobody knows whether the first press has arrived.
  await permits.fill("Высота");
  await expect(page.getByText(/^Прошлая отправка всё-таки дошла/)).toBeVisible();
  await press(page, "Сохранить допуски");
  // His edits are applied as differences, not as a whole list. The first sending added two
  // permits, the second took "Стропальщик" away again, and the colleague's permit was touched by
  // neither.
  await expect(permits).toHaveValue("Сварщик НАКС\nВысота");
});

test("engineers who stand there without suggestions stay while those for another date load", async ({
  page,
}) => {
  await signIn(page, DISPATCHER);
  const suggestions = "/requests/*/assign-suggestions";
  await demo.fault({ path: suggestions, code: "NOT_FOUND" });
  await page.getByText("Проверить тормоз лебёдки").click();
  await press(page, "Назначить инженера");
  const engineer = page.getByRole("radio", { name: /Орлов/ });
  await engineer.click();
  // The answer is held until release, so the check in between sees the form while suggestions for
  // the new date are still on their way.
  await demo.fault({ path: suggestions, held: true });
  const asked = page.waitForRequest(/assign-suggestions.*2099/);
  await page.getByLabel(/^Плановый срок/).fill("31.12.2099 10:00");
  await asked;
  // The short limit makes sure the choice is still there during loading, not restored afterwards.
  await expect(engineer).toBeChecked({ timeout: 1000 });
  await demo.release();
  await expect(engineer).toContainText("подходит лучше");

  // What is known of him on one day says nothing about another, for which there is no answer.
  await demo.fault({ path: suggestions, code: "NOT_FOUND" });
  await page.getByLabel(/^Плановый срок/).fill("30.12.2099 10:00");
  await expect(engineer).not.toContainText("подходит лучше");
  await expect(engineer).toBeChecked();
  await expect(page.getByRole("button", { name: "Назначить", exact: true })).toBeEnabled();
});

test("among dozens of engineers the chosen one stays in sight, and the next field stands close", async ({
  page,
}) => {
  const admin = await colleague("admin@service.example.com");
  // Adds 20 engineers, numbered 10 to 29. With those already there the group counts 24.
  for (let n = 10; n < 30; n++) {
    await admin("/users", { email: `e${n}@service.example.com`, fullName: `Новиков ${n}`, role: "ENGINEER" });
  }
  const [{ id: userId }] = await admin("/users?search=Новиков 10", undefined, "GET");
  await admin("/absences", { userId, kind: "VACATION", startsOn: "2099-12-31", endsOn: "2099-12-31" });

  await signIn(page, DISPATCHER);
  await page.getByText("Проверить тормоз лебёдки").click();
  await press(page, "Назначить инженера");
  const engineers = page.getByRole("radiogroup", { name: "Инженер", exact: true }).getByRole("radio");
  await expect(engineers).toHaveCount(24);
  const chosen = engineers.filter({ hasText: "Новиков 10" });
  await chosen.click();
  const date = page.getByLabel(/^Плановый срок/);
  await expect(date).toBeInViewport();
  // On that day he is away, so he stands last.
  await date.fill("31.12.2099 10:00");
  await expect(engineers.last()).toContainText("Новиков 10");
  // The date has moved him to the end of a long list, and the list must follow so that the choice
  // can still be seen.
  await expect(chosen).toBeInViewport();

  await page.goto("/");
  await page.getByText("Заменить стартер мини-экскаватора").first().click();
  await press(page, "Назначить повторный выезд");
  const choice = page.getByText("Инженер выезда");
  await expect(choice).toBeVisible();
  const topOf = async (part: Locator) => (await part.boundingBox())!.y;
  // Measures from the heading of the engineer choice down to the next field: under 500 pixels, so
  // the long list may not push the form apart.
  expect((await topOf(page.getByLabel("Искать с даты"))) - (await topOf(choice))).toBeLessThan(500);
});

test("a view of his own greets a dispatcher after a restart", async ({ page }) => {
  await signIn(page, DISPATCHER);
  await press(page, "Подборки заявок");
  await page.getByLabel("Название").fill("Новые краны");
  await page.getByLabel("Номер или текст заявки").fill("К-07");
  await page.getByRole("checkbox", { name: "Черновик" }).click();
  // Two losses, one for saving the view and one for pinning it. Both presses must still take
  // effect.
  await demo.fault({ method: "PUT", path: "/requests/saved-views", lostAnswer: true, times: 2 });
  await press(page, "Сохранить подборку");
  await press(page, "Закрепить подборку");
  await expect(page.getByRole("button", { name: "Открепить подборку" })).toBeVisible();

  // A full load of the start page: the pinned view has to come from what was stored, not from the
  // state of the previous screen.
  await page.goto("/");
  await expect(page.getByRole("heading", { name: "Новые краны" })).toBeVisible();
  await expect(page.getByText("Проверить тормоз лебёдки")).toBeVisible();
  // Of a long list only the rows near the screen exist: its heading tells.
  const ordinary = page.getByRole("heading", { name: /^Заявки · / });
  await expect(ordinary).toBeHidden();
  await press(page, "Показать обычный список");
  await expect(ordinary).toBeVisible();
});
