/*
 * Follows the parts of one repair through everyone who handles them: the engineer asks, the
 * dispatcher orders from two suppliers and receives, the engineer confirms and gives one back, and
 * the customer signs. The quantities carry the whole story, as each step changes what the next may
 * show: 3 hoses ordered, 3 issued, 1 returned, 2 used and billed. The engineer and the dispatcher
 * work in separate browser contexts, while the suppliers' offers go straight to the server. At the
 * end the closed request is read from the server.
 */
import {
  answer,
  colleague,
  expect,
  findRequest,
  photographSides,
  press,
  shown,
  sign,
  signIn,
  takePhoto,
  test,
} from "./road";

const REPAIR = "Греется двигатель бульдозера";

test("a repair's parts come from two suppliers, one is given back, and its act has what was used and signed for", async ({
  page,
  browser,
  baseURL,
}) => {
  // More than the 180 seconds of the config, which this long road could exceed.
  test.setTimeout(240_000);
  const engineer = await (await browser.newContext({ baseURL })).newPage();
  await signIn(engineer, "engineer@service.example.com");
  await photographSides(engineer, REPAIR);
  await press(engineer, "Нужны запчасти");
  await engineer.getByLabel("Наименование").fill("Рукав высокого давления");
  await engineer.getByLabel("Артикул").fill("РВД-16-900");
  await engineer.getByLabel("Количество").fill("3");
  await press(engineer, "Добавить позицию");
  await engineer.getByLabel("Наименование").last().fill("Штуцер");
  // No quantity is typed for the fitting. The order below shows 1, which is what the form starts
  // with.
  await engineer.getByLabel("Артикул").last().fill("ШТ-16");
  await press(engineer, "Отправить диспетчеру");
  await answer(engineer, "Понятно");

  await signIn(page, "dispatcher@service.example.com");
  const card = async () => {
    await page.goto("/");
    await findRequest(page, REPAIR);
  };
  await card();
  // The engineer's request has a button of its own, with his parts.
  await shown(page, "Запчасти по запросу");
  await page.getByRole("button", { name: "Запросить цены" }).last().click();
  await press(page, "Отправить запрос");
  await answer(page);
  await shown(page, "Предложений пока нет — придут уведомлением.");

  // Neither supplier has both parts.
  const path = new URL(page.url()).pathname;
  const office = await colleague("dispatcher@service.example.com");
  const { lines } = await office(path, undefined, "GET");
  const offers = [
    { email: "dispatcher@solo.example.com", quoteLineId: lines[0].id, price: 2150 },
    { email: "dispatcher@factory.example.com", quoteLineId: lines[1].id, price: 480 },
  ];
  // Taking the email out leaves just the line and its price, which is the body of a one-line
  // offer.
  for (const { email, ...line } of offers) {
    const seller = await colleague(email);
    await seller(
      `${path.replace("part-quotes", "parts-market")}/offer`,
      { deliveryDays: 2, lines: [line] },
      "PUT",
    );
  }
  await page.reload();
  // This supplier offers only the hose, so the dialog must name the missing part before anything
  // is ordered. The choice is cancelled and made line by line.
  await press(page, /^Выбрать: ИП Ершов/);
  await expect(page.getByRole("alertdialog")).toContainText("Нет в предложении: Штуцер.");
  await answer(page, "Отмена");
  await press(page, "Выбрать поставщиков по строкам");
  await press(page, "Поставщик · РВД-16-900");
  await page.getByRole("radio").filter({ visible: true }).first().click();
  await press(page, "Поставщик · ШТ-16");
  await page.getByRole("radio").filter({ visible: true }).first().click();
  await press(page, /^Оформить заказы · 2 · /);
  await answer(page);

  // Without came, the quantity the form proposes is kept. It ends at the card, because the checks
  // and the next call start there.
  const receive = async (part: RegExp, came?: string) => {
    await press(page, part);
    if (came) await page.getByLabel(/^Пришло/).fill(came);
    await page.getByRole("radio", { name: "Главный склад" }).click();
    await press(page, "Получено");
    await answer(page);
    await card();
  };
  await card();
  await shown(page, "Получено 0 из 3 шт · Ожидает отгрузки · осталось 3 шт");
  await shown(page, "Получено 0 из 1 шт · Ожидает отгрузки · осталось 1 шт");
  // 2 of 3 arrive, so the hose stays open with 1 left. The fitting belongs to another order and
  // must not move.
  await receive(/РВД-16-900\s·\sРукав/, "2");
  await shown(page, "Получено 2 из 3 шт · В пути · осталось 1 шт");
  await shown(page, "Получено 0 из 1 шт · Ожидает отгрузки · осталось 1 шт");
  await receive(/ШТ-16\s·\sШтуцер/);
  await shown(page, "Получено 1 из 1 шт · Получено");
  // No quantity is given, so the form must propose the 1 that is left: 2 + 1 makes 3 of 3.
  await receive(/РВД-16-900\s·\sРукав/);
  await shown(page, "Получено 3 из 3 шт · Получено");
  await expect(page.getByText(/осталось\s\d+\sшт/).filter({ visible: true })).toHaveCount(0);

  await press(page, "Отметить выдачу");
  // Issued by the office is not yet received by the engineer, so the second figure stays 0 until
  // he confirms.
  await shown(page, "Выдано 3 · получено 0 · к возврату 0 · принято на склад 0 шт");
  await engineer.reload();
  await shown(engineer, /^Выдано 3/);
  await engineer.getByRole("button", { name: "Подтвердить получение" }).last().click();
  await shown(engineer, /получено 3/);
  // He has begun his report before he gives one back.
  const hoses = engineer.getByLabel("Количество", { exact: true }).first();
  await press(engineer, "Завершить работы");
  await expect(hoses).toHaveValue("3");
  await engineer.getByLabel("Что сделано").fill("Заменены рукава");
  await engineer.goBack();
  await engineer.getByLabel("Количество, шт").fill("1");
  await press(engineer, "Оформить возврат");
  await shown(engineer, /к возврату 1/);
  // Pressed once more, the emptied field would mean all the rest.
  await press(engineer, "Оформить возврат");
  // 3 issued less 1 returned leaves 2. The question is answered with a refusal, so these 2 stay
  // with the engineer.
  await expect(engineer.getByRole("alertdialog")).toContainText("Вернуть всё: 2 шт?");
  await answer(engineer, "Отмена");

  await press(engineer, "Подписать у заказчика");
  await engineer.getByLabel("ФИО представителя заказчика").fill("Лобанов Пётр Сергеевич");
  await engineer.getByLabel("Должность").fill("Механик");
  await sign(engineer);
  await press(engineer, "Согласен — подписать");
  await answer(engineer, "Понятно");

  await press(engineer, "Завершить работы");
  await shown(engineer, /^Черновик от/);
  // The draft was begun with 3 hoses, but the return must still reach it, or the customer would
  // pay for a part that went back.
  await expect(hoses).toHaveValue("2");
  await shown(engineer, "Согласовано дополнительно: Потрескались патрубки радиатора");
  await press(engineer, "Ещё запчасть");
  // This part was never ordered here, so it has no price yet, like the other two in the list for
  // acceptance.
  await engineer.getByLabel("Наименование запчасти").last().fill("Патрубок");
  await engineer.getByLabel("Количество", { exact: true }).last().fill("2");
  await engineer.getByLabel("Затрачено часов").fill("10");
  await takePhoto(engineer, "Снять");
  await engineer.getByLabel("Замер · Проверить давление под нагрузкой").fill("320");
  await engineer.getByLabel("Что сделано").fill("Заменены два рукава, давление под нагрузкой в норме");
  await press(engineer, "Отправить диспетчеру");
  await answer(engineer, "Понятно");
  await card();
  await press(page, "Принять возврат на склад");
  await shown(page, "к возврату 1 · принято на склад 1 шт");
  await shown(page, "использовано 2 шт");

  const repair = new URL(page.url()).pathname;
  // The sum includes the tax: 7 430 and 22% of it, 1 634,60, make 9 064,60.
  const agreed = "Согласовано дополнительно: 9 064,60 ₽ с НДС — Потрескались патрубки радиатора";
  await page.goto("/acceptance");
  await shown(page, agreed);
  await shown(page, "Без цены: Рукав высокого давления, Штуцер, Патрубок");
  await page.goto(repair);
  await press(page, "Принять и закрыть");
  await shown(page, agreed);
  await page.getByLabel("Нормо-час, ₽").fill("2500");
  const prices = page.getByLabel("Цена за ед., ₽");
  // The position in the list picks the field, so the prices must stand in the order of the parts:
  // hose, fitting, pipe.
  for (const [place, price] of ["2150", "480", "1840"].entries()) await prices.nth(place).fill(price);
  // The sum comes to 33 460, and the tax of 7 361,20 makes 40 821,20. The extra work agreed
  // earlier is shown on the screen but is not added to it.
  await press(page, "Закрыть и сформировать акт");
  // 2 × 2 150 + 480 + 2 × 1 840 + 10 × 2 500, and 22% on top.
  await expect(page.getByRole("alertdialog")).toContainText(/К оплате 40\s821,20\s₽\. После/);
  await answer(page, "Закрыть");
  await answer(page, "Готово");
  // The page lives under request and the server's path under requests. Only the first match is
  // replaced.
  const request = await office(repair.replace("request", "requests"), undefined, "GET");
  expect(request.act).not.toBeNull();
  // The list must have exactly these three parts in this order, while other fields of a part may
  // differ. The hose counts 2, not the 3 that were ordered.
  expect(request.parts).toMatchObject([
    { name: "Рукав высокого давления", quantity: 2, unitPrice: 2150 },
    { name: "Штуцер", quantity: 1, unitPrice: 480 },
    { name: "Патрубок", quantity: 2, unitPrice: 1840 },
  ]);
});
