/*
 * Makes requests from calls, customers' messages and repeated repairs while answers get lost, and
 * checks that one intention ends in one request. Most tests lose the answer to POST /requests,
 * change something in the form and press again: the change must reach the request that exists, or
 * the user must hear that it didn't. Where it matters, the demo's log is counted, as the screen
 * alone would not reveal a second request. Other tests bring in a colleague, whose work must be
 * neither overwritten nor repeated unnoticed.
 */
import type { Page } from "@playwright/test";
import { answer, colleague, demo, expect, kept, press, shown, signIn, test } from "./road";
import { unreadable } from "./unreadable";

// Two users, three forms and a dozen calls take their time on a busy machine.
test.describe.configure({ timeout: 180_000 });

/**
 * The wait for the chooser starts before the press that opens it, because the event could
 * otherwise pass unseen.
 */
async function addPhoto(page: Page) {
  const chooser = page.waitForEvent("filechooser");
  await press(page, "Из галереи");
  await (await chooser).setFiles("assets/icon.png");
}

/** Picks a client's machine and site, and leads to the last step. */
async function toDetails(page: Page, client: string, machine: string, site: string) {
  await press(page, "+ Новая заявка");
  // The order is fixed: client, then machine, then site. Each row is found by a part of its name.
  for (const row of [client, machine, site]) await page.getByRole("radio", { name: row }).click();
  await press(page, "Дальше");
}

test("a call becomes a request with a new client, machine and site and two photos, one of them sent again", async ({
  page,
}) => {
  await signIn(page, "dispatcher@service.example.com");
  await press(page, "+ Новая заявка");
  await press(page, "Новый клиент");
  await page.getByRole("radio", { name: "Организация" }).click();
  await page.getByLabel("Название организации").fill("ООО «Грунт»");
  await page.getByLabel("Телефон").fill("8 900 555 44 33");
  await page.getByLabel("КПП").fill("690001001");
  // First the number of a client who has a card already.
  await page.getByLabel("ИНН").fill("6900000011");
  await press(page, "Сохранить клиента");
  await expect(page.getByLabel("Возможные дубли")).toContainText("ООО «Нерудпром Север»");
  // Another number clears the suspicion of a duplicate, so the next press really sends the client.
  await page.getByLabel("ИНН").fill("6900000029");
  // The server makes the client, and its answer is lost: he is no duplicate of himself.
  await demo.fault({ method: "POST", path: "/clients", lostAnswer: true });
  await press(page, "Сохранить клиента");

  await expect(page.getByText("Шаг 2 из 3")).toBeVisible();
  await press(page, "Новая техника");
  await page.getByLabel("Марка").fill("джисиби");
  // Leaving the field is what turns the brand typed in Russian letters into its usual spelling.
  // The click on the next field does that.
  await page.getByLabel("Модель").click();
  await expect(page.getByLabel("Марка")).toHaveValue("JCB");
  await page.getByLabel("Модель").fill("3c");
  // The short "3c" is enough for the form to offer the full model, and taking the offer fills in
  // the type of machine too.
  await press(page, "Подставить 3CX");
  await expect(page.getByLabel("Тип техники")).toHaveValue("Экскаватор-погрузчик");
  await page.getByLabel("Госномер").fill("А123ВС 77");
  expect(await unreadable(page)).toEqual([]);
  await press(page, "Сохранить технику");
  await press(page, "Новый объект с адресом");
  await page.getByLabel("Адрес").fill("Тверь, Заводская, 1");
  // It would lead on without this site, or with one that was chosen before.
  await expect(page.getByRole("button", { name: "Дальше" })).toHaveCount(0);
  await press(page, "Сохранить объект");
  await press(page, "Дальше");

  await page.getByLabel("Опишите неисправность или работы").fill("Не заводится\nСтартер щёлкает");
  // The phone comes from the client made in the first step: typed there with a leading 8, it is
  // shown here with +7 and in the usual grouping.
  await expect(page.getByLabel("Телефон для связи")).toHaveValue("+7 900 555-44-33");
  await page.getByLabel("Моточасы со слов заказчика").fill("12 340");
  await addPhoto(page);
  await addPhoto(page);
  expect(await unreadable(page)).toEqual([]);
  // Two photos are waiting and the fault fails one upload with 503. So the request is made, one
  // photo arrives, and one is left to be sent again.
  await demo.fault({ path: "/requests/*/problem-photos", status: 503 });
  // The server makes the request, and its answer is lost: the second press must not make another one.
  await demo.fault({ method: "POST", path: "/requests", lostAnswer: true });
  await press(page, "Создать заявку");
  await page.getByRole("alertdialog").getByRole("button", { name: "OK" }).click();
  // What is typed meanwhile reaches the request that exists already.
  await page
    .getByLabel("Опишите неисправность или работы")
    .fill("Не заводится\nСтартер щёлкает, свет тускнеет");
  await press(page, "Создать заявку");

  await expect(page.getByText("Фото, которые ещё не загружены: 1.")).toBeVisible();
  await press(page, "Повторить загрузку");
  await expect(page.getByRole("button", { name: "Фото неисправности, 2 из 2" })).toBeVisible();
  await expect(page.getByText("ООО «Грунт»").first()).toBeVisible();
  await expect(page.getByText("Стартер щёлкает, свет тускнеет")).toBeVisible();
  // Two presses, but only one POST /requests in the log: the second press found the request that
  // the first had made, and brought it the new text.
  const made = (await demo.log()).map(({ what }) => what).filter((what) => what === "POST /requests");
  expect(made).toHaveLength(1);
});

test("a date that meets a colleague's new text overwrites nothing: it is set again on the fresh request", async ({
  page,
  browser,
  baseURL,
}) => {
  await signIn(page, "dispatcher@service.example.com");
  await toDetails(page, "Нерудпром", "ЭГ-380", "Сосновый");
  await page.getByLabel("Опишите неисправность или работы").fill("Стучит мост");
  await press(page, "Создать заявку");
  await press(page, "Изменить заявку");
  await page.getByLabel("Плановый срок").fill("15.04.2030 10:00");
  // The new site is saved by itself, before the request is. It therefore outlives the refused save
  // below and can be picked from the list afterwards.
  await press(page, "Новый объект с адресом");
  await page.getByLabel("Адрес").fill("Тверь, Новая, 7");
  await press(page, "Сохранить объект");

  const other = await browser.newContext({ baseURL });
  const colleague = await other.newPage();
  await signIn(colleague, "admin@service.example.com");
  // The colleague opens the same request by the path of its address, and saves while the edit form
  // on the first page rests on the older state.
  await colleague.goto(new URL(page.url()).pathname);
  await colleague.getByLabel("Подробное описание").fill("Стучит передний мост");
  await press(colleague, "Сохранить");
  await expect(colleague.getByText("Сохранено")).toBeVisible();
  await other.close();

  await press(page, "Сохранить");
  await expect(page.getByRole("alertdialog")).toContainText("Заявку изменил диспетчер");
  await page.getByRole("alertdialog").getByRole("button", { name: "OK" }).click();
  await press(page, "Изменить заявку");
  // The form opened again must show the colleague's text. The date and the site were not saved
  // with the refused attempt, so they are set once more.
  await expect(page.getByLabel("Подробное описание")).toHaveValue("Стучит передний мост");
  await page.getByLabel("Плановый срок").fill("15.04.2030 10:00");
  await page.getByRole("radio", { name: /Тверь, Новая, 7/ }).click();
  // The server saves it, and the line is dead: what is typed meanwhile stays, and meets no colleague's change.
  await page.getByLabel("Телефон для связи").fill("89001112233");
  await demo.fault({ method: "PATCH", path: "/requests/*", lostAnswer: true, deadMs: 10_000 });
  await press(page, "Сохранить");
  await expect(page.getByRole("alertdialog")).toContainText("Дошло ли, пока неизвестно");
  await page.getByRole("alertdialog").getByRole("button", { name: "OK" }).click();
  // This text is typed while the fate of the last save is unknown. When the line is back, the app
  // reports that the save arrived, and only the newer text is left to be sent.
  await page.getByLabel("Подробное описание").fill("Стучит передний мост и кардан");
  await expect(page.getByRole("alertdialog")).toContainText("Прошлая отправка всё-таки дошла");
  await page.getByRole("alertdialog").getByRole("button", { name: "OK" }).click();
  await press(page, "Сохранить");
  await expect(page.getByRole("alertdialog")).toContainText("Сохранено");
  await page.getByRole("alertdialog").getByRole("button", { name: "OK" }).click();
  for (const text of ["Стучит передний мост", "Тверь, Новая, 7"])
    await expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();
});

test("a machine chosen after a lost answer reaches the request, or its user hears that it did not", async ({
  page,
}) => {
  await signIn(page, "dispatcher@service.example.com");
  await toDetails(page, "Нерудпром", "ЭГ-380", "Сосновый");
  await page.getByLabel("Опишите неисправность или работы").fill("Стучит мост");
  await demo.fault({ method: "POST", path: "/requests", lostAnswer: true });
  await press(page, "Создать заявку");
  await answer(page);
  await press(page, "Назад");
  // The request already exists with the first machine. Going back and choosing another one means
  // that the next press has to change it, not to make a new one.
  await page.getByRole("radio", { name: /Т-16Б/ }).click();
  await press(page, "Дальше");
  // The change itself is refused with 503. The user must hear that the request exists in its first
  // version, and is offered the way to edit it.
  await demo.fault({ method: "PATCH", path: "/requests/*", status: 503 });
  await press(page, "Создать заявку");
  await expect(page.getByRole("alertdialog")).toContainText("Создана первая версия заявки");
  await answer(page, "Изменить заявку");
  // The edit form shows what the server has, the first machine, and not the choice that failed to
  // arrive.
  await expect(page.getByRole("radio", { name: /ЭГ-380/ })).toBeChecked();
  await page.getByRole("radio", { name: /Т-16Б/ }).click();
  await press(page, "Сохранить");
  await answer(page);
  await shown(page, /Т-16Б/);
});

test("the last of a fleet's three hundred machines can be chosen", async ({ page }) => {
  await signIn(page, "dispatcher@fleet.example.com");
  await press(page, "+ Новая заявка");
  // The row stands near the end of the fleet's list. A list that offered only its first part would
  // fail here.
  await page.getByRole("radio", { name: /БЛ-1295/ }).click();
  await page.getByRole("radio", { name: /северный борт/ }).click();
  await press(page, "Дальше");
  await page.getByLabel("Опишите неисправность или работы").fill("Стучит мост");
  await press(page, "Создать заявку");
  // The address must end in an id of hex digits and dashes, which the wizard's own address would
  // not match.
  await expect(page).toHaveURL(/\/request\/[0-9a-f-]+$/);
  await shown(page, /БЛ-1295/);
});

test("a new wizard asks about the request whose answer was lost, and makes no second one of it", async ({
  page,
}) => {
  const fill = async (text: string) => {
    await toDetails(page, "Нерудпром", "ЭГ-380", "Сосновый");
    await page.getByLabel("Опишите неисправность или работы").fill(text);
  };
  // Counts the calls that made a request. Changes to an existing one go by other calls and are not
  // included.
  const made = async () => (await demo.log()).filter(({ what }) => what === "POST /requests").length;
  const create = page.getByRole("button", { name: "Создать заявку", exact: true }).filter({ visible: true });
  const question = page.getByRole("radiogroup", { name: /^Прошлая заявка на эту машину/ });
  await signIn(page, "dispatcher@service.example.com");
  await fill("Стучит мост");
  await demo.fault({ method: "POST", path: "/requests", lostAnswer: true });
  await create.click();
  await answer(page);

  // The phone has ended the app meanwhile.
  await kept(page, "Стучит мост");
  await page.goto("/");
  await fill("Стучит передний мост");
  // With a request for the same machine left in doubt, nothing can be sent until the user says
  // whether this is the same one.
  await expect(create).toBeDisabled();
  await shown(page, "Не хватает: ответ о прошлой заявке");
  expect(await unreadable(page)).toEqual([]);
  // "The same" takes the new text to the request made before the restart, so the count of calls
  // stays at 1.
  await question.getByRole("radio", { name: "Та же" }).click();
  await create.click();
  await expect(page).toHaveURL(/\/request\/[0-9a-f-]+$/);
  await shown(page, "Стучит передний мост");
  expect(await made()).toBe(1);

  await page.goBack();
  await fill("Течёт масло");
  // The doubt is settled, so another request for this machine raises no question.
  await expect(question).toHaveCount(0);
  await demo.fault({ method: "POST", path: "/requests", lostAnswer: true });
  await create.click();
  await answer(page);
  await page.goBack();
  await fill("Не горят фары");
  // "Another" is the opposite answer: although the last request was lost from view, a new one must
  // be made.
  await question.getByRole("radio", { name: "Другая" }).click();
  await create.click();
  await expect(page).toHaveURL(/\/request\/[0-9a-f-]+$/);
  await shown(page, "Не горят фары");
  // The three are the first request, the one about the oil, and the one about the lights. The text
  // answered with "the same" added none.
  expect(await made()).toBe(3);
});

test("a customer's message becomes one request on a line that breaks at every turn", async ({ page }) => {
  const description = page.getByLabel("Опишите неисправность или работы");
  const toDescription = async () => {
    await page.getByRole("radio", { name: /Сосновый/ }).click();
    await press(page, "Дальше");
    // Whoever comes from the message again means the same request.
    await expect(page.getByRole("radiogroup", { name: /^Прошлая заявка/ })).toHaveCount(0);
  };
  await signIn(page, "dispatcher@service.example.com");
  await press(page, /^Обращения/);
  const message = page.getByTestId(/^intake-/).filter({ hasText: "Опять то же самое" });
  // As often as the app tries by itself.
  await demo.fault({ method: "GET", path: "/equipment/*", lostAnswer: true, times: 4 });
  await press(message, "Создать заявку");
  // The error appears only after the app's own attempts are used up, hence the longer timeout. The
  // four lost answers are spent by then, and the press on "Повторить" gets through.
  await expect(page.getByText("Не удалось загрузить. Проверьте связь")).toBeVisible({ timeout: 20_000 });
  await press(page, "Повторить");
  await toDescription();
  await description.fill("Стучит мост");
  await demo.fault({ method: "POST", path: "/requests", lostAnswer: true });
  await press(page, "Создать заявку");
  await answer(page);
  await page.goBack();

  // The wizard is entered from the same message again, after its first request was made without an
  // answer. The message ties the two together, so the new text must go to that request.
  await press(message, "Создать заявку");
  await toDescription();
  await description.fill("Стучит передний мост");
  // The last weak point is the call that marks the message as handled. Losing its answer must not
  // bring up a dialog or stop the way to the request.
  await demo.fault({ method: "POST", path: "/intakes/*/convert", lostAnswer: true });
  await press(page, "Создать заявку");
  await expect(page).toHaveURL(/\/request\/[0-9a-f-]+$/);
  await shown(page, "Стучит передний мост");
  await expect(page.getByRole("alertdialog")).toHaveCount(0);
  const made = (await demo.log()).filter(({ what }) => what === "POST /requests");
  expect(made).toHaveLength(1);
});

test("of a message that a colleague has handled meanwhile a second request is made only on purpose", async ({
  page,
}) => {
  const made = async () => (await demo.log()).filter(({ what }) => what === "POST /requests").length;
  await signIn(page, "dispatcher@service.example.com");
  await press(page, /^Обращения/);
  const message = page.getByTestId(/^intake-/).filter({ hasText: "Опять то же самое" });
  // The id is read from the test id of the card, so that the colleague can handle this very
  // message.
  const id = (await message.getAttribute("data-testid"))?.replace("intake-", "");
  await press(message, "Создать заявку");
  await page.getByRole("radio", { name: /Сосновый/ }).click();
  await press(page, "Дальше");
  const alert = page.getByRole("alertdialog");

  await demo.fault({ method: "GET", path: "/intakes/*", lostAnswer: true });
  await press(page, "Создать заявку");
  await expect(alert).toContainText("Проверьте интернет и повторите");
  // What failed is the look at the message, before anything was sent. So the user is told to try
  // again, and not that the outcome is unknown.
  await expect(alert).not.toContainText("неизвестно");
  await answer(page);

  const admin = await colleague("admin@service.example.com");
  const { items } = await admin("/requests", undefined, "GET");
  // The colleague ties the message to a request that exists already. The page knows nothing of
  // this until its next press.
  await admin(`/intakes/${id}/convert`, { requestId: items[0].id });
  await press(page, "Создать заявку");
  // The first press only warns, naming the other request, and the count below stays at 0. Pressing
  // again is the deliberate choice to make a second one.
  await expect(alert).toContainText(`По обращению уже создана заявка ${items[0].number}. Нажмите ещё раз`);
  await answer(page);
  expect(await made()).toBe(0);

  await demo.fault({ method: "POST", path: "/requests", lostAnswer: true });
  await press(page, "Создать заявку");
  // Now a request was really sent, so the doubt is reported. The next press must lead to that
  // request without a new warning and without a second call.
  await expect(alert).toContainText("Создана ли заявка, неизвестно");
  await answer(page);
  await press(page, "Создать заявку");
  await expect(page).toHaveURL(/\/request\/[0-9a-f-]+$/);
  await expect(alert).toHaveCount(0);
  expect(await made()).toBe(1);
});

test("a repeated repair whose answer was lost is not taken for a colleague's", async ({ page }) => {
  await signIn(page, "dispatcher@service.example.com");
  await press(page, /^Обращения/);
  await press(page, "Назначить диагностику");
  await press(page, "Дальше");
  // The server has handled the message along with the request.
  await demo.fault({ method: "POST", path: "/requests", lostAnswer: true });
  await press(page, "Создать заявку");
  await answer(page);
  // The message counts as handled by now, but through this user's own request. The press must lead
  // there instead of warning of somebody else's, as in the test above.
  await press(page, "Создать заявку");
  await expect(page).toHaveURL(/\/request\/[0-9a-f-]+/);
  await expect(page.getByRole("alertdialog")).toHaveCount(0);
});

test("who works alone hears what his request could not become after a lost answer", async ({ page }) => {
  await signIn(page, "owner@solo.example.com");
  await toDetails(page, "Заречье", "ТК-240", "Ферма");
  // The button that opens the templates changes its label: once one is chosen it bears that
  // template's name. So the caller says which label to press.
  const template = async (from: string, name: RegExp) => {
    await press(page, from);
    await page.getByRole("radio", { name }).click();
  };
  await template("По шаблону", /Ремонт гидравлики/);
  await demo.fault({ method: "POST", path: "/requests", lostAnswer: true });
  // This makes the request and starts the work at once. Its answer is lost, and the user then
  // changes both the template and the kind of request.
  await press(page, "Создать и начать работу");
  await answer(page);
  await template("Шаблон: Ремонт гидравлики", /ТО-500/);
  await page.getByRole("radio", { name: "Черновиком" }).click();
  await press(page, "Сохранить черновик");
  // A request in work can't turn back into a draft, so the user is told of that part, while the
  // rest of his changes is still carried over.
  await expect(page.getByRole("alertdialog")).toContainText("Она уже в работе: черновиком не сохранилась");
  await answer(page);
  // The other template has reached it.
  await shown(page, "Смазать шарниры рабочего органа");
});
