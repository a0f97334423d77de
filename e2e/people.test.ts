/*
 * Walks the work with staff: adding a user, changing a card, giving machines to an operator, and a
 * leave with the hand-over of requests. Where two people take part, the second has a browser
 * context of his own or calls the server directly. The local press skips buttons inside inert
 * parts of the page and takes the first of the rest, because screens are stacked here. Lost, late
 * and conflicting answers are brought about on purpose, and the tests check that neither a
 * password nor a colleague's change is lost by them.
 */
import type { Page } from "@playwright/test";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import type { StaffUser } from "@/model/staff/userBodies";
import { answer, colleague, demo, expect, signIn, test } from "./road";

/** On the screen on top: the covered ones stay in the page. */
const press = (page: Page, name: string | RegExp) =>
  page
    .getByRole("button", { name, exact: typeof name === "string" })
    .and(page.locator(":not([inert] *)"))
    .first()
    .click();

test("an administrator adds an engineer, who signs in with the password of his invitation", async ({
  page,
  browser,
  baseURL,
  context,
}) => {
  // The invitation is read back from the clipboard below, which the browser refuses without this
  // permission.
  await context.grantPermissions(["clipboard-read", "clipboard-write"]);
  await signIn(page, "admin@service.example.com");
  await page.getByTestId("tab-profile").click();
  await press(page, "Пользователи");
  await press(page, "Добавить пользователя");
  await page.getByLabel("Фамилия, имя, отчество").fill("Лосев Антон Ильич");
  // This address belongs to an engineer who is already there, so the first attempt must end in a
  // refusal and not in a second account.
  await page.getByLabel("Электронная почта — логин").fill("engineer@service.example.com");
  await press(page, "Добавить");
  await expect(page.getByText("Сотрудник с такой почтой уже есть")).toBeVisible();
  await page.getByLabel("Электронная почта — логин").fill("losev@service.example.com");
  // Armed after the refused attempt, so that it meets the one with the free address.
  await demo.fault({ method: "POST", path: "/users", lostAnswer: true });
  await press(page, "Добавить");
  await expect(page.getByRole("alertdialog")).toContainText("Дошло ли, неизвестно");
  await press(page, "OK");
  // A correction in between must not cost the password, which only that answer has.
  await page.getByLabel("Телефон").fill("+7 900 555-77-88");
  // The address is the same as in the attempt whose answer was lost, but the phone is new. The
  // screen must give the password of the first attempt and say that the last edits belong in the
  // card.
  await press(page, "Добавить");
  await expect(page.getByText(/последние правки в карточку/)).toBeVisible();
  await press(page, "Отправить сотруднику");
  const invitation = await page.evaluate(() => navigator.clipboard.readText());
  expect(invitation).toContain(
    "Антон, здравствуйте.\nДля вас создана учётная запись в КАЛВОР — Сервисный центр",
  );
  await press(page, "Готово");
  await press(page, /^Лосев Антон Ильич/);
  // The state before the first sign-in, so it has to be checked before the phone below uses the
  // password.
  await expect(page.getByText("не установлено или не входил")).toBeVisible();

  // A new context shares no session with the administrator, as if the engineer held his own phone.
  const phone = await (await browser.newContext({ baseURL })).newPage();
  await phone.goto("/");
  // The dot doesn't match a line break, so each pattern takes the rest of its own line. If the
  // invitation loses one of these labels, exec gives null and the test fails here.
  await phone.getByTestId("login-email").fill(/Логин: (.*)/.exec(invitation)![1]!);
  await phone.getByTestId("login-password").fill(/пароль: (.*)/.exec(invitation)![1]!);
  await phone.getByTestId("login-submit").click();
  await phone.getByTestId("login-code").fill("123456");
  await phone.getByTestId("login-submit").click();
  // A temporary password leads to the screen for changing it, not straight into the app.
  await expect(phone.getByRole("heading", { name: "Смена пароля" })).toBeVisible();
});

test("who goes back while a user is being added still gets his password to send", async ({
  page,
  context,
}) => {
  await context.grantPermissions(["clipboard-read", "clipboard-write"]);
  await signIn(page, "admin@service.example.com");
  await page.getByTestId("tab-profile").click();
  await press(page, "Пользователи");
  await press(page, "Добавить пользователя");
  await page.getByLabel("Фамилия, имя, отчество").fill("Лосев Антон Ильич");
  await page.getByLabel("Электронная почта — логин").fill("losev@service.example.com");
  // Three seconds leave time to go back while the request is still on its way.
  await demo.fault({ method: "POST", path: "/users", delayMs: 3000 });
  await press(page, "Добавить");
  await page.goBack();
  // The form is already left, so the dialog with the password must not depend on it. Nobody could
  // send the password otherwise.
  await expect(page.getByRole("alertdialog")).toContainText(/Временный пароль: \S+/);
  await press(page, "Отправить сотруднику");
  await press(page, "Готово");
});

test("an administrator changes the phone of the company's owner", async ({ page }) => {
  await signIn(page, "admin@solo.example.com");
  await page.getByTestId("tab-profile").click();
  await press(page, "Пользователи");
  await press(page, /^Ершов Павел/);
  await press(page, "Изменить: ФИО, телефон, роль");
  await page.getByLabel("Телефон", { exact: true }).fill("+7 900 555-99-99");
  await press(page, "Сохранить");
  await expect(page.getByRole("alertdialog")).toContainText("Изменения сохранены");
});

test("an operator keeps the machine that a colleague gives him while his form is open", async ({ page }) => {
  const call = await colleague("admin@fleet.example.com");
  const users: StaffUser[] = await call("/users", undefined, "GET");
  // These ids are the state before both changes, and the final comparison is built on them.
  const { id, equipmentIds } = users.find(({ email }) => email === "operator@fleet.example.com")!;
  const { items }: { items: Equipment[] } = await call("/equipment?pageSize=100", undefined, "GET");
  // Two machines the operator doesn't have yet: the first is ticked in the form, the second is
  // given by the colleague. With fewer than two such machines the test fails on the missing one.
  const [own, theirs] = items.filter((machine) => !equipmentIds.includes(machine.id));
  await signIn(page, "admin@fleet.example.com");
  await page.goto(`/staff/edit?id=${id}`);
  await page.getByRole("checkbox", { name: own!.inventoryNumber }).first().click();
  // This has to come after the form is loaded and ticked. Earlier, the form would already know of
  // the second machine and there would be no conflict.
  await call(`/equipment/${theirs!.id}/operators`, { userId: id });
  await press(page, "Сохранить");
  await expect(page.getByRole("alertdialog")).toContainText("Данные изменились. Проверьте их и повторите");
  await answer(page);
  // The first save only reported the conflict. The second must send the new tick together with the
  // colleague's machine.
  await press(page, "Сохранить");
  await expect(page.getByRole("alertdialog")).toContainText("Изменения сохранены");
  const now: StaffUser = await call(`/users/${id}`, undefined, "GET");
  // Both lists are sorted, because the order of the ids doesn't matter. The result is the old ids
  // and the two new ones, with nothing lost or doubled.
  expect([...now.equipmentIds].sort()).toEqual([...equipmentIds, own!.id, theirs!.id].sort());
});

test("an engineer asks for leave, and the dispatcher hands his requests to colleagues", async ({
  page,
  browser,
  baseURL,
}) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByTestId("tab-profile").click();
  await press(page, "Попросить отпуск или больничный");
  // Today and the day after tomorrow by the Moscow calendar, written as dd.mm.yyyy.
  const [today, later] = [0, 2].map((days) =>
    new Date(Date.now() + days * 86_400_000).toLocaleDateString("ru-RU", { timeZone: "Europe/Moscow" }),
  );
  // The dates are first put the wrong way round: with 10.03.2026 as today, the leave would start
  // on 12.03 and end on 10.03.
  await page.getByLabel("С", { exact: true }).fill(later!);
  await page.getByLabel("По (включительно)").fill(today!);
  await expect(page.getByText("Конец — не раньше начала")).toBeVisible();
  await page.getByLabel("С", { exact: true }).fill(today!);
  await page.getByLabel("По (включительно)").fill(later!);
  await demo.fault({ method: "POST", path: "/absences/my", lostAnswer: true });
  await press(page, "Отправить диспетчеру");
  // The answer was lost, yet the engineer is told of success and not of a failure.
  await expect(page.getByRole("alertdialog")).toContainText("Запрос отправлен: отпуск");
  await press(page, "OK");
  await expect(page.getByText("Нажмите, чтобы отозвать")).toBeVisible();

  const desk = await (await browser.newContext({ baseURL })).newPage();
  await signIn(desk, "dispatcher@service.example.com");
  await press(desk, "Загрузка инженеров");
  await expect(desk.getByText(/Орлов И\. В\.\s— \d/).first()).toBeVisible();
  await desk.goBack();
  await press(desk, "Сегодня");
  await expect(desk.getByText("Орлов Игорь Викторович · отпуск")).toBeVisible();
  // Of a decision and of a hand-over the answers are lost: both show on the server.
  await demo.fault({ method: "POST", path: "/absences/*/confirm", lostAnswer: true });
  await demo.fault({ method: "POST", path: "/requests/*/assign", lostAnswer: true });
  await press(desk, "Подтвердить");
  // The server suggests the one who is there; the dispatcher prefers another for the first request.
  const suggested = desk.getByRole("button", { name: /^→ Синицын/ });
  // Unlike expect, count doesn't wait. Without this line it could read 0 before the suggestions
  // are drawn.
  await suggested.first().waitFor();
  const requests = await suggested.count();
  await suggested.first().click();
  // A colleague on sick leave stays in the list, but with a warning.
  await expect(desk.getByRole("radio", { name: /Зуев/ })).toContainText("⚠ На больничном");
  await desk.getByRole("radio", { name: /Демидов/ }).click();
  // The locator is looked up anew at each check, so with 3 suggestions at first it must now find
  // 2.
  await expect(suggested).toHaveCount(requests - 1);
  await press(desk, /^Переназначить все/);
  // The endings are left open, since Russian words change with the number of requests.
  await expect(desk.getByRole("alertdialog")).toContainText(/заяв\S+ переназначен\S+$/);
  await press(desk, "OK");
  await desk.goBack();
  await press(desk, "Загрузка инженеров");
  // Before the decision the engineer stood here with a number for his load. Now he is among the
  // absent, and the number below is that of the colleague who took over.
  await expect(desk.getByText(/Отсутствуют: Орлов И\. В\.\s— отпуск/).first()).toBeVisible();
  await expect(desk.getByText(/^Синицын Л\. А\.\s— \d/).first()).toBeVisible();
});
