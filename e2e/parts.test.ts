/*
 * Walks the purchase of spare parts in the browser, from asking for prices to receipt, claim,
 * return and a visit that uses the parts. The first test plays buyer and seller in two browser
 * contexts: the path of the buyer's quote leads the seller to the same quote, and each side
 * reloads to see the other's last step. The second test starts from sample quotes, the third from
 * the list of suppliers. Faults are armed shortly before the step they are meant for, and the
 * screen must still reach the right state.
 */
import { sampleId } from "../demo/sampleId";
import { answer, colleague, demo, expect, press, signIn, takePhoto, test } from "./road";

const REPAIR = "Греется двигатель бульдозера";
/**
 * The form takes dates as dd.mm.yyyy: 2026-03-04 is split, reversed and joined into 04.03.2026.
 * The day is the one in UTC.
 */
const in3Days = new Date(Date.now() + 3 * 86_400_000)
  .toISOString()
  .slice(0, 10)
  .split("-")
  .reverse()
  .join(".");

test("prices are asked for and compared, an analog is bought, and one piece of it is missing", async ({
  page,
  browser,
  baseURL,
}) => {
  // The config has the same limit, but this call overrides it, so a change there alone won't reach
  // this test.
  test.setTimeout(180_000);
  await signIn(page, "dispatcher@service.example.com");
  await page.getByText(REPAIR).first().click();
  await press(page, "Запросить цены");
  await page.getByLabel("Наименование").fill("Рукав высокого давления");
  await page.getByLabel("Артикул").fill("РВД 16-900");
  await page.getByLabel("Количество").fill("3");
  // Each dot in the pattern takes any one character, so a no-break space in the price matches as
  // well as a plain one.
  await expect(page.getByText(/^В прайсах: от 2.150.₽/)).toBeVisible();
  await press(page, /^Гидросила: 1.980 ₽/);
  await demo.fault({ method: "POST", path: "/part-quotes", lostAnswer: true });
  await press(page, "Отправить запрос");
  await answer(page);
  await expect(page.getByText("Предложений пока нет — придут уведомлением.")).toBeVisible();
  // The quote exists only now, so its address is read from the page. The seller's page and the
  // direct calls below are built from it.
  const path = new URL(page.url()).pathname;

  const seller = await (await browser.newContext({ baseURL })).newPage();
  await signIn(seller, "dispatcher@solo.example.com");
  await seller.goto(path.replace("part-quotes", "parts-market"));
  await seller.getByRole("radio", { name: "Аналог", exact: true }).click();
  await seller.getByLabel("Цена РВД 16-900").fill("1900");
  await seller.getByLabel("Аналог РВД 16-900").fill("РВД-16-950");
  await seller.getByLabel("Срок, дней").fill("6");
  await press(seller, "Отправить предложение");
  await answer(seller);
  const office = await colleague("dispatcher@service.example.com");
  // The ids of the invitation and of the line come from the server, as the screen doesn't give
  // them.
  const { invites, lines } = await office(path, undefined, "GET");
  const offer = { deliveryDays: 2, lines: [{ quoteLineId: lines[0].id, price: 2300 }] };
  // A second offer to compare with: 2300 in 2 days, against the seller's analog at 1900 in 6 days.
  await office(`${path}/invites/${invites[0].id}/offer`, offer);

  await page.reload();
  // Only the form of the text is checked, so other sample prices don't break this line.
  await expect(page.getByText(/^\+\d+ % к покупке/)).toBeVisible();
  await press(page, "Запросить ускорение");
  await page.getByLabel("Дата ускоренной поставки").fill(in3Days);
  // Two of the three pieces are asked for sooner, so the quantity here differs from the one
  // ordered.
  await page.getByLabel("Рукав высокого давления · количество").fill("2");
  await press(page, "Отправить запрос ускорения");
  await expect(page.getByText("Ждём ответа поставщика")).toBeVisible();
  await seller.reload();
  await press(seller, "Предложить условия");
  await expect(seller.getByText("Условия ускорения предложены")).toBeVisible();
  // The seller's terms come in with a reload, and without it there would be nothing to agree to.
  await page.reload();
  await press(page, "Согласовать ускорение");
  await expect(page.getByText("Ускорение согласовано")).toBeVisible();
  await demo.fault({ method: "POST", path: "/part-quotes/*/choose", lostAnswer: true });
  await press(page, /^Выбрать: ИП/);
  // The seller offered another article than the one asked for, so the buyer must agree to the
  // replacement by name before the order is made.
  await expect(page.getByRole("alertdialog")).toContainText("РВД 16-900 → РВД-16-950");
  await answer(page, "Согласовать");
  await expect(page.getByRole("alertdialog")).toContainText("Поставщик выбран");
  await answer(page);

  await seller.reload();
  await press(seller, "Отгружено");
  await answer(seller);
  await page.reload();
  await press(page, "Зафиксировать расхождение");
  await page.getByRole("radio", { name: "Недостача" }).click();
  await page.getByLabel(/^Расхождение, количество/).fill("1");
  // The field follows the shortage: 3 ordered less 1 missing leaves 2.
  await expect(page.getByLabel(/^Пришло/)).toHaveValue("2");
  // A quantity alone is not enough to receive the parts. The reason, the photo and the warehouse
  // are given below before the button is pressed.
  await expect(page.getByRole("button", { name: "Получено", exact: true })).toBeDisabled();
  await page.getByLabel(/^Причина/).fill("В коробке два");
  await takePhoto(page, "Из галереи");
  await page.getByRole("radio", { name: "Главный склад" }).click();
  await demo.fault({ method: "POST", path: "/part-quotes/*/receipt-discrepancies", lostAnswer: true });
  await press(page, "Получено");
  await expect(page.getByRole("alertdialog")).toContainText("Расхождения сохранены");
  await answer(page);
  await expect(page.getByText("Рукав высокого давления: получено 2 из 3 шт")).toBeVisible();
  await expect(page.getByRole("img", { name: "Фото расхождения" })).toBeVisible();
  await press(page, "Обратиться к поставщику");
  await press(page, "Отправить обращение");

  await seller.reload();
  await press(seller, "Ответить на обращение");
  await seller.getByLabel("Согласованный срок").fill(in3Days);
  await press(seller, "Сохранить ответ");
  await page.reload();
  // The seller filled in only the date, so a replacement is what his form answers with when no
  // other decision is picked.
  await expect(page.getByText(`Решение · Замена · до ${in3Days}`)).toBeVisible();

  await page.goto("/");
  await page.getByText(REPAIR).first().click();
  await press(page, "Запланировать работы с полученными запчастями");
  await page.getByRole("radio", { name: /^Зуев/ }).click();
  await page.getByLabel("Длительность, минут").fill("60");
  await page.getByLabel("Искать с даты").fill(in3Days);
  await press(page, "Подобрать время выезда");
  await page.getByRole("radio", { name: /09:00/ }).click();
  await page.getByLabel("Что сделать на выезде").fill("Поставить два рукава");
  // Two is what came, not the three that were ordered.
  await page.getByLabel(/^Рукав высокого давления/).fill("2");
  await press(page, "Назначить выезд");
  await expect(page.getByText("Поставить два рукава")).toBeVisible();
});

test("parts are ordered line by line; of another order the rest is asked for anew, and a broken one goes back", async ({
  page,
}) => {
  // Shorter than the 180 seconds of the config, and for this test alone.
  test.setTimeout(120_000);
  await signIn(page, "dispatcher@service.example.com");
  // A sample quote that already has its offers, so no seller is needed here.
  await page.goto(`/part-quotes/${sampleId("quote", 121)}`);
  await press(page, "Выбрать поставщиков по строкам");
  await press(page, "Поставщик · РВД-16-900");
  await page.getByRole("radio", { name: /^Гидросила/ }).click();
  await press(page, "Поставщик · ПП-35");
  await page.getByRole("radio", { name: /^ИП Ершов/ }).click();
  await demo.fault({ method: "POST", path: "/part-quotes/*/choose-lines", lostAnswer: true });
  // The 2 is the number of orders: the two lines went to two different suppliers.
  await press(page, /^Оформить заказы · 2 · /);
  await answer(page, "Согласовать");
  await expect(page.getByRole("alertdialog")).toContainText("Заказы оформлены");
  await answer(page);
  await expect(page.getByText("Заказано · ПП-35")).toBeVisible();
  // Once the lines are ordered one by one, no supplier can be chosen for the whole quote.
  await expect(page.getByRole("button", { name: /^Выбрать: / })).toHaveCount(0);

  await page.goto(`/part-quotes/${sampleId("quote", 109)}`);
  await press(page, "Закрыть с недопоставкой");
  await demo.fault({ method: "POST", path: "/part-quotes/*/close-order", lostAnswer: true });
  await answer(page, "Закрыть");
  await press(page, "Возврат поставщику");
  await page.getByLabel("Вернуть: РВД-16-900").fill("1");
  await press(page, "Оформить возврат");
  // A return without a reason is refused. The fault is armed only after this, so that it meets the
  // attempt that has one.
  await expect(page.getByRole("alertdialog")).toContainText("Напишите причину");
  await answer(page);
  await page.getByLabel("Причина возврата").fill("Трещина в обжиме");
  await demo.fault({ method: "POST", path: "/part-quotes/*/return", lostAnswer: true });
  await press(page, "Оформить возврат");
  await answer(page);
  // Received and returned are separate figures: 4 of 10 came, and the 1 sent back is named beside
  // them.
  await expect(page.getByText("получено 4 из 10 шт, возвращено 1")).toBeVisible();
  await press(page, "Дозаказать недостающее");
  await demo.fault({ method: "POST", path: "/part-quotes/*/order-shortage", lostAnswer: true });
  await press(page, "Отправить дозаказ");
  await expect(page.getByText("Предложений пока нет — придут уведомлением.")).toBeVisible();
  // The order for the shortage opened a quote of its own, and the repeat has to start from the old
  // one.
  await page.goBack();
  await press(page, "Заказать ещё раз");
  await demo.fault({ method: "POST", path: "/part-quotes/*/repeat", lostAnswer: true });
  await answer(page, "Отправить");
  await expect(page.getByRole("alertdialog")).toContainText("ИП Ершов П. С., ответ придёт уведомлением");
  await answer(page);
  await expect(page.getByText(/адресно: ИП Ершов/)).toBeVisible();
});

test("a new supplier is one, however often he is typed on a dead line", async ({ page }) => {
  await signIn(page, "dispatcher@service.example.com");
  await page.goto("/part-quotes/suppliers");
  const dialog = page.getByRole("alertdialog");
  // Both calls expect the dialog that leaves the outcome unknown, so the second has to run while
  // the line is still dead.
  const save = async () => {
    await press(page, "Добавить поставщика");
    await page.getByLabel("Название").fill("Гидромаш");
    await page.getByLabel(/^Почта/).fill("Zakaz@gidromash.example.com");
    await press(page, "Сохранить");
    await expect(dialog).toContainText("Дошло ли, пока неизвестно");
    await answer(page);
  };
  await demo.fault({ method: "POST", path: "/supplier-contacts", lostAnswer: true, deadMs: 6000 });
  await save();
  await press(page, "Отмена");
  await save();
  // No button brings this dialog: it comes once the line is back. The wait of 15 seconds leaves
  // room for the 6 seconds of silence.
  await expect(dialog).toContainText("Гидромаш — в «Моих поставщиках»", { timeout: 15_000 });
  await answer(page);
  await expect(page.getByText("Гидромаш", { exact: true })).toHaveCount(1);
  // One row on the screen could also hide a repeated request, so the server's log is counted too:
  // two saves, one POST.
  const added = (await demo.log()).filter(({ what }) => what === "POST /supplier-contacts");
  expect(added).toHaveLength(1);
});
