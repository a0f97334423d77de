/*
 * Takes repairs through acceptance in a real browser: returning work, checking the correction,
 * pricing the lines and closing with an act. Before chosen steps the tests arm a fault in the demo
 * server, such as an answer lost on its way or an error code, and then check that the page
 * recovers without doing the work twice. Dialogs are dismissed or confirmed through the shared
 * answer helper. A fault has to be armed before the click or page load that it is meant to hit.
 */
import type { Locator, Page } from "@playwright/test";
import { sampleId } from "../demo/sampleId";
import { answer, demo, expect, signIn, test } from "./road";

const ENGINEER = "engineer@service.example.com";
const TITLE = "Заменить стартер мини-экскаватора";

/**
 * The exact match matters: "Вернуть" would otherwise also find "Вернуть на доработку". It takes a
 * locator too, to search within a part of the page.
 */
const button = (page: Page | Locator, name: string) => page.getByRole("button", { name, exact: true });

test("a returned line is measured again, confirmed, priced and closed with an act", async ({
  page,
  browser,
  baseURL,
}) => {
  // Two people work through many screens here, one after the other, so the test gets three
  // minutes.
  test.setTimeout(180_000);
  // Installed before the page first loads, so that the app runs on this clock and it can be wound
  // forward later.
  await page.clock.install();
  await signIn(page, "dispatcher@service.example.com");
  await page.getByRole("button", { name: /^Приёмка работ · / }).click();
  // Outer blocks match these filters along with the card itself. Parents come before their
  // children in the page, so last() picks the innermost. The locator is evaluated at each use and
  // still works after the reload.
  const card = page
    .locator("div")
    // The covered home names the repair as well, but doesn't link to it.
    .filter({ has: page.getByRole("link", { name: TITLE }) })
    .filter({ has: button(page, "Вернуть") });
  await button(card.last(), "Вернуть").click();
  await page.getByLabel("Что не так с работами").fill("Стартер крутит слабо");
  await button(page, "Добавить замечания по строкам").click();
  await page.getByRole("checkbox", { name: /Повторный выезд/ }).click();
  await page.getByRole("radio", { name: "Повторный замер" }).click();
  await page.getByLabel("Замечание", { exact: true }).fill("Измерьте ещё раз");
  // The return reaches the server, but the page isn't told. The card must disappear all the same
  // once the dialog is answered.
  await demo.fault({ method: "POST", path: "/requests/*/acceptance-reviews", lostAnswer: true });
  await button(page, "Вернуть на доработку").last().click();
  await answer(page);
  await expect(card).toHaveCount(0);

  // A context of its own has its own session, so the engineer signs in while the dispatcher stays
  // signed in on the first page.
  const phone = await browser.newContext({ baseURL });
  const engineer = await phone.newPage();
  await signIn(engineer, ENGINEER);
  await engineer.getByText(TITLE).first().click();
  await engineer.getByLabel("Что исправили").fill("Зачистил клеммы");
  await engineer.getByLabel("Повторный замер с единицей измерения").fill("24,6 В");
  await button(engineer, "Сохранить ответ").click();
  // The earlier reading stays next to the new one, so the dispatcher can compare 23,8 with 24,6.
  await expect(engineer.getByText("Было 23,8 В · сейчас 24,6 В")).toBeVisible();
  await button(engineer, "Завершить работы").click();
  await expect(engineer.getByText("Ответы на замечания к выездам готовы")).toBeVisible();
  await engineer.getByLabel("Что сделано").fill("Заменил стартер, зачистил клеммы.");
  await engineer.getByLabel("Затрачено часов").fill("4");
  await button(engineer, "Отправить диспетчеру").click();
  await answer(engineer, "Понятно");
  await phone.close();

  // What was read less than half a minute ago counts as fresh.
  await page.clock.fastForward("00:31");
  await page.reload();
  // Accepting from the list is held up, because the engineer's answer to the remark hasn't been
  // checked yet.
  await button(card.last(), "Принять").click();
  const dialog = page.getByRole("alertdialog");
  await expect(dialog).toContainText("Ответ ждёт проверки");
  await answer(page);
  await button(page, "Проверить ответ").click();
  await expect(page.getByText("Ответ исполнителя · Зачистил клеммы")).toBeVisible();
  await page.getByRole("link", { name: TITLE }).click();
  await button(page, "Принять и закрыть").click();
  await expect(page.getByText("Проверка перед подписанием акта")).toBeVisible();
  // Closing stays blocked until the correction is confirmed; after that the whole notice goes
  // away.
  await expect(button(page, "Закрыть и сформировать акт")).toBeDisabled();
  // The confirmation is stored although its answer is lost, and the notice below must still
  // vanish.
  await demo.fault({ method: "PATCH", path: "/requests/*/acceptance-reviews/*/decision", lostAnswer: true });
  await button(page, "Подтвердить исправление").last().click();
  await expect(page.getByText("Проверка перед подписанием акта")).toHaveCount(0);

  // Typed the way people write sums, with a space between thousands and a decimal comma.
  await page.getByLabel("Цена за ед., ₽").fill("4 200,50");
  await button(page, "+ Запчасть").click();
  await page.getByLabel("Новая запчасть").fill("Клапан");
  await page.getByLabel("Цена за ед., ₽").last().fill("1000");
  // The prices arrive, then the line is dead. Pressed again, they add no second valve.
  await demo.fault({ method: "PATCH", path: "/requests/*/pricing", lostAnswer: true, deadMs: 6000 });
  await button(page, "Закрыть и сформировать акт").click();
  await answer(page, "Закрыть");
  // The first try can't tell whether the prices arrived. The second, made while the line is still
  // dead, knows that it didn't get through, and the dialog words the two differently.
  await expect(dialog).toContainText("Дошло ли, пока неизвестно");
  await answer(page);
  await expect(dialog).toContainText("До сервера не дошло. Повторите");
  await answer(page);
  // The act is made, and the phone does not hear of it.
  await demo.fault({ method: "POST", path: "/requests/*/close", lostAnswer: true });
  await button(page, "Закрыть и сформировать акт").click();
  await answer(page, "Закрыть");
  // Waiting starts before the press, since a download that begins at once would otherwise be
  // missed.
  const download = page.waitForEvent("download");
  await answer(page, "Отправить акт клиенту");
  expect((await download).suggestedFilename()).toBe("АКТ-А-KV-1995.pdf");
  // Prices were sent more than once and the closing lost its answer, yet there must be a single
  // valve.
  await expect(page.getByText("Клапан", { exact: true }).filter({ visible: true })).toHaveCount(1);
});

test("the office hands in the works of a contractor outside the platform", async ({ page }) => {
  await signIn(page, "dispatcher@fleet.example.com");
  await page.getByText("Ремонт поворотного редуктора").first().click();
  // The first step's answer gets lost, and the next step has to be on offer nevertheless.
  await demo.fault({ method: "POST", path: "/requests/*/external-step", lostAnswer: true });
  await button(page, "Подрядчик принял").click();
  await button(page, "Подрядчик на объекте").click();
  await button(page, "Работы сданы").click();
  await page.getByLabel("Что сделал подрядчик").fill("Заменил подшипники поворотного редуктора");
  await page.getByLabel("Сумма по акту, ₽").fill("18 500,50");
  // The text and the sum are filled in, yet handing in stays blocked until a picture is attached.
  await expect(button(page, "Работы сданы").last()).toBeDisabled();
  // As with a download, the wait for the file dialog has to begin before the click that opens it.
  const chooser = page.waitForEvent("filechooser");
  await button(page, "Из галереи").click();
  await (await chooser).setFiles("assets/icon.png");
  await demo.fault({ method: "POST", path: "/requests/*/external-complete", lostAnswer: true });
  await button(page, "Работы сданы").last().click();
  await answer(page);
  await expect(page.getByText("По акту: 18 500,50 ₽")).toBeVisible();
  // Finished work can still be disputed: the button opens the form for describing what is wrong.
  await button(page, "Неисправность повторилась").click();
  await expect(page.getByLabel("Что не так с работами")).toBeVisible();
});

test("an act waits for its client's rate, and for the name of each line with a price", async ({
  page,
  network,
}) => {
  // The request has no rate of its own.
  await network.change(`/requests/${sampleId("request", 5)}`, { laborRate: null });
  // With no rate on the request the form has to ask the client for one. The figure is an easy one
  // to recognise in the field further down.
  await network.change("/clients/*", { laborRate: 3456 });
  // Armed before signing in, so that the client's rate fails to load when the closing form asks
  // for it. "Повторить" then gets it.
  await demo.fault({ path: "/clients/*", code: "NOT_FOUND", message: "Не найдено" });
  await signIn(page, "dispatcher@service.example.com");
  await page.getByRole("button", { name: /^Приёмка работ · / }).click();
  await page.getByRole("link", { name: TITLE }).click();
  await button(page, "Принять и закрыть").click();
  await expect(page.getByText(/^Ставка клиента не загрузилась/)).toBeVisible();
  await button(page, "Повторить").click();
  await expect(page.getByLabel("Нормо-час, ₽")).toHaveValue("3456");
  await expect(page.getByText(/^Ставка клиента не загрузилась/)).toHaveCount(0);

  await button(page, "+ Запчасть").click();
  // A line just added isn't complained about. It needs a name only once it has a price, as the
  // steps below show.
  await expect(page.getByText("Укажите наименование")).toHaveCount(0);
  await page.getByLabel("Цена за ед., ₽").last().fill("1000");
  await expect(page.getByText("Укажите наименование")).toBeVisible();
  await expect(page.getByText("Не хватает: наименование запчасти")).toBeVisible();
  await expect(button(page, "Закрыть и сформировать акт")).toBeDisabled();
  await page.getByLabel("Новая запчасть").fill("Клапан");
  await expect(button(page, "Закрыть и сформировать акт")).toBeEnabled();
});

test("a work that is slow to load hides no other, and a closing that fails can be tried again", async ({
  page,
}) => {
  const path = `/requests/${sampleId("request", 5)}`;
  await signIn(page, "dispatcher@service.example.com");
  // Keeps back the answer for one request until release() is called, while the others load as
  // usual.
  await demo.fault({ path, held: true });
  await page.getByRole("button", { name: /^Приёмка работ · / }).click();
  const works = page.getByRole("link", { name: /^KV-\d+/ });
  // Waits until some other work is listed. Without it the check for zero on the next line could
  // pass on a page that is still empty.
  await expect(works).not.toHaveCount(0);
  await expect(page.getByRole("link", { name: TITLE })).toHaveCount(0);
  await demo.release();
  await expect(works.last()).toContainText(TITLE);

  await page.getByRole("link", { name: TITLE }).click();
  // The same request now fails when the closing form loads it, and "Повторить" has to bring the
  // form up.
  await demo.fault({ path, code: "NOT_FOUND", message: "Не найдено" });
  await button(page, "Принять и закрыть").click();
  await expect(page.getByText("Не удалось загрузить. Проверьте связь")).toBeVisible();
  await button(page, "Повторить").click();

  // The prices are saved, and the act is refused.
  const close = button(page, "Закрыть и сформировать акт");
  // Emptied on purpose, so that the dialog has a line to name under "Без цены" and an empty price
  // has to survive the refusal.
  await page.getByLabel("Цена за ед., ₽").fill("");
  await button(page, "+ Запчасть").click();
  await page.getByLabel("Новая запчасть").fill("Клапан");
  await page.getByLabel("Цена за ед., ₽").last().fill("1000");
  // Remembered to show that the refused closing leaves the total as it was.
  const sum = await page.getByTestId("close-totals").innerText();
  await demo.fault({
    method: "POST",
    path: "/requests/*/close",
    code: "VALIDATION_ERROR",
    message: "Нет акта",
  });
  await close.click();
  const dialog = page.getByRole("alertdialog");
  await expect(dialog).toContainText(/К оплате [\d\s]+,\d\d ₽\. Без цены: /);
  await answer(page, "Закрыть");
  await expect(dialog).toContainText("Нет акта");
  await answer(page);
  // The new part was saved before the act was refused, so it is now an ordinary line and no longer
  // a field for a new one.
  await expect(page.getByLabel("Новая запчасть")).toHaveCount(0);
  // The price left empty must come back empty and not as zero, while the valve keeps its 1000.
  await expect(page.getByLabel("Цена за ед., ₽").first()).toHaveValue("");
  await expect(page.getByLabel("Цена за ед., ₽").last()).toHaveValue("1000");
  expect(await page.getByTestId("close-totals").innerText()).toBe(sum);
  await close.click();
  await answer(page, "Закрыть");
  await answer(page, "Готово");
  // The second closing goes through and must not have added the valve again.
  await expect(page.getByText("Клапан", { exact: true }).filter({ visible: true })).toHaveCount(1);
});
