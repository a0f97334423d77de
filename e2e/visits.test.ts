/*
 * Two tests walk a follow-up visit through the browser against the demo server. In the first, a
 * dispatcher in the `page` fixture plans the visit, an engineer in a browser context of his own
 * confirms and reports it, and the dispatcher's page then has to show the report. The second moves
 * an unconfirmed visit to another engineer and cancels it. Before the writes that matter,
 * `demo.fault` is set with `lostAnswer`, and the checks that follow expect the step to have taken
 * effect all the same.
 */
import type { Page } from "@playwright/test";
import { demo, expect, kept, networkOf, signIn, test } from "./road";

/**
 * A string has to match the whole name, case included. With a regular expression Playwright
 * ignores `exact`, so such a pattern carries its own anchors.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true });
const TITLE = "Заменить стартер мини-экскаватора";

// The order carries the test: what the dispatcher enters here (work, two checks, one of them with
// a photo) is what the engineer later finds by name.
test("what the first visit left open is planned again, confirmed and reported by another engineer", async ({
  page,
  browser,
  baseURL,
  network,
}) => {
  // This limit counts real time, while the clocks installed in the pages are moved by hand.
  test.setTimeout(120_000);
  // Installed before the app loads, so that its timers run on the clock that `fastForward` moves
  // later.
  await page.clock.install();
  await signIn(page, "dispatcher@service.example.com");
  await page.getByText(TITLE).first().click();
  await expect(page.getByText("Не удалось проверить · Не было торцевого ключа")).toBeVisible();
  await button(page, "Назначить повторный выезд").click();
  await page.getByRole("radio", { name: /^Зуев/ }).click();
  await expect(page.getByText("Не хватает: дата поиска")).toBeVisible();
  // 45 lies between 30 and 480 but is no multiple of 30, so the hint appears; 60 passes further
  // down.
  await page.getByLabel("Длительность, минут").fill("45");
  await expect(page.getByText("От 30 до 480, кратно 30")).toBeVisible();
  await page.getByLabel("Искать с даты").fill("03.05.2027");
  await expect(page.getByText("Не хватает: дата поиска")).toHaveCount(0);
  // The date is filled by now, so what still holds the button back is the 45 minutes.
  await expect(button(page, "Подобрать время выезда")).toBeDisabled();
  await page.getByLabel("Длительность, минут").fill("60");
  await button(page, "Подобрать время выезда").click();
  await page.getByRole("radio", { name: /09:00/ }).click();
  await page.getByLabel("Что сделать на выезде").fill("Осмотреть крепление стартера");
  // Takes over the check that the first visit left open. The one added next is new and asks for a
  // photo, which the engineer's report has to bring.
  await button(page, "Перенести · Крепление стартера · Не было торцевого ключа").click();
  await button(page, "Добавить пункт проверки").click();
  await page.getByLabel("Пункт 1").fill("Шильдик стартера");
  await page.getByRole("radio", { name: "Фото", exact: true }).click();
  await page.getByLabel(/^Фильтр масляный/).fill("2");
  await expect(page.getByText("Количество превышает доступный резерв или введено неверно")).toBeVisible();
  await page.getByLabel(/^Фильтр масляный/).fill("1");
  await demo.fault({ method: "POST", path: "/requests/*/follow-up-visits", lostAnswer: true });
  await button(page, "Назначить выезд").click();
  // Exactly one: a visit planned twice after the lost answer would show two.
  await expect(page.getByText("Ждём подтверждения инженера")).toHaveCount(1);
  await expect(button(page, "Назначить выезд")).toHaveCount(0);

  // A context has its own cookies and storage, so the engineer's session doesn't replace the
  // dispatcher's.
  const context = await browser.newContext({ baseURL });
  const engineer = await context.newPage();
  await engineer.clock.install();
  await signIn(engineer, "engineer2@service.example.com");
  // A locator searches anew at each use: this one opens the card later, and at the end shows that
  // the visit has left the list.
  const visit = engineer.getByRole("link", { name: /Осмотреть крепление стартера$/ });
  await expect(visit).toBeVisible();
  await demo.fault({ method: "PUT", path: "/requests/*/follow-up-visits/*/reply", lostAnswer: true });
  await button(engineer, "Подтвердить выезд").last().click();
  const report = engineer.getByRole("textbox", { name: "Отчёт выезда" });
  await report.fill("Крепление подтянул");
  const nameplate = engineer.getByRole("group", { name: "Шильдик стартера" });
  await nameplate.getByLabel("Результат проверки").fill("Читается");
  // The list is read anew while he writes.
  await engineer.clock.fastForward("01:01");
  const mount = engineer.getByRole("group", { name: "Крепление стартера" });
  await mount.getByLabel("Результат проверки").fill("Болты затянуты");
  // Both results are written, but the check of the nameplate still lacks its photo.
  await expect(button(engineer, "Сохранить отчёт выезда")).toBeDisabled();
  // Waiting starts before the click, since the event comes during it and would be missed
  // afterwards.
  const chooser = engineer.waitForEvent("filechooser");
  await nameplate.getByTestId("picked-photos-library").click();
  await (await chooser).setFiles("assets/icon.png");

  // The card of the request shows the same report, and what is written there is not lost at home.
  await visit.click();
  await expect(engineer).toHaveURL(/\/request\//);
  // The same field can exist on the list and on the card, so the filter takes the one in sight:
  // the card's now, the list's after `goBack`.
  const onTop = engineer.getByRole("textbox", { name: "Отчёт выезда" }).filter({ visible: true });
  await expect(onTop).toHaveValue("Крепление подтянул");
  await onTop.fill("Крепление подтянул, стартер крутит");
  await engineer.goBack();
  await expect(onTop).toHaveValue("Крепление подтянул, стартер крутит");
  // Has to come before the cut and the reload, which wipe whatever lives in the page's memory
  // alone.
  await kept(engineer, "стартер крутит", "visit-report-photos");
  // Cuts off the engineer's context; the dispatcher's has the `network` fixture.
  const phone = networkOf(context);
  await phone.cut();
  await engineer.reload();
  await expect(engineer.getByText(/^Черновик от /)).toBeVisible();
  await expect(onTop).toHaveValue("Крепление подтянул, стартер крутит");
  await expect(mount.getByLabel("Результат проверки")).toHaveValue("Болты затянуты");
  await expect(nameplate.getByRole("button", { name: "Убрать фото 1" })).toBeVisible();
  await phone.back();
  await demo.fault({ method: "PUT", path: "/requests/*/follow-up-visits/*/report", lostAnswer: true });
  await button(engineer, "Сохранить отчёт выезда").click();
  await expect(visit).toHaveCount(0);

  // The dispatcher's page passes one refresh without a network and the next with it, and must then
  // show the report without a reload.
  await network.cut();
  await page.clock.fastForward("01:01");
  await network.back();
  await page.clock.fastForward("01:01");
  await expect(page.getByText("Отчёт · Крепление подтянул, стартер крутит")).toBeVisible();
  await expect(page.getByText("Результат · Болты затянуты")).toBeVisible();
  await expect(page.getByRole("img", { name: "Фото результата · Шильдик стартера" })).toBeVisible();
  await page.goto("/acceptance");
  await expect(page.getByText("Отчёты по выездам")).toBeVisible();
});

// Moving and cancelling both go out as PATCH to the same path, so the fault is set again before
// the second press.
test("a dispatcher finds another engineer for a visit that nobody has confirmed", async ({ page }) => {
  await signIn(page, "dispatcher@service.example.com");
  await page.getByRole("link", { name: /^Просрочено подтверждение выезда/ }).click();
  await button(page, "Подобрать резервного инженера").click();
  await button(page, /^Орлов .* С сохранением окна/).click();
  await page.getByLabel("Причина переноса").fill("Зуев не отвечает");
  // Keeping the old window leaves no date to search from, so none may be asked for.
  await expect(page.getByText("Не хватает: дата поиска")).toHaveCount(0);
  await demo.fault({ method: "PATCH", path: "/requests/*/follow-up-visits/*", lostAnswer: true });
  await button(page, "Сохранить перенос").click();
  await expect(page.getByText(/^Прежнее окно\s· .* Зуев не отвечает$/)).toBeVisible();
  await button(page, "Отменить повторный выезд").click();
  await page.getByLabel("Причина отмены выезда").fill("Скрип пропал");
  await demo.fault({ method: "PATCH", path: "/requests/*/follow-up-visits/*", lostAnswer: true });
  await button(page, "Подтвердить отмену выезда").click();
  await expect(page.getByText("Выезд отменён")).toBeVisible();
});
