/*
 * Walks extra work found during a repair from the engineer's phone to the dispatcher's closing
 * act, then does the same for spare parts requests and repair templates. Requests are found by
 * seeded titles or ids, and faults are set before the step that should meet them. Cutting and
 * restoring the network brackets what the phone has to queue and send by itself. Another role
 * joins either in a browser context with its own sign-in or as a colleague function that calls the
 * server without a screen. The demo server's log then shows whether a sending arrived once.
 */
import { sampleId } from "../demo/sampleId";
import { people } from "../demo/subsystems/users";
import {
  answer,
  colleague,
  demo,
  expect,
  handIn,
  networkOf,
  press,
  reopen,
  shown,
  sign,
  signIn,
  takePhoto,
  test,
} from "./road";

// The limit holds for each test in the file. Single waits for queued work may take 60 seconds
// here, so a short limit would end a test before its own assertion could.
test.describe.configure({ timeout: 180_000 });

/**
 * Cuts each log entry down to its last path segment and keeps those about additions and
 * signatures: an entry ending in /additions/7/sign becomes "sign". Order and repeats are kept, so
 * a work that arrived twice fails the exact comparison.
 */
const additionCalls = async () =>
  (await demo.log()).map(({ what }) => what.split("/").at(-1)).filter((step) => /additions|sign/.test(step!));

test("a work found without a network is signed on the glass, arrives once, and stands beside the estimate", async ({
  page,
  browser,
  baseURL,
  context,
  network,
}) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByText("Греется двигатель бульдозера").first().click();
  await press(page, "Составить дополнение");
  await expect(page.getByLabel("Что вскрылось")).toBeVisible();

  // The form is already open when the network goes. From here to the signature the typical works,
  // the parts catalog and the checks must work with what the page holds.
  await network.cut();
  await page.getByLabel("Что вскрылось").fill("Течёт рукав отвала, машина встанет");
  await press(page, "+ Работа");
  await press(page, "Из типовых работ");
  await page.getByRole("button", { name: /Ремонт гидравлики/ }).click();
  await expect(page.getByLabel("Часы")).toHaveValue("6");
  await press(page, "+ Запчасть");
  await press(page, "Найти в справочнике");
  await page.getByLabel("Поиск запчасти в справочнике").fill("рукав");
  await page.getByRole("button", { name: /Рукав высокого давления/ }).click();
  await expect(page.getByText("Из справочника · РВД-16-900")).toBeVisible();
  await press(page, "Подписать у заказчика");

  await page.getByLabel("ФИО представителя заказчика").fill("Лобанов Пётр Сергеевич");
  await page.getByLabel("Должность").fill("Механик");
  await sign(page);
  // He thinks better of it, and then of that: each answer takes a signature of its own.
  await press(page, "Не согласен");
  await press(page, "Назад");
  await expect(page.getByRole("button", { name: "Согласен — подписать" })).toBeDisabled();
  await sign(page);
  await press(page, "Согласен — подписать");
  await answer(page, "Понятно");
  await expect(page.getByText("Дополнение — ждёт связи, уйдёт само")).toBeVisible();
  // Only what the browser context has stored outlives this page. With runBeforeUnload the page's
  // unload handlers run, and close does not wait until the page is gone.
  await page.close({ runBeforeUnload: true });

  // Set while the phone is still offline, so that the first sending meets it. The server takes the
  // addition, but its answer never comes back.
  await demo.fault({ method: "POST", path: "/requests/*/additions", lostAnswer: true });
  const next = await context.newPage();
  // The wait starts before the network returns, because the queue may send as soon as the page
  // loads. It is awaited only after goto; a wait begun there could miss the request.
  const sent = next.waitForRequest(/\/additions$/);
  await network.back();
  await next.goto("/");
  // The signature travels in the same body as the lines. Hours and quantity are numbers, while
  // rate and price are null: the phone sends no sums.
  const { signature, lines } = (await sent).postDataJSON();
  expect(signature).toMatchObject({ agree: true, signerPosition: "Механик" });
  expect(signature.path).toMatch(/^M[\d.]+ /);
  expect(lines).toMatchObject([
    { kind: "WORK", hours: 6, rate: null },
    { kind: "PART", article: "РВД-16-900", quantity: 1, price: null },
  ]);
  await next.getByText("Греется двигатель бульдозера").first().click();
  await expect(
    next.getByText("Согласовано — подписал Лобанов Пётр Сергеевич, Механик", { exact: true }),
  ).toBeVisible();
  // One entry although the answer was lost: the phone did not create the addition again. There is
  // no "sign" either, since the signature went along with the addition.
  expect(await additionCalls()).toEqual(["additions"]);

  const [, requestId] = /request\/([^/?]+)/.exec(next.url())!;
  await handIn(await colleague("engineer@service.example.com"), `/requests/${requestId}`);
  // A context of its own keeps the dispatcher's session apart from the engineer's. It gets baseURL
  // so that relative paths resolve there too.
  const office = await (await browser.newContext({ baseURL })).newPage();
  await signIn(office, "dispatcher@service.example.com");
  await office.goto(`/request/${requestId}`);
  await expect(
    office.getByText("Согласованное дополнение №2 · Течёт рукав отвала, машина встанет"),
  ).toBeVisible();
  await press(office, "Принять и закрыть");
  const agreed = "Согласовано дополнительно: Течёт рукав отвала, машина встанет";
  await shown(office, agreed);
  // It has been taken back since the screen was read.
  const later = networkOf(office.context());
  // The pricing answer now holds no additions while the screen still shows the agreed one. Closing
  // must compare the two and stop instead of making an act from what was read earlier.
  await later.change(`/requests/${requestId}/pricing`, { additions: [] });
  await press(office, "Закрыть и сформировать акт");
  await answer(office, "Закрыть");
  await expect(office.getByRole("alertdialog")).toContainText("Согласованные дополнения изменились");
  await answer(office);
  // Another one has come, and its price was agreed on the exchange.
  const exchange = { source: { price: 90_000 } };
  await later.change(`/requests/${requestId}/pricing`, { ...exchange, additions: [{ status: "PENDING" }] });
  await press(office, "Закрыть и сформировать акт");
  await answer(office, "Закрыть");
  await expect(office.getByRole("alertdialog")).toContainText("Дождитесь согласования дополнения");
  await answer(office);
  // The list still shows the agreed work and no call to wait, because so far only the pricing
  // answer has been changed, not the request itself.
  await office.goto("/acceptance");
  await shown(office, agreed);
  await expect(office.getByText("Дождитесь согласования дополнения")).toHaveCount(0);
  // Now the request carries the exchange price as well. Once reopened, the list asks to wait,
  // keeps its one accept button disabled and no longer shows the addition as agreed.
  await later.change(`/requests/${requestId}`, exchange);
  await reopen(office);
  await shown(office, /^Дождитесь согласования дополнения/);
  await expect(office.getByRole("button", { name: "Принять", exact: true, disabled: true })).toHaveCount(1);
  await expect(office.getByText(agreed)).toHaveCount(0);
});

test("an addition signed without a network waits for nothing else, and a refused signature is not lost", async ({
  page,
  network,
}) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByText("Греется двигатель бульдозера").first().click();
  // Cancelling must leave the addition as it was, because the rest of the test signs this same
  // one.
  await press(page, "Отозвать");
  await expect(page.getByRole("alertdialog")).toContainText("Отозвать дополнение?");
  await answer(page, "Отмена");
  await network.cut();
  await press(page, "Подписать у заказчика");
  await page.getByLabel("ФИО представителя заказчика").fill("Лобанов Пётр Сергеевич");
  await sign(page);
  await expect(page.getByText("Не хватает: должность")).toBeVisible();
  await page.getByLabel("Должность").fill("Механик");
  await press(page, "Согласен — подписать");
  await answer(page, "Понятно");
  await expect(page.getByText("Подпись к дополнению — ждёт связи, уйдёт само")).toBeVisible();
  // A queued signature counts as an answer on the screen: the waiting mark goes and both buttons
  // disappear, so the addition can be neither signed again nor withdrawn while the queue holds it.
  await expect(page.getByText("Ждёт согласования")).toHaveCount(0);
  for (const name of ["Подписать у заказчика", "Отозвать"]) {
    await expect(page.getByRole("button", { name })).toHaveCount(0);
  }

  // The server is being replaced.
  await demo.fault({ method: "POST", path: "/additions/*/sign", status: 404 });
  await network.back();
  // A refused signature stays as an entry of its own instead of being dropped. The addition is
  // open again, so withdrawing comes back.
  const refused = page.getByTestId("queued-ADDITION_SIGN");
  await expect(refused).toContainText("сервер не принял", { timeout: 60_000 });
  await expect(page.getByRole("button", { name: "Отозвать" })).toBeVisible();
  // Removing asks first, because the signature exists on this phone alone. It is declined here and
  // again on the home screen; either removal would leave nothing to send again.
  await press(refused, "Понятно, убрать");
  await expect(page.getByRole("alertdialog")).toContainText("Введённое есть только на этом телефоне.");
  await answer(page, "Оставить");
  await page.goBack();
  const home = page.getByTestId("refused-work");
  await press(home, "Понятно, убрать");
  await answer(page, "Оставить");
  await press(home, "Отправить снова");
  await expect(home).toHaveCount(0);
  await page.getByText("Греется двигатель бульдозера").first().click();
  await expect(page.getByText("Согласовано — подписал Лобанов Пётр Сергеевич, Механик")).toBeVisible();
  // The phone has sent the signature at least twice, yet the log holds one entry: the refused
  // attempt left none, and the second one arrived once.
  expect(await additionCalls()).toEqual(["sign"]);
});

test("works are accepted only with the additions that stood there at the press", async ({ page }) => {
  const engineer = await colleague("engineer@service.example.com");
  const title = "Греется двигатель бульдозера";
  // A colleague function takes a path, a body and a method, so a read passes undefined as its
  // body. The title has spaces and Cyrillic letters and is encoded for the query.
  const { items } = await engineer(`/requests?search=${encodeURIComponent(title)}`, undefined, "GET");
  const works = `/requests/${items[0].id}`;
  await handIn(engineer, works);
  await signIn(page, "dispatcher@service.example.com");
  await page.goto("/acceptance");
  // A locator is resolved anew at each use, so this one serves all three presses even when the
  // list is drawn again. The exact name leaves out longer button names that begin with the same
  // word.
  const accept = page
    .locator("div")
    .filter({ has: page.getByRole("link", { name: title }) })
    .getByRole("button", { name: "Принять", exact: true })
    .last();
  // Unlike a lost answer, this request never reaches the server. The works stay open, and the
  // alert can say so plainly.
  await demo.fault({ method: "POST", path: "/requests/*/close", lostRequest: true });
  await accept.click();
  await expect(page.getByRole("alertdialog")).toContainText("До сервера не дошло");
  await answer(page);
  // The next press reads the works before it sends.
  const { additions } = await engineer(works, undefined, "GET");
  const signer = { signerName: "Лобанов Пётр Сергеевич", signerPosition: "Механик" };
  const signature = { agree: true, ...signer, path: "M0 0 L9 9", signedAt: new Date().toISOString() };
  await engineer(`/additions/${additions[0].id}/sign`, signature);
  // The addition was signed after the list was read, so this press only refreshes the data. The
  // sum must be on the screen before the next press may accept it.
  await accept.click();
  await expect(page.getByRole("alertdialog")).toContainText("Данные обновлены");
  await answer(page);
  // The \s also matches the non-breaking spaces that number formatting puts between thousands and
  // before the currency sign.
  await shown(page, /^Согласовано дополнительно: 9\s064,60\s₽ с НДС/);
  await accept.click();
  await expect(page.getByRole("alertdialog")).toContainText("принята, акт сформирован");
  await answer(page);
});

test("parts are asked for without a network, with a photo of the plate, and the dispatcher issues them", async ({
  page,
  browser,
  baseURL,
  network,
}) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByText("Греется двигатель бульдозера").first().click();
  await press(page, "Нужны запчасти");
  await network.cut();
  // An empty request is stopped on the phone itself: the network is already cut, and the message
  // comes at once instead of a queued entry.
  await press(page, "Отправить диспетчеру");
  await expect(page.getByText("Добавьте хотя бы одну позицию")).toBeVisible();
  await page.getByLabel("Наименование").fill("Термостат");
  await page.getByLabel("Количество").fill("2");
  await takePhoto(page, "Из галереи");
  await expect(page.getByText("необязательно · 1 из 3")).toBeVisible();
  await press(page, "Отправить диспетчеру");
  await answer(page, "Понятно");
  await expect(page.getByText("Запрос диспетчеру ждёт связи — уйдёт сам")).toBeVisible();
  await network.back();
  // The photo gets its button once the queue has sent the request, hence the long wait.
  await expect(page.getByRole("button", { name: "Фото 1 к запросу запчастей" })).toBeVisible({
    timeout: 60_000,
  });

  const office = await (await browser.newContext({ baseURL })).newPage();
  await signIn(office, "dispatcher@service.example.com");
  await office.getByText("Греется двигатель бульдозера").first().click();
  await expect(office.getByText("Термостат — 2 шт")).toBeVisible();
  await press(office, "Выдано / заказано");
  await expect(office.getByText(/^Выдано или заказано\s· Орлов/)).toBeVisible();
});

test("a template drawn from a repair is tried on one request and published once that one is closed", async ({
  page,
}) => {
  // The clock must be installed before the page loads anything, or the later jump would not reach
  // the timestamps and timers of the page.
  await page.clock.install();
  await signIn(page, "dispatcher@service.example.com");
  await page.goto(`/request/${sampleId("request", 10)}`);
  await press(page, "Создать шаблон из ремонта");
  await page.getByLabel("Название шаблона").fill("Замена башмаков");
  await page.getByLabel("Чек-лист").fill("Ослабить гусеницу\nЗаменить башмаки\nНатянуть гусеницу");
  const tension = page.getByRole("radiogroup", { name: "Натянуть гусеницу" });
  await tension.getByRole("radio", { name: "Замер", exact: true }).click();
  // Choosing a tolerance makes the unit and bounds due: saving stays disabled until they are
  // filled in. The upper bound is typed with a decimal comma.
  await press(page, "Задать допуск");
  await expect(page.getByRole("button", { name: "Сохранить шаблон" })).toBeDisabled();
  await page.getByLabel("Единица измерения").fill("мм");
  await page.getByLabel("Нижняя граница").fill("20");
  await page.getByLabel("Верхняя граница").fill("30,5");
  await demo.fault({ method: "POST", path: "/work-types", lostAnswer: true });
  await press(page, "Сохранить шаблон");
  await expect(page.getByText("Шаблон ремонта сохранён")).toBeVisible();
  await answer(page, "OK");

  await press(page, "Повторить заявку");
  await press(page, "Дальше");
  await press(page, "По шаблону");
  await page.getByRole("radio", { name: /Замена башмаков/ }).click();
  await press(page, "Создать заявку");
  // The catalog lacks one of its parts.
  await answer(page, "Запросить цены");
  await expect(page.getByLabel("Наименование")).toHaveValue("Ремкомплект уплотнений");
  await press(page, "Отмена");
  await expect(page.getByText("Замена башмаков · версия 1")).toBeVisible();
  const [, requestId] = /request\/([^/?]+)/.exec(page.url())!;

  await press(page, "Подготовить пробную версию");
  await page.getByLabel("Нормо-часы").fill("нет");
  await press(page, "Применить только к этой заявке");
  await expect(page.getByText("Укажите положительный норматив в часах")).toBeVisible();
  await page.getByLabel("Нормо-часы").fill("5,5");
  await press(page, "Добавить шаг");
  await page.getByLabel("Шаг 4").fill("Проехать сто метров");
  await demo.fault({ method: "POST", path: "/work-types/*/pilot", lostAnswer: true });
  await press(page, "Применить только к этой заявке");
  // The template began as version 1, so the trial is version 2. If the lost answer had led to a
  // second trial, a higher number would stand here.
  await expect(page.getByText("Замена башмаков · версия 2")).toBeVisible();
  await expect(page.getByText(/^Версия проверяется в этой заявке/)).toBeVisible();

  const office = await colleague("admin@service.example.com");
  const engineer = await colleague("engineer2@service.example.com");
  const path = `/requests/${requestId}`;
  const { id: engineerId } = people().find(({ email }) => email === "engineer2@service.example.com")!;
  // The request is taken through its whole course by server calls, in this order, because
  // publishing is offered on a closed request.
  await office(`${path}/assign`, { engineerId });
  await engineer(`${path}/accept`);
  await engineer(`${path}/arrive`);
  await handIn(engineer, path);
  await office(`${path}/close`);
  // What was read less than half a minute ago is not read again.
  await page.clock.fastForward("00:31");
  await page.reload();
  await press(page, "Опубликовать пробную версию");
  await answer(page, "Опубликовать");
  await expect(page.getByRole("button", { name: "Опубликовать пробную версию" })).toHaveCount(0);
  await press(page, "Повторить заявку");
  await press(page, "Дальше");
  await press(page, "По шаблону");
  // The published trial is what new requests now get: 5,5 hours as typed, and 3 checklist lines
  // plus 1 added step make 4.
  await expect(page.getByRole("radio", { name: /Замена башмаков.*5.5 н·ч · шагов 4/ })).toBeVisible();
});
