/*
 * Follows parts through the stock: reserved for a request, carried in an engineer's van, asked for
 * as a refill, disputed on receipt and moved between warehouses. Dispatcher and engineer mostly
 * have a browser context each, and one hands over to the other, so the quantities that one enters
 * are those the next sees. Answers are lost and lines go dead at the steps that change stock, and
 * the tests then check the quantities or the number of calls, because a step done twice would move
 * parts twice.
 */
import {
  answer,
  colleague,
  demo,
  expect,
  networkOf,
  notify,
  phoneOf,
  photographSides,
  press,
  signIn,
  takePhoto,
  test,
} from "./road";

const UNKNOWN = /Дошло ли, пока неизвестно/;
const REPAIR = "Греется двигатель бульдозера";

test("a part is reserved, taken over, built in, and the damaged one comes back", async ({
  page,
  browser,
  baseURL,
}) => {
  test.setTimeout(180_000);
  await signIn(page, "dispatcher@service.example.com");
  await page.getByText(REPAIR).first().click();
  await press(page, "Найти запчасть");
  const searches: string[] = [];
  // The listener must be in place before the typing. The text is typed key by key, and the three
  // letters must lead to one search rather than one for each key.
  page.on("request", (call) => {
    if (/\/parts\?search/.test(call.url()) && call.method() === "GET") searches.push(call.url());
  });
  await page.getByLabel("Артикул или название").pressSequentially("РВД");
  await press(page, "РВД-16-900 Рукав высокого давления");
  expect(searches).toHaveLength(1);
  await page.getByLabel("Количество, шт").fill("2,5");
  await page.getByRole("radio", { name: /Главный склад/ }).click();
  await page.getByLabel("Количество, шт").fill("2");
  // A colleague changes something else of the request meanwhile, and then the answer is lost.
  await demo.fault({ method: "PUT", path: "/requests/*/planned-parts", stale: true });
  await demo.fault({ method: "PUT", path: "/requests/*/planned-parts", lostAnswer: true });
  await press(page, "Зарезервировать под заявку");
  await answer(page);
  await demo.fault({ path: "/requests/*/stock-custody", method: "POST", lostAnswer: true, times: 2 });
  await press(page, "Отметить выдачу");
  await expect(page.getByText("Выдано 2 · получено 0 · к возврату 0 · принято на склад 0 шт")).toBeVisible();

  const engineer = await (await browser.newContext({ baseURL })).newPage();
  await signIn(engineer, "engineer@service.example.com");
  await photographSides(engineer, REPAIR);
  await press(engineer, "Подтвердить получение");
  await expect(engineer.getByText(/получено 2/)).toBeVisible();
  // The space separates thousands, so this is 1000 and more than the 2 received. Were it read as
  // 1, the return would wrongly be allowed.
  await engineer.getByLabel("Количество, шт").fill("1 000");
  await expect(engineer.getByRole("button", { name: "Оформить возврат" })).toBeDisabled();
  await engineer.getByLabel("Количество, шт").fill("1");
  await press(engineer, "Оформить возврат");
  await expect(engineer.getByText(/к возврату 1/)).toBeVisible();

  await press(engineer, "Завершить работы");
  // Of the 2 hoses received 1 is going back, which leaves 1 to be reported as used.
  await engineer.getByLabel("Количество", { exact: true }).fill("1");
  await takePhoto(engineer, "Снять");
  await engineer.getByLabel("Замер · Проверить давление под нагрузкой").fill("320");
  await engineer.getByLabel("Что сделано").fill("Заменён рукав, давление под нагрузкой в норме");
  await press(engineer, "Отправить диспетчеру");
  await answer(engineer, "Понятно");

  const store = await (await browser.newContext({ baseURL })).newPage();
  await signIn(store, "dispatcher@service.example.com");
  await store.getByText(REPAIR).first().click();
  await press(store, "Осмотр возврата");
  // A damaged part alone is not enough to take the return in: the button stays disabled while the
  // reason and the photo are missing.
  await store.getByLabel("Повреждено").fill("1");
  await expect(store.getByRole("button", { name: "Принять возврат на склад" })).toBeDisabled();
  await store.getByLabel("Причина").fill("Трещина в оплётке");
  await takePhoto(store, "Фото из галереи");
  await expect(store.getByText("Фото приложено")).toBeVisible();
  await press(store, "Принять возврат на склад");
  // The damaged hose goes into quarantine with its reason, apart from the one that was used.
  await expect(store.getByText("Отправлено в карантин 1 шт · Трещина в оплётке")).toBeVisible();
  await expect(store.getByText("В резерве было 1 · использовано 1 шт")).toBeVisible();
  await demo.fault({ path: "/requests/*/stock-reconciliation/confirm", lostAnswer: true });
  await press(store, "Подтвердить сверку запчастей");
  await expect(store.getByText("Сверка подтверждена")).toBeVisible();
});

test("an engineer asks for parts into his van, and the dispatcher sends fewer", async ({
  page,
  browser,
  baseURL,
}) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByTestId("tab-stock").click();
  await press(page, "Попросить пополнить");
  await page.getByLabel("Сколько привезти: Фильтр масляный").fill("3");
  // A line with zero is left out of the refill, which is why the button below counts one line.
  await page.getByLabel("Сколько привезти: Фильтр топливный").fill("0");
  // The line breaks after the press: who has given up hears that the refill was asked for.
  await demo.fault({ method: "POST", path: "/stock/refills", lostAnswer: true, deadMs: 6000 });
  await press(page, "Отправить диспетчеру (1)");
  await expect(page.getByText(UNKNOWN)).toBeVisible();
  await answer(page);
  // The form is given up while the outcome is still unknown. The refill has arrived all the same,
  // so the page must say so later and list it once.
  await press(page, "Отмена");
  await expect(page.getByText(/^Диспетчер получил запрос/)).toBeVisible({ timeout: 15_000 });
  await answer(page);
  await expect(page.getByText("Фильтр масляный — 3 шт")).toHaveCount(1);

  const dispatcher = await (await browser.newContext({ baseURL })).newPage();
  await signIn(dispatcher, "dispatcher@service.example.com");
  await dispatcher.getByTestId("tab-stock").click();
  await press(dispatcher, /Пополнение .*: Фильтр масляный — 3 шт$/);
  await dispatcher.getByRole("radio", { name: /Главный склад/ }).click();
  await expect(dispatcher.getByText("на складе 12 шт")).toBeVisible();
  // Fewer than the 3 asked for. The engineer's page must afterwards show the 2 that were sent, and
  // 4 in the van with these included.
  await dispatcher.getByLabel("Сколько отправить: Фильтр масляный").fill("2");
  await demo.fault({ path: "/stock/refills/*/fulfil", lostAnswer: true });
  await press(dispatcher, "Пополнить");
  await answer(dispatcher);

  await page.reload();
  await expect(page.getByText("4 шт", { exact: true })).toBeVisible();
  await expect(page.getByText("Фильтр масляный — 2 шт")).toBeVisible();
});

test("the stock tab shows what came of a refill: at once after a notification, else after a minute", async ({
  browser,
  baseURL,
}) => {
  const engineer = await colleague("engineer@service.example.com");
  const dispatcher = await colleague("dispatcher@service.example.com");
  const { warehouses, rows } = await engineer("/stock/vehicle", undefined, "GET");
  // Both refills are for the same part, so the quantity, 3 and then 5, is what tells them apart on
  // the page.
  const ask = (quantity: number) =>
    engineer("/stock/refills", {
      warehouseId: warehouses[0].id,
      note: null,
      lines: [{ partId: rows[0].part.id, quantity }],
    });
  const { id } = await ask(3);

  const page = await phoneOf(browser, baseURL, "engineer@service.example.com");
  const asked = (quantity: number) => page.getByText(`${rows[0].part.name} — ${quantity} шт`);
  await page.getByTestId("tab-stock").click();
  await expect(asked(3)).toBeVisible();
  // The tab is left before the refill is rejected, so what it shows on return can't come from
  // watching it all along. Here the notification leads back to it.
  await page.getByTestId("tab-home").click();
  await dispatcher(`/stock/refills/${id}/reject`, { comment: "Фильтры заказаны" });
  await notify(page, networkOf(page.context()), null, { code: "N48", title: "Пополнение отклонено" });
  await page.getByRole("region", { name: "Пополнение отклонено" }).getByRole("button").first().click();
  await expect(page.getByText("Фильтры заказаны")).toBeVisible();

  await page.getByTestId("tab-home").click();
  // This refill is made by a call and no notification follows, so the page has nothing but the
  // passing of time to make it read again. The clock goes one second past the minute.
  await ask(5);
  await page.clock.fastForward("01:01");
  await page.getByTestId("tab-stock").click();
  await expect(asked(5)).toBeVisible();
});

test("parts for a second visit: the engineer got fewer, and the warehouse corrects the issue", async ({
  page,
  browser,
  baseURL,
}) => {
  await signIn(page, "engineer2@service.example.com");
  await page.getByText("Скрипит поворотная платформа").first().click();
  await press(page, "Сообщить о расхождении");
  // The plan is 3 and the engineer has 1, so 2 stay unconfirmed. The dispatcher later finds the
  // same 2 left to issue.
  await page.getByLabel("Получено по указанной партии").fill("1");
  await page.getByLabel("Причина или маркировка другой партии").fill("В коробке один");
  await press(page, "Зафиксировать расхождение");
  const disputed = "Получено меньше · не подтверждено 2 шт · В коробке один";
  await expect(page.getByText(disputed).filter({ visible: true })).toBeVisible();

  const store = await (await browser.newContext({ baseURL })).newPage();
  await signIn(store, "dispatcher@service.example.com");
  await store.getByText(/^Просрочено подтверждение выезда/).click();
  await press(store, "Сверить и исправить выдачу");
  await expect(store.getByText("В плане 3 · осталось выдать 2 шт")).toBeVisible();
  // Once the issue is corrected, the dispute must be gone from the dispatcher's page.
  await expect(store.getByText(disputed)).toHaveCount(0);
});

test("a part is moved once from the shortage forecast while the line is dead", async ({ page, network }) => {
  test.setTimeout(90_000);
  await signIn(page, "dispatcher@service.example.com");
  await page.getByTestId("tab-stock").click();
  await press(page, "Прогноз дефицита запчастей");
  await press(page, "Варианты снабжения");
  const fromMain = "Свободный остаток уже учтён · Главный склад · 3 шт";
  await expect(page.getByText(fromMain)).toBeVisible();
  // Fills in and sends the same move on each call, and ends when the page says that it can't tell
  // whether it arrived. The second call is thus a real repeat of the first, made after the form
  // was cancelled.
  const move = async () => {
    await press(page, "Открыть перемещение");
    await page.getByRole("radio", { name: "Склад на карьере" }).click();
    await page.getByLabel("Количество", { exact: true }).fill("2");
    await press(page, "Переместить");
    await expect(page.getByText(UNKNOWN)).toBeVisible();
  };
  // The first move arrives, but its answer is lost and the line goes dead, so the page can't know
  // that the parts have moved already.
  await demo.fault({ method: "POST", path: "/stock/transfers", lostAnswer: true, deadMs: 6000 });
  await move();
  // However slow this machine is, the line is still dead at the next try.
  await network.cut();
  await press(page, "Отмена");
  await move();
  await network.back();
  // The form goes by itself, and the forecast shows where the parts are now.
  await expect(page.getByText("Свободный остаток уже учтён · Главный склад · 1 шт")).toBeVisible({
    timeout: 15_000,
  });
  // Two of the 3 parts left the main warehouse, so 1 is free there and 3 are here. Had the second
  // try counted too, the numbers would differ.
  await expect(page.getByText("Свободный остаток уже учтён · Склад на карьере · 3 шт")).toBeVisible();
  await expect(page.getByText(fromMain)).toHaveCount(0);
  await expect(page.getByText("Перемещение", { exact: true })).toHaveCount(0);
  // The button was pressed twice, but a single transfer may stand in the log.
  const moves = (await demo.log()).filter(({ what }) => what === "POST /stock/transfers");
  expect(moves).toHaveLength(1);
});
