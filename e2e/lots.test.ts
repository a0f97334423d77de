/*
 * Takes spare parts through quarantine, returns to the supplier, overdue obligations and the
 * counting of cells, mostly as several users see the same record. Each test signs in and works
 * through the screens, and many steps lose an answer or a request on purpose, so that the next
 * check shows whether the step was done once, not at all or twice. Where two people are involved,
 * each has a page of his own, and a page opened earlier is reloaded before it goes on, unless its
 * old state is the very thing under test.
 */
import type { Page } from "@playwright/test";
import { answer, demo, expect, press, signIn, test } from "./road";

/**
 * Attaches the same picture wherever a form wants a file. The chooser is awaited before the press
 * that opens it, and the helper returns only when the file's name is shown as a button, so callers
 * can save at once.
 */
async function attach(page: Page, button: string) {
  const chooser = page.waitForEvent("filechooser");
  await press(page, button);
  await (await chooser).setFiles("assets/icon.png");
  await expect(page.getByRole("button", { name: "icon.png", exact: true })).toBeVisible();
}

test("damaged parts go from quarantine back to their supplier, who pays for what he did not accept", async ({
  page,
}) => {
  await signIn(page, "dispatcher@service.example.com");
  await page.getByTestId("tab-stock").click();
  await press(page, "Очередь карантина");
  await press(page, "Ответственный и срок");
  await page.getByRole("radio", { name: "Белова Анна Сергеевна" }).click();
  await page.getByLabel("Срок", { exact: true }).fill("20.01.2030");
  await press(page, "Сохранить срок");
  await expect(page.getByText("Принять решение · до 20.01.2030")).toBeVisible();

  // The answers are lost on the way: the lot tells that the decisions were taken.
  await press(page, "Отправить на восстановление");
  await page.getByLabel("Количество решения").fill("1");
  await page.getByLabel("Основание решения").fill("Заменить обжим");
  await demo.fault({ method: "PATCH", path: "/stock/lots/*", lostAnswer: true });
  await press(page, "Отправить на восстановление");
  // One piece has gone to repair and two are left. Had the lost answer led to a second sending,
  // only one would be left.
  await expect(page.getByText("Осталось в карантине · 2 шт · На восстановлении 1")).toBeVisible();

  // This one never arrives. What is decided in its place is another decision.
  await press(page, "Вернуть поставщику");
  await page.getByLabel("Количество решения").fill("1");
  await page.getByLabel("Основание решения").fill("Брак");
  await demo.fault({ method: "PATCH", path: "/stock/lots/*", lostRequest: true });
  await press(page, "Вернуть поставщику");
  await expect(page.getByRole("alert")).toBeVisible();
  // The lost decision was about one piece, this one is about both that remain. If the first had
  // arrived after all, or were sent again, two pieces could no longer be returned and the
  // quarantine would not end up empty like this.
  await page.getByLabel("Количество решения").fill("2");
  await page.getByLabel("Основание решения").fill("Заводской брак");
  await demo.fault({ method: "PATCH", path: "/stock/lots/*", lostAnswer: true });
  await press(page, "Вернуть поставщику");
  await expect(page.getByText("Карантин пуст.")).toBeVisible();

  await press(page, "Партии запчастей");
  await page.getByLabel("Номер партии").fill("рвд-2604");
  // Exactly one shipment: the decision that never arrived has left no trace.
  await expect(page.getByText(/^Отправка поставщику\s· номер не указан/)).toHaveCount(1);
  await press(page, "Подтверждение возврата");
  await page.getByLabel("Номер отправки").fill("ТК-77");
  await page.getByLabel("Поставщик принял").fill("1");
  await attach(page, "Приложить накладную");
  // Without a method the fault is matched by its path alone.
  await demo.fault({ path: "/stock/lots/*/supplier-returns/*", lostAnswer: true });
  await press(page, "Сохранить возврат");
  // Of the 2 pieces sent the supplier took 1, so 2 - 1 = 1 still waits for confirmation. This is
  // the piece that the dispute below is about.
  await expect(page.getByText("Отправлено 2 · принято 1 · ждём подтверждения 1 шт")).toBeVisible();
  // The paper attached to the return must come back from the server under its own name.
  const paper = page.waitForEvent("download");
  await press(page, "Накладная · icon.png");
  expect((await paper).suggestedFilename()).toBe("icon.png");

  // A colleague was first: the form keeps its text, and opened anew it acts on the fresh record.
  await press(page, "Зафиксировать расхождение");
  await page.getByLabel("Срок решения").fill("01.02.2030");
  await page.getByLabel("Причина расхождения").fill("Одну не приняли");
  await demo.fault({
    method: "POST",
    path: "/stock/lots/*/supplier-returns/*/dispute",
    code: "STALE_VERSION",
  });
  await press(page, "Сохранить спор");
  await expect(page.getByRole("alert")).toBeVisible();
  await expect(page.getByLabel("Причина расхождения")).toHaveValue("Одну не приняли");
  await press(page, "Отмена");
  await press(page, "Зафиксировать расхождение");
  await page.getByLabel("Срок решения").fill("01.02.2030");
  await page.getByLabel("Причина расхождения").fill("Одну не приняли");
  await press(page, "Сохранить спор");
  await expect(page.getByText("Спорное количество · 1 · срок 01.02.2030 · Одну не приняли")).toBeVisible();
  await press(page, "Закрыть спор");
  await page.getByLabel("Как решили спор").fill("Вернут деньги");
  // The button has the same label as when the dispute was opened, but now it sends the way it was
  // settled.
  await press(page, "Сохранить спор");

  await press(page, "Записать решение поставщика");
  await page.getByRole("radio", { name: "Возврат денег" }).click();
  await page.getByLabel("Обещанный срок").fill("10.02.2030");
  // The sum is typed with a decimal comma. The same 1500,5 is received below, so the promise is
  // met in full by one payment.
  await page.getByLabel("Обещанная сумма, ₽").fill("1500,5");
  await press(page, "Сохранить");
  await press(page, "Записать получение");
  await page.getByLabel("Фактическая дата").fill("09.02.2030");
  await page.getByLabel("Получено за этот раз").fill("1500,5");
  await page.getByLabel("Результат исполнения").fill("Пришло на счёт");
  // Date, sum and result are filled in by now, and saving is still barred: a receipt needs a
  // document as proof. Once one is attached, the same button works.
  await expect(page.getByRole("button", { name: "Сохранить", exact: true })).toBeDisabled();
  await attach(page, "Приложить документ об исполнении");
  await press(page, "Сохранить");
  await expect(page.getByText("Возврат денег · обещано до 10.02.2030 · исполнено 09.02.2030")).toBeVisible();
});

test("a late supplier is handed to the manager, whose instruction is carried out and accepted", async ({
  page,
  browser,
  baseURL,
}) => {
  await signIn(page, "dispatcher@service.example.com");
  await page.getByTestId("tab-stock").click();
  await press(page, "Просроченные обязательства поставщиков");
  await press(page, "Передать руководителю");
  await page.getByLabel("Причина передачи руководителю").fill("Не отвечают");
  await press(page, "Сохранить");
  await expect(page.getByText(/^Передано руководителю\s· Не отвечают/)).toBeVisible();

  // A separate context keeps the manager's sign-in apart from the dispatcher's, so both can be at
  // work at once. With baseURL, short addresses such as /stock work there too.
  const manager = await (await browser.newContext({ baseURL })).newPage();
  await signIn(manager, "manager@service.example.com");
  await manager.getByTestId("tab-stock").click();
  await press(manager, "Передано руководителю");
  await press(manager, "Записать решение руководителя");
  await manager.getByRole("radio", { name: "Белова Анна Сергеевна" }).click();
  await manager.getByLabel("Срок поручения").fill("01.02.2030");
  await manager.getByLabel("Решение руководителя").fill("Отправить претензию");
  await press(manager, "Назначить поручение");
  await expect(manager.getByText("Белова Анна Сергеевна · до 01.02.2030")).toBeVisible();

  // This page was opened before the manager gave his instruction, so it is loaded again to show
  // it.
  await page.reload();
  await press(page, "Передано руководителю");
  await press(page, "Записать результат поручения");
  await page.getByLabel("Что сделано по поручению").fill("Претензия отправлена");
  await press(page, "Сохранить результат");
  await expect(page.getByText("Ожидает проверки руководителя")).toBeVisible();

  await manager.goto("/stock?supplierTasks=review");
  // A second tab in the manager's own context shares his sign-in. It has to show the task before
  // the first tab accepts the result: opened later, it would find an empty list and nothing to
  // send back.
  const late = await manager.context().newPage();
  await late.goto("/stock?supplierTasks=review");
  await expect(late.getByText("Претензия отправлена")).toBeVisible();
  await press(manager, "Принять результат");
  await expect(manager.getByText("Поручений нет")).toBeVisible();
  // Whoever was second hears so, although the card leaves the list.
  await press(late, "Вернуть на доработку");
  await late.getByLabel("Что нужно доделать").fill("Приложить ответ");
  await press(late, "Вернуть поручение");
  await answer(late);
  await expect(late.getByText("Поручений нет")).toBeVisible();
});

test("a search that finds thousands of positions to count shows thirty, and more when asked", async ({
  page,
}) => {
  await signIn(page, "dispatcher@factory.example.com");
  await page.getByTestId("tab-stock").click();
  await press(page, "Пересчёт по ячейкам");
  const found = page.getByRole("button", { name: /^ГР-/ }).filter({ visible: true });
  const search = page.getByLabel("Артикул или название детали");
  await search.fill("гр");
  // The list grows by thirty at a time: 30 at first, 60 after one press.
  await expect(found).toHaveCount(30);
  await press(page, "Показать ещё");
  await expect(found).toHaveCount(60);
  // A changed search starts again from the first thirty, although sixty were shown for the text
  // before it.
  await search.fill("гр-");
  await expect(found).toHaveCount(30);
});

test("a cell is counted, counted again, and the difference approved", async ({ page, browser, baseURL }) => {
  await signIn(page, "dispatcher@service.example.com");
  await page.getByTestId("tab-stock").click();
  await press(page, "Пересчёт по ячейкам");
  await page.getByLabel("Артикул или название детали").fill("ФТ-0412");
  // Choosing the part below starts the count, and the answer to that is lost. The form for the
  // first cell must open all the same.
  await demo.fault({ method: "POST", path: "/stock/cell-counts", lostAnswer: true });
  await press(page, "ФТ-0412 · Фильтр топливный · Главный склад");
  await page.getByLabel("Код ячейки").fill("C7");
  await page.getByLabel("Фактическое количество, шт").fill("1,005");
  // An amount of 1,005 must keep the button disabled, while the 5 typed next can be saved.
  await expect(page.getByRole("button", { name: "Сохранить ячейку" })).toBeDisabled();
  await page.getByLabel("Фактическое количество, шт").fill("5");
  // The next cell is typed while the first one is on its way.
  await demo.fault({ method: "PUT", path: "/stock/cell-counts/*", held: true });
  await press(page, "Сохранить ячейку");
  await page.getByLabel("Код ячейки").fill("C8");
  await demo.release();
  // The difference is what was counted less what the books say: 5 - 7 = -2.
  await expect(page.getByText("По учёту 7 · По ячейкам 5 · Разница -2 шт")).toBeVisible();
  // The late answer about C7 must not clear or replace the code typed since.
  await expect(page.getByLabel("Код ячейки")).toHaveValue("C8");
  // The cell that was only begun is emptied, so that the count is handed over with C7 alone.
  await page.getByLabel("Код ячейки").fill("");
  await page.getByLabel("Фактическое количество, шт").fill("");
  await demo.fault({ method: "PUT", path: "/stock/cell-counts/*", lostAnswer: true });
  await press(page, "Передать на проверку");
  await answer(page, "Передать");
  await expect(page.getByRole("heading", { name: "ФТ-0412 · На проверке" })).toBeVisible();

  const manager = await (await browser.newContext({ baseURL })).newPage();
  await signIn(manager, "manager@service.example.com");
  await manager.getByTestId("tab-stock").click();
  await press(manager, "Пересчёт по ячейкам");
  await press(manager, "ФТ-0412 · Главный склад · На проверке");
  await press(manager, "Пересчитать C7");
  await manager.getByLabel("Причина возврата").fill("За коробкой лежат ещё");
  await press(manager, "Вернуть на пересчёт");
  // The first result of 5 stays beside the cell while it waits to be counted again, and the later
  // line "5 → 6" shows both counts.
  await expect(manager.getByText("C7 · 5 → Ждёт пересчёта")).toBeVisible();

  await page.reload();
  await press(page, "ФТ-0412 · Главный склад · Пересчёт");
  await press(page, "Пересчитать C7");
  await page.getByLabel("Фактическое количество, шт").fill("6");
  await press(page, "Сохранить ячейку");
  await expect(page.getByText("C7 · 5 → 6")).toBeVisible();
  await press(page, "Передать на проверку");
  await answer(page, "Передать");
  await expect(page.getByRole("heading", { name: "ФТ-0412 · На проверке" })).toBeVisible();

  // The manager's page still shows the count that he sent back. Only a fresh one offers the result
  // for approval.
  await manager.reload();
  await press(manager, "ФТ-0412 · Главный склад · На проверке");
  await press(manager, "Подтвердить остаток");
  await expect(manager.getByRole("heading", { name: "ФТ-0412 · Подтверждено" })).toBeVisible();
});

test("a factory finds where its lot works and asks the owner to look at the machine", async ({ page }) => {
  await signIn(page, "admin@factory.example.com");
  await page.getByTestId("tab-stock").click();
  await press(page, "Партии запчастей");
  await page.getByLabel("Номер партии").fill("гн-300");
  await press(page, "Запросить проверку машины");
  await page.getByLabel("Что проверить").fill("Люфт вала насоса");
  // The lost answer must still end in the state of waiting for the inspection, which shows that
  // the question has reached the server.
  await demo.fault({ path: "/stock/lots/shared/*/check", lostAnswer: true });
  await press(page, "Отправить владельцу");
  await expect(page.getByText("Ждём осмотра")).toBeVisible();
});

test("a part found by the search shows where it is free", async ({ page }) => {
  await signIn(page, "dispatcher@service.example.com");
  await page.getByTestId("home-search").click();
  await page.getByLabel("Что найти").fill("РВД-16");
  // The link carries both the article and the part's name, though only the start of the article
  // was typed.
  await page.getByRole("link", { name: /РВД-16-900 · Рукав высокого давления/ }).click();
  await expect(page.getByText("Склад на карьере · Склад")).toBeVisible();
});
