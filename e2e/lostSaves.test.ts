/*
 * Saves forms over a line that loses answers, requests or reads, and checks that the user is told
 * what really became of the save. A fault is armed through demo before the press whose call it
 * must hit, and then the dialog or the screen is read. The order matters: armed after the press, a
 * fault could miss its call. Where the line stays dead for a while, the test also checks what
 * happens once the server can be reached again.
 */
import { answer, demo, expect, press, signIn, test } from "./road";

/**
 * The usual fault here: the server does its work, but its answer never comes. In the path, *
 * stands for a part that varies, such as an id. Callers await it, so that the fault is in place
 * before they press.
 */
const lose = (method: string, path: string) => demo.fault({ method, path, lostAnswer: true });

test("an operator's access and papers are told as saved though the answers are lost", async ({ page }) => {
  const dialog = page.getByRole("alertdialog");
  await signIn(page, "admin@fleet.example.com");
  await page.getByTestId("tab-profile").click();
  await press(page, "Пользователи");
  await press(page, /^Медведев/);
  await lose("PATCH", "/users/*");
  await press(page, "Заблокировать доступ");
  await answer(page, "Заблокировать");
  await expect(dialog).toContainText("Доступ заблокирован");
  await answer(page);
  await press(page, "Изменить: ФИО, телефон, роль");
  await page.getByLabel("Телефон", { exact: true }).fill("8 900 555 44 33");
  await press(page, "Добавить документ");
  await page.getByLabel("Номер").fill("12-7");
  // The document goes out by itself while the phone typed above still waits in the edit form. That
  // one is sent by the later PATCH, which needs a fault of its own.
  await lose("POST", "/users/*/documents");
  await press(page, "Сохранить");
  await expect(dialog).toContainText("Документ сохранён");
  await answer(page);
  await lose("PATCH", "/users/*");
  await press(page, "Сохранить");
  await expect(dialog).toContainText("Изменения сохранены");
  await answer(page);
});

test("so are an engineer's day, profile and notifications", async ({ page }) => {
  const dialog = page.getByRole("alertdialog");
  await signIn(page, "owner@solo.example.com");
  await page.goto("/my-load");
  await lose("PUT", "/engineer-days/*/*");
  await press(page, "Выходной");
  // The button now offers the way back to a working day, which proves that the day off was taken.
  await expect(page.getByRole("button", { name: "Рабочий день" })).toBeVisible();
  await press(page, "Часы и вне КАЛВОР");
  await page.getByLabel("Занят вне заявок КАЛВОР, ч").fill("1,5");
  await lose("PUT", "/engineer-days/*/*");
  await press(page, "Сохранить");
  await expect(page.getByText("Вне КАЛВОР: 1,5 ч")).toBeVisible();
  // The form has closed and no dialog has come up: here a lost answer is settled silently, while
  // the profile below reports its save in a dialog.
  await expect(page.getByLabel("Занят вне заявок КАЛВОР, ч")).toHaveCount(0);
  await expect(dialog).toHaveCount(0);

  await page.goto("/engineer-profile");
  await page.getByLabel("Стаж с, год").fill("2012");
  await page.getByLabel("Виды работ", { exact: true }).fill("Гидравлика");
  await lose("PATCH", "/me/engineer-profile");
  await press(page, "Сохранить");
  await expect(dialog).toContainText("Профиль инженера обновлён");
  await answer(page);
  await page.goto("/engineer-credential?kind=PERMIT");
  await page.getByLabel("Какой допуск", { exact: true }).fill("Стропальщик");
  // With spaces around it the typed number differs from a trimmed one. The save must be recognised
  // as done either way.
  await page.getByLabel("Номер документа").fill(" 7 ");
  await lose("POST", "/me/credentials");
  await press(page, "Сохранить");
  await expect(dialog).toContainText("Допуск добавлен");
  await answer(page);

  await page.getByTestId("tab-profile").click();
  await lose("PUT", "/notifications/settings");
  const plan = page.getByRole("switch", { name: "План на день" });
  await plan.click();
  await expect(plan).not.toBeChecked();
  await page.getByLabel("Час по времени организации").fill("18");
  await lose("PUT", "/notifications/settings");
  await press(page, "Сохранить час сводки");
  await expect(page.getByText("Сводка за смену · 18")).toBeVisible();
  await expect(dialog).toHaveCount(0);
});

test("offers get more time from the home though the answer is lost", async ({ page }) => {
  await signIn(page, "dispatcher@factory.example.com");
  await page.getByRole("radio", { name: "На бирже", exact: true }).click();
  const waits = page.getByText(/На бирже .*отклики до/).first();
  // The deadline isn't known in advance, so the line is compared with its own earlier text: a
  // change proves that the time was extended.
  const before = await waits.textContent();
  await lose("PATCH", "/requests/*/listing/extend");
  await press(page, /^Продлить на/);
  await expect(waits).not.toHaveText(before!);
  await expect(page.getByText(/^Нет связи/)).toHaveCount(0);
});

test("a profile of two records is told as saved, whichever of them is new", async ({ page }) => {
  await signIn(page, "owner@solo.example.com");
  await page.goto("/contractor-profile");
  // Each round changes a field of one record and loses the answer of that record's PATCH: the year
  // goes to the engineer's profile, the text to the company's. Both must end in the same message.
  for (const [label, text, path] of [
    ["Стаж с, год — в профиле инженера", "2012", "/me/engineer-profile"],
    ["О себе: база, запчасти, выезд", "База в Самаре", "/company/profile"],
  ] as const) {
    await page.getByLabel(label).fill(text);
    await lose("PATCH", path);
    await press(page, "Сохранить");
    await expect(page.getByRole("alertdialog")).toContainText("Профиль обновлён");
    await answer(page);
  }
  await page.getByRole("radio", { name: "Включена" }).click();
  await press(page, "Сохранить");
  await expect(page.getByText("От 3 до 40 знаков")).toBeVisible();
});

test("a profile that was saved is told so although it can't be read again", async ({ page }) => {
  await signIn(page, "admin@service.example.com");
  await page.goto("/contractor-profile");
  const about = page.getByLabel("О себе: база, запчасти, выезд");
  await about.fill("База в Самаре");
  const profile = { method: "GET", path: "/company/profile" };
  // The one before the save comes, those after it do not.
  await demo.fault({ ...profile, delayMs: 1 });
  // Faults on one path are taken in the order in which they were armed. The delay of 1 ms changes
  // nothing by itself, but it uses up the first read, so that the losses begin with the second.
  // Armed the other way round, the read before the save would fail.
  await demo.fault({ ...profile, lostRequest: true, times: 5 });
  await press(page, "Сохранить");
  await expect(page.getByRole("alertdialog")).toContainText("Профиль исполнителя обновлён");
});

test("an old value that is typed back is not lost when the record is read only then", async ({ page }) => {
  await signIn(page, "owner@solo.example.com");
  await page.goto("/engineer-profile");
  const year = page.getByLabel("Стаж с, год");
  const save = async (text: string) => {
    await year.fill(text);
    await press(page, "Сохранить");
    await answer(page);
  };
  await save("2005");
  const profile = { method: "GET", path: "/me/engineer-profile" };
  // The one before the save comes, the one after it does not.
  await demo.fault({ ...profile, delayMs: 1 });
  await demo.fault({ ...profile, lostRequest: true });
  // The server now has 2001, but the read after the save is lost, so the form may still take 2005
  // for the saved value. Typing 2005 again would then look like no change at all.
  await save("2001");
  await year.fill("2005");
  const read = page.waitForResponse("**/me/engineer-profile");
  // The event acts as the user's return to the app and prompts a new read. It comes after 2005 is
  // typed, so the fresh 2001 must not replace the text, and the save must see a difference between
  // the two.
  await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
  await (await read).finished();
  await press(page, "Сохранить");
  await answer(page);
  // Reloading drops whatever the form remembers, so the 2005 that is checked next has to come from
  // the server.
  await page.reload();
  await expect(year).toHaveValue("2005");
});

test("the same order of other parts goes out though nobody knows of the first one", async ({ page }) => {
  const dialog = page.getByRole("alertdialog");
  await signIn(page, "dispatcher@service.example.com");
  await page.goto("/part-quotes");
  const repeat = async (number: string) => {
    await page.getByText(number).filter({ visible: true }).first().click();
    await press(page, "Заказать ещё раз");
    await answer(page, "Отправить");
  };
  // Besides losing the answer, the line stays dead for 6 seconds. The app can't ask what became of
  // the order and has to admit that it doesn't know.
  await demo.fault({ method: "POST", path: "/part-quotes/*/repeat", lostAnswer: true, deadMs: 6000 });
  await repeat("ЗЦ-109");
  await expect(dialog).toContainText("Дошло ли, пока неизвестно");
  await answer(page);
  await page.goBack();
  // On a dead line the second order would fail for another reason, so it waits until the server
  // can be reached.
  await expect.poll(demo.isReached).toBe(true);
  await repeat("ЗЦ-118");
  await expect(dialog).toContainText("Запрос отправлен");
  await answer(page);
  await expect(page.getByText(/МГ-46/).filter({ visible: true }).first()).toBeVisible();
  const orders = (await demo.log()).filter(({ what }) => /\/repeat$/.test(what));
  // One order may be logged more than once if it is sent again. The set counts different paths,
  // and 2 means that both quotes were repeated and the second was not taken for the first.
  expect(new Set(orders.map(({ what }) => what)).size).toBe(2);
});

test("an engineer chosen after a lost answer is not taken for the one who was sent", async ({ page }) => {
  const dialog = page.getByRole("alertdialog");
  await signIn(page, "dispatcher@service.example.com");
  await page.getByText("Порван рукав высокого давления").first().click();
  await press(page, "Назначить инженера");
  await page.getByRole("radio", { name: /Орлов/ }).click();
  await demo.fault({ method: "POST", path: "/requests/*/assign", lostAnswer: true, deadMs: 6000 });
  await press(page, "Назначить");
  await expect(dialog).toContainText("Дошло ли, пока неизвестно");
  await answer(page);
  const other = page.getByRole("radio", { name: /Синицын/ });
  // The choice changes while nobody knows whether the first engineer was assigned. The news that
  // he was comes after the 6 dead seconds, hence the longer timeout, and it must not undo the
  // newer choice.
  await other.click();
  await expect(dialog).toContainText("Прошлая отправка всё-таки дошла", { timeout: 15_000 });
  await answer(page);
  await expect(other).toBeChecked();
});
