/*
 * Carries one repair from a customer's message to its act, with the office and the engineer on
 * their own phones and direct calls for the steps that need no screen. The parts reach the request
 * by several ways, through a delivery, the engineer's report and the dispatcher's prices, and the
 * list read from the server shows each of them once throughout. On the way the engineer works
 * without a network, the report is returned, and closing fails twice before it succeeds.
 */
import { people } from "../demo/subsystems/users";
import {
  answer,
  colleague,
  demo,
  expect,
  phoneOf,
  photograph,
  press,
  reopen,
  shown,
  sign,
  signIn,
  test,
} from "./road";

const PROBLEM = "Рвёт рукав подъёма";
/**
 * The engineer later types this article in small letters, and the two must meet as one part.
 */
const HOSE = { article: "РВД-16-900", name: "Рукав высокого давления", quantity: 2 };
const FITTING = { article: "ШТ-16", name: "Штуцер", quantity: 3 };

/** Parts on their way to a machine. */
async function orderToSite(requestId: string) {
  const [buyer, seller] = [
    await colleague("dispatcher@service.example.com"),
    await colleague("dispatcher@solo.example.com"),
  ];
  // The calls feed each other: the quote gives the line ids that the seller prices, the offer
  // gives the id that the buyer chooses, and the shipping comes last. After it the request shows
  // its parts as on their way.
  const quote = await buyer("/part-quotes", {
    requestId,
    brand: "Горан",
    city: "Тверь",
    deliveryKind: "SITE",
    deliveryAddress: "Карьер «Сосновый»",
    lines: [HOSE, FITTING],
  });
  const lines = quote.lines.map(({ id }: { id: string }) => ({ quoteLineId: id, price: 100 }));
  await seller(`/parts-market/${quote.id}/offer`, { deliveryDays: 1, lines }, "PUT");
  const { offers } = await buyer(`/part-quotes/${quote.id}`, undefined, "GET");
  await buyer(`/part-quotes/${quote.id}/choose`, { offerId: offers[0].id });
  await seller(`/parts-market/${quote.id}/ship`, { waybill: "77" });
}

test("a customer's message becomes an act with each part once, over a dead line, a return and a failed closing", async ({
  page,
  browser,
  baseURL,
  network,
}) => {
  test.setTimeout(240_000);
  const office = await phoneOf(browser, baseURL, "dispatcher@service.example.com");
  await press(office, /^Обращения/);
  await press(office.getByTestId(/^intake-/).filter({ hasText: "Опять то же самое" }), "Создать заявку");
  await office.getByRole("radio", { name: /Сосновый/ }).click();
  await press(office, "Дальше");
  await office.getByLabel("Опишите неисправность или работы").fill(PROBLEM);
  await press(office, "Создать заявку");
  await expect(office).toHaveURL(/\/request\/[0-9a-f-]+$/);
  // The address was checked just above, so the match cannot be null. The id ends at a slash, a
  // question mark or the end of the address.
  const [, requestId = ""] = /request\/([^/?]+)/.exec(office.url())!;
  const path = `/requests/${requestId}`;

  const call = await colleague("dispatcher@service.example.com");
  const engineer = await colleague("engineer@service.example.com");
  const { id: engineerId } = people().find(({ email }) => email === "engineer@service.example.com")!;
  await call(`${path}/assign`, { engineerId });
  await engineer(`${path}/accept`);
  await engineer(`${path}/arrive`);
  await photograph(engineer, path);
  await orderToSite(requestId);
  /** Each part that the request has, with its price. */
  const parts = async () =>
    (await call(path, undefined, "GET")).parts.map(({ name, quantity, unitPrice }: Record<string, unknown>) =>
      [name, quantity, unitPrice].join(" "),
    );

  await signIn(page, "engineer@service.example.com");
  await page.goto(`/request/${requestId}`);
  await shown(page, "Запчасти едут на объект");
  // Both the receipt of the parts and the report are made without a network. They wait on the
  // phone and go out by themselves once it is back.
  await network.cut();
  await press(page, "Получил на объекте");
  await answer(page);
  await press(page, "Завершить работы");
  await page.getByLabel("Что сделано").fill("Заменил рукава подъёма, проверил под давлением");
  await page.getByLabel("Затрачено часов").fill("3,5");
  // One of the parts that he has just received he names himself.
  await press(page, "Добавить запчасть");
  await page.getByLabel("Наименование запчасти").fill("Рукав");
  await page.getByLabel("Артикул запчасти").fill("рвд-16-900");
  await page.getByLabel("Количество", { exact: true }).fill("2");
  await press(page, "Отправить диспетчеру");
  await answer(page, "Понятно");
  await network.back();
  // The hose is 2 and not 4, so the delivered part and the one typed by hand have become one,
  // under the engineer's name for it. The trailing blank is the missing price: `join` writes null
  // as nothing.
  await expect.poll(parts, { timeout: 60_000 }).toEqual(["Рукав 2 ", "Штуцер 3 "]);

  await reopen(office);
  await press(office, "Вернуть на доработку");
  await office.getByLabel("Что не так с работами").fill("Снимите рукава ближе, номера не видно");
  // The first press opened the form for the reason; this one, of the same name, sends it.
  await press(office, "Вернуть на доработку");
  await answer(office);

  await page.reload();
  await press(page, "Составить дополнение");
  await page.getByLabel("Что вскрылось").fill("Погнут кронштейн рукавов");
  await press(page, "+ Работа");
  await page.getByLabel("Что сделать").fill("Выправить кронштейн");
  await page.getByLabel("Часы").fill("2");
  await press(page, "Подписать у заказчика");
  await page.getByLabel("ФИО представителя заказчика").fill("Лобанов Пётр Сергеевич");
  await page.getByLabel("Должность").fill("Механик");
  // The stroke is drawn before the consent is pressed, as the customer's signature goes with it.
  await sign(page);
  await press(page, "Согласен — подписать");
  await answer(page, "Понятно");
  await shown(page, "Согласовано — подписал Лобанов Пётр Сергеевич, Механик");

  await press(page, "Завершить работы");
  const report = page.getByLabel("Что сделано");
  await expect(report).toHaveValue("Заменил рукава подъёма, проверил под давлением");
  await expect(page.getByLabel("Затрачено часов")).toHaveValue("3,5");
  await report.fill("Заменил рукава подъёма, проверил под давлением. Выправил кронштейн");
  // The 3.5 hours handed in before and the 2 of the addition make 5.5.
  await page.getByLabel("Затрачено часов").fill("5,5");
  await press(page, "Отправить диспетчеру");
  await answer(page, "Понятно");
  // Handing the works in a second time adds no part again.
  expect(await parts()).toEqual(["Рукав 2 ", "Штуцер 3 "]);

  await reopen(office);
  await press(office, "Принять и закрыть");
  const dialog = office.getByRole("alertdialog");
  // Reads the question before answering it, since the answer takes the text away. Each kind of
  // white space becomes a plain blank, so that amounts with no-break spaces can be compared with
  // ordinary text.
  const close = async () => {
    await press(office, "Закрыть и сформировать акт");
    await expect(dialog).toContainText("К оплате");
    const question = await dialog.innerText();
    await answer(office, "Закрыть");
    return question.replace(/\s/g, " ");
  };
  await office.getByLabel("Нормо-час, ₽").fill("3000");
  // The locator is looked up anew at each use: `last()` is «Штуцер» at first, and «Хомут» once the
  // new row is added.
  const prices = office.getByLabel("Цена за ед., ₽");
  await prices.first().fill("2150");
  await prices.last().fill("");
  await press(office, "+ Запчасть");
  await office.getByLabel("Новая запчасть").fill("Хомут");
  await prices.last().fill("50");
  // The prices arrive, and the line is dead before their answer does.
  await demo.fault({ method: "PATCH", path: `${path}/pricing`, lostAnswer: true, deadMs: 6000 });
  // 2 × 2 150 + 50 + 5.5 × 3 000, and 22% on top.
  expect(await close()).toContain("К оплате 25 437,00 ₽. Без цены: Штуцер.");
  // Two dialogs come one after the other, and both must be answered before the prices can be
  // touched again.
  await expect(dialog).toContainText("Дошло ли, пока неизвестно");
  await answer(office);
  await expect(dialog).toContainText("До сервера не дошло. Повторите");
  await answer(office);
  // Ten more for the clamp, with 22% on top, raise the sum by 12.20: from 25 437,00 to 25 449,20.
  await prices.last().fill("60");
  // Now they are saved, and the line breaks before the act is asked for.
  await demo.fault({ method: "POST", path: `${path}/close`, lostRequest: true });
  expect(await close()).toContain("К оплате 25 449,20 ₽. Без цены: Штуцер.");
  await expect(dialog).toContainText("До сервера не дошло. Повторите");
  await answer(office);
  // The second row is «Штуцер». Three at 100 add 300, or 366 with the tax, which gives 25 815,20,
  // and the note on missing prices goes.
  await prices.nth(1).fill("100");
  expect(await close()).toContain("К оплате 25 815,20 ₽. После");
  await answer(office, "Готово");
  expect(await parts()).toEqual(["Рукав 2 2150", "Штуцер 3 100", "Хомут 1 60"]);
});
