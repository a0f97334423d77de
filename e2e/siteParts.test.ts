/*
 * Follows parts from a request for prices to the engineer who receives them. In the first test a
 * buyer, a seller and an engineer work in separate browser contexts on one order, and each waits
 * for the step before: the offer needs the request, the shipping needs the choice and the payment,
 * the receipt needs the shipping. Several answers are lost on the way, and the engineer does his
 * part without a network. The second test begins with an order from the samples, receives it into
 * a warehouse through calls, and checks that the engineer confirms it with a photo.
 */
import { sampleId } from "../demo/sampleId";
import { answer, colleague, demo, expect, photograph, press, signIn, test } from "./road";

const REPAIR = "Течёт гидроцилиндр стрелы";

test("parts are asked for, sold and sent straight to the machine, where the engineer takes them without a network", async ({
  page,
  browser,
  baseURL,
  network,
}) => {
  test.setTimeout(180_000);
  const buyer = await (await browser.newContext({ baseURL })).newPage();
  await signIn(buyer, "dispatcher@service.example.com");
  await buyer.getByText(REPAIR).first().click();
  await press(buyer, "Запросить цены");
  await expect(buyer.getByLabel("Марка")).toHaveValue("Горан");
  await buyer.getByLabel("Наименование").first().fill("Рукав высокого давления");
  await buyer.getByLabel("Количество").first().fill("2");
  await buyer.getByRole("radio", { name: "На объект" }).click();
  // Sent without a part number first, so the form has to ask for one. The number is then typed in
  // small letters, while the seller's side shows it in capitals.
  await press(buyer, "Отправить запрос");
  await expect(buyer.getByText("Укажите артикул")).toBeVisible();
  await buyer.getByLabel("Артикул").first().fill("рвд-16-900");
  // The dots in this pattern stand for whatever space the number format puts between the thousands
  // and before the currency sign, since a plain space would not match a non-breaking one.
  await expect(buyer.getByText(/В прайсах: от 2.150.₽\s· у 1 поставщика/)).toBeVisible();
  // An own supplier lists it too: he gets a link.
  await press(buyer, /^Гидросила: 1.980 ₽/);
  await expect(buyer.getByRole("checkbox", { name: /^Гидросила/ })).toBeChecked();
  await demo.fault({ method: "POST", path: "/part-quotes", lostAnswer: true });
  await press(buyer, "Отправить запрос");
  await answer(buyer);

  const seller = await (await browser.newContext({ baseURL })).newPage();
  await signIn(seller, "dispatcher@solo.example.com");
  await seller.getByTestId("tab-profile").click();
  await press(seller, "Запчасти — продажи");
  await press(seller, /^Горан .*не отвечали.* · 1 поз\. · есть в прайсе: 1 поз\.$/);
  await seller.getByLabel("Цена РВД-16-900").fill("дорого");
  await expect(seller.getByText("Введите число")).toBeVisible();
  await expect(seller.getByRole("button", { name: "Отправить предложение" })).toBeDisabled();
  await press(seller, "Подставить из прайса");
  // The price list gives 2150 for one hose and the buyer asked for 2, which makes 4300.
  await expect(seller.getByText(/^Итого 4.300.₽ с НДС\s· с ценой 1\sиз 1$/)).toBeVisible();
  await demo.fault({ method: "PUT", path: "/parts-market/*/offer", lostAnswer: true });
  await press(seller, "Отправить предложение");
  await answer(seller);

  await buyer.reload();
  await press(buyer, "Выбрать: ИП Ершов П. С.");
  await answer(buyer);
  // Too late: he has sold at the price that the buyer saw.
  await seller.getByLabel("Цена РВД-16-900").fill("2500");
  await press(seller, "Обновить предложение");
  await answer(seller);
  await expect(seller.getByText("Покупатель выбрал вас")).toBeVisible();
  // The 2500 typed above must not stay in the field: it returns to 2150, the price at which the
  // buyer chose this offer.
  await expect(seller.getByLabel("Цена РВД-16-900")).toHaveValue("2150");
  await press(seller, "Оплата получена");
  await seller.getByLabel("Накладная").fill("УПД 77");
  await demo.fault({ method: "POST", path: "/parts-market/*/ship", lostAnswer: true });
  await press(seller, "Отгружено");
  await answer(seller);

  const engineer = await colleague("engineer@service.example.com");
  // This must be the request titled REPAIR, since the engineer opens it by that title below and
  // goes on from the arrival made here through calls.
  const repair = `/requests/${sampleId("request", 1)}`;
  await engineer(`${repair}/accept`);
  await engineer(`${repair}/arrive`);
  await photograph(engineer, repair);
  await signIn(page, "engineer@service.example.com");
  await page.getByText(REPAIR).first().click();
  await expect(page.getByText("Запчасти едут на объект")).toBeVisible();
  // From here to network.back() both the receipt and the report are made without a network, so the
  // page has to keep them and send them later.
  await network.cut();
  await press(page, "Получил на объекте");
  await answer(page);
  await expect(page.getByRole("button", { name: "Получил на объекте" })).toHaveCount(0);
  // The report can't know of these parts yet, and takes them along all the same.
  await press(page, "Завершить работы");
  await page.getByLabel("Замер · Проверить давление под нагрузкой").fill("320");
  await page.getByLabel("Что сделано").fill("Заменил рукава стрелы, проверил под давлением");
  await page.getByLabel("Затрачено часов").fill("3");
  await press(page, "Отправить диспетчеру");
  await answer(page, "Понятно");
  await network.back();
  // The longer timeout leaves the page time to notice the network and to send what it kept. Both
  // hoses must then count as received and stand in the report.
  await expect(page.getByText("Израсходованные запчасти")).toBeVisible({ timeout: 40_000 });
  await expect(page.getByText("Рукав высокого давления · РВД-16-900")).toBeVisible();
  await expect(page.getByText("Получено 2 из 2 шт · Получено")).toBeVisible();
});

test("parts that came into the warehouse wait until their engineer shows that he has them", async ({
  page,
}) => {
  const buyer = await colleague("dispatcher@service.example.com");
  const order = `/part-quotes/${sampleId("quote", 118)}`;
  const [{ id: warehouseId }] = await buyer("/warehouses", undefined, "GET");
  await buyer(`${order}/receive`, { warehouseId, toRequest: true });

  await signIn(page, "engineer@service.example.com");
  await page.getByText("Не поднимает стрелу крана").first().click();
  await expect(page.getByText("Ждём подтверждение инженера с фото")).toBeVisible();
  const confirm = page.getByRole("button", { name: "Подтвердить получение" }).first();
  await expect(confirm).toBeDisabled();
  // The wait begins before the click that opens the file chooser, or the event could pass unheard.
  // It is not awaited here, because the test would then stand still before that click.
  const chooser = page.waitForEvent("filechooser");
  await page.getByTestId("picked-photos-camera").first().click();
  await (await chooser).setFiles("assets/icon.png");
  await demo.fault({ method: "POST", path: "/requests/*/engineer-part-receipts/*", lostAnswer: true });
  await confirm.click();
  await expect(page.getByText(/^Инженер подтвердил /)).toBeVisible();
  await expect(page.getByText("Ждём подтверждение инженера с фото")).toHaveCount(0);
});
