/*
 * Follows an engineer's report on finished works from the form to the server through a lost
 * network, a restart, a conflict, a second report and an ended sign-in. The tests drive the form
 * by its labels, while demo sets faults beforehand and its log afterwards tells which steps were
 * taken. takenSteps reads the photos and completions out of that log, and their order matters:
 * photos go first, the report after them. Tests that expect a single completion guard against a
 * report sent twice.
 */
import type { Page } from "@playwright/test";
import {
  answer,
  colleague,
  demo,
  expect,
  kept,
  photographSides,
  press,
  reopen,
  SIDES,
  sign,
  signIn,
  takePhoto,
  test,
} from "./road";

const ENGINEER = "engineer@service.example.com";
/**
 * Some checks put this text into new RegExp as it stands, so it has to stay free of characters
 * with a meaning there, such as dots and brackets.
 */
const REPORT = "Промыт радиатор, заменён масляный фильтр, температура в норме";

/** The machine on site, photographed from its four sides. */
async function openForm(page: Page) {
  await page.getByText("Греется двигатель бульдозера").first().click();
  await page.getByRole("button", { name: "Завершить работы" }).click();
  await expect(page.getByLabel("Что сделано")).toBeVisible();
}

/**
 * An entry that ends in /photos becomes "photos", one in /complete becomes "complete", and the
 * rest drop out. Log order is kept, so a whole list can be compared at once.
 */
const takenSteps = async () =>
  (await demo.log())
    .filter(({ what }) => /\/(photos|complete)$/.test(what))
    .map(({ what }) => what.split("/").at(-1));

test("a report written without a network outlives a restart and follows its photos, signed", async ({
  page,
  context,
  network,
}) => {
  test.setTimeout(180_000);
  await signIn(page, ENGINEER);
  await photographSides(page);
  await page.getByRole("button", { name: "Завершить работы" }).click();
  await page.getByRole("button", { name: "Из машины" }).click();
  await page.getByRole("button", { name: /Фильтр масляный/ }).click();
  await expect(page.getByText("Из машины «УАЗ А 417 ТК» · в наличии 2 шт")).toBeVisible();
  // The side photos have to be through before the network goes; then only the photo of the work is
  // left to wait with the report.
  await expect.poll(takenSteps).toEqual(SIDES.map(() => "photos"));

  await network.cut();
  await page.getByRole("button", { name: "Найти в справочнике" }).click();
  await page.getByLabel("Поиск запчасти в справочнике").fill("рукав");
  await page.getByRole("button", { name: /Рукав высокого давления/ }).click();
  await takePhoto(page, "Снять");
  await expect(page.getByText("Нужна хотя бы одна фотография работ")).toHaveCount(0);
  await expect(page.getByText("Проверить давление под нагрузкой: укажите замер или причину")).toBeVisible();
  await page.getByLabel("Замер · Проверить давление под нагрузкой").fill("380,5");
  await expect(page.getByText("Вне допуска · Допуск от 300 до 350 бар")).toBeVisible();
  await page.getByLabel("Что сделано").fill(REPORT);
  await page.getByLabel("ФИО, должность").fill("Лобанов П. С., мастер");
  await sign(page);
  // A call comes in, and a moment later the phone ends the app.
  await page.evaluate(() => {
    // visibilityState is read-only, so a property on document itself covers the built-in one. The
    // browser sends no event for that, hence the one dispatched by hand.
    Object.defineProperty(document, "visibilityState", { value: "hidden" });
    document.dispatchEvent(new Event("visibilitychange"));
  });
  // The page may close only once the draft is stored, or the restart would have nothing to find.
  await kept(page, "ФМ-0750", "380,5", REPORT);
  await page.close();

  const next = await context.newPage();
  await next.goto("/");
  await openForm(next);
  await expect(next.getByText(/^Черновик от/)).toBeVisible();
  await expect(next.getByLabel("Что сделано")).toHaveValue(new RegExp(REPORT));
  await expect(next.getByLabel("Замер · Проверить давление под нагрузкой")).toHaveValue("380,5");
  await expect(next.getByLabel("Артикул запчасти").first()).toHaveValue("ФМ-0750");
  // The fields come back but the signature does not, so the customer signs once more before the
  // report is sent.
  await expect(next.getByText("Подпись: заказчик ещё не расписался")).toBeVisible();
  await sign(next);
  await next.getByRole("button", { name: "Отправить, когда уйдут фото" }).click();
  await answer(next, "Понятно");
  await expect(next.getByTestId("queued-COMPLETE")).toBeVisible();

  // The listener has to stand before the network returns, or the request could go out unseen.
  const sent = next.waitForRequest(/\/complete$/);
  await network.back();
  const { customerSignature, parts, engineerReport } = (await sent).postDataJSON();
  await expect.poll(takenSteps).toEqual([...SIDES.map(() => "photos"), "photos", "complete"]);
  expect(engineerReport).toContain(REPORT);
  expect(parts).toMatchObject([{ article: "ФМ-0750", quantity: 1 }, { article: "РВД-16-900" }]);
  // The numbers of the path are read in turn: the first two are the starting point, which has to
  // be less than 3 off 60 and 40, so 61 and 38 would pass. Twenty more numbers have to follow, so
  // a path cut short fails.
  const [x = 0, y = 0, ...others] = customerSignature.path.match(/[\d.]+/g).map(Number);
  expect([Math.abs(x - 60) < 3, Math.abs(y - 40) < 3, others.length]).toEqual([true, true, 20]);
  await expect(next.getByText("Работы отправлены диспетчеру на проверку")).toBeVisible();
});

test("a report that somebody else changed meanwhile is not overwritten: the engineer chooses", async ({
  page,
}) => {
  test.setTimeout(180_000);
  await signIn(page, ENGINEER);
  await photographSides(page);
  await page.getByRole("button", { name: "Завершить работы" }).click();
  // The card has photos of its own.
  await page.getByLabel("Что сделано").waitFor();
  await takePhoto(page, "Снять");
  await page.getByLabel("Замер · Проверить давление под нагрузкой").fill("320");
  await page.getByLabel("Что сделано").fill(REPORT);
  await demo.fault({ path: "/requests/*/complete", stale: true });
  const send = page.getByRole("button", { name: "Отправить диспетчеру" });
  await expect(send).toBeEnabled();
  await send.click();
  await expect(page.getByRole("alertdialog")).toContainText("Заявку изменил диспетчер");
  await answer(page, "OK");
  await expect(page.getByLabel("Что сделано")).toHaveValue(REPORT);
  await send.click();
  await answer(page, "Понятно");

  await expect(
    page.getByText("Диспетчер записал со слов инженера: работы продолжаются.").first(),
  ).toBeVisible();
  await page.getByRole("button", { name: "Отправить данные с устройства" }).click();
  await expect(page.getByText("Работы отправлены диспетчеру на проверку")).toBeVisible();
  await expect(page.getByText(REPORT)).toBeVisible();
  // Three presses could each have sent a report, yet the log may hold one completion only, after
  // all the photos.
  expect(await takenSteps()).toEqual([...SIDES.map(() => "photos"), "photos", "complete"]);
});

test("of two reports of one engineer the older goes when he says so, and the newer stays to be read", async ({
  page,
  network,
}) => {
  test.setTimeout(180_000);
  await page.clock.install();
  await signIn(page, ENGINEER);
  await photographSides(page);
  // The photo of the work is taken once, before the first call, and serves both reports. Hidden
  // buttons of the same name are passed over, as a click needs exactly one match.
  const write = async (report: string) => {
    await page.getByRole("button", { name: "Завершить работы" }).filter({ visible: true }).click();
    await page.getByLabel("Замер · Проверить давление под нагрузкой").fill("320");
    await page.getByLabel("Что сделано").fill(report);
  };
  const send = page.getByRole("button", { name: "Отправить диспетчеру" });
  await page.getByRole("button", { name: "Завершить работы" }).click();
  await page.getByLabel("Что сделано").waitFor();
  await takePhoto(page, "Снять");
  await page.goBack();
  await write(REPORT);
  await demo.fault({ path: "/requests/*/complete", stale: true });
  await send.click();
  await answer(page, "OK");
  await send.click();
  await answer(page, "Понятно");
  await expect(page.getByText("Отчёт с устройства")).toBeVisible();

  const newer = "Промыт радиатор, фильтр оставлен прежний, температура в норме";
  await write(newer);
  await expect(send).toBeEnabled();
  // Without the network the newer report is queued beside the older one instead of being sent, so
  // there are two on the device.
  await network.cut();
  await send.click();
  await answer(page, "Понятно");
  await network.back();
  await page.getByRole("button", { name: "Отправить данные с устройства" }).click();
  await expect(page.getByText("Работы отправлены диспетчеру на проверку")).toBeVisible();
  const left = page.getByTestId("queued-COMPLETE");
  // The older report has completed the request, so the newer one is refused. It has to stay on the
  // device with its text until the engineer deletes it.
  await expect(left).toContainText("сервер не принял");
  await expect(left.getByRole("button", { name: "Понятно, вернуть отчёт в форму" })).toBeVisible();
  // Once the request is closed, there is no form for it.
  const path = new URL(page.url()).pathname.replace("request", "requests");
  // A page at /request/7 gives the path /requests/7, so the admin closes the very request that is
  // on the screen.
  await (await colleague("admin@service.example.com"))(`${path}/close`);
  await reopen(page);
  await left.getByRole("button", { name: "Отправить данные с устройства" }).click();
  await expect(left.getByRole("button", { name: "Отправить снова" })).toBeVisible();
  await expect(left).toContainText(newer);
  await left.getByRole("button", { name: "Удалить отчёт" }).click();
  await answer(page, "Удалить");
  await expect(left).toHaveCount(0);
  expect((await takenSteps()).filter((step) => step === "complete")).toHaveLength(1);
});

test("whoever works alone closes his request right after his report, with the parts in it", async ({
  page,
}) => {
  await signIn(page, "owner@solo.example.com");
  await page.getByText("Подтекает стрела погрузчика").first().click();
  await page.getByRole("button", { name: "Прибыл на объект" }).click();
  await answer(page);
  await page.goBack();
  await photographSides(page, "Подтекает стрела погрузчика");
  await page.getByRole("button", { name: "Завершить работы" }).click();
  await page.getByLabel("Что сделано").fill(REPORT);
  await takePhoto(page, "Снять");
  await page.getByLabel("Затрачено часов").fill("2");
  await page.getByRole("button", { name: "Добавить запчасть" }).click();
  await page.getByLabel("Наименование").last().fill("Рукав стрелы");
  await press(page, "Завершить работы");
  // The next three reads of a request come two seconds late, so the screen for closing is tested
  // while fresh data are still on their way.
  await demo.fault({ method: "GET", path: "/requests/*", delayMs: 2000, times: 3 });
  await answer(page, "Закрыть заявку");
  await expect(page.getByText("Рукав стрелы").filter({ visible: true }).first()).toBeVisible();
  await expect(page.getByText("Закрытие доступно после сдачи работ")).toHaveCount(0);
  await page.getByRole("button", { name: "Закрыть и сформировать акт" }).click();
  await answer(page, "Закрыть");
  await answer(page, "Готово");
});

test("whoever leaves the form while his report is being sent finds it on its way", async ({ page }) => {
  await signIn(page, ENGINEER);
  await photographSides(page);
  await page.getByRole("button", { name: "Завершить работы" }).click();
  await page.getByLabel("Что сделано").waitFor();
  await takePhoto(page, "Снять");
  await page.getByLabel("Замер · Проверить давление под нагрузкой").fill("320");
  await page.getByLabel("Что сделано").fill(REPORT);
  // The request hangs until demo.release below, which gives the test time to leave the form and
  // see the report shown as being sent.
  await demo.fault({ path: "/requests/*/complete", held: true });
  await page.getByRole("button", { name: "Отправить диспетчеру" }).click();
  await page.goBack();
  await expect(page.getByText("«Завершить работы» — отправляется…")).toBeVisible();
  await expect(page.getByTestId("action-bar")).toHaveText("Отчёт: отправляется…");
  await demo.release();
  await answer(page, "Понятно");
  await expect(page.getByText("Работы отправлены диспетчеру на проверку")).toBeVisible();
  expect((await takenSteps()).filter((step) => step === "complete")).toHaveLength(1);
});

test("a sign-in that ends in the middle of a report takes no word of it along", async ({ page }) => {
  await signIn(page, ENGINEER);
  await page.getByText("Греется двигатель бульдозера").first().click();
  await page.waitForURL(/\/request\//);
  const form = `${page.url()}/complete`;
  await page.goto(form);
  await page.getByLabel("Что сделано").fill(REPORT);
  // Both faults are needed: an expired token alone could be renewed by this refresh, and the
  // sign-in would go on.
  await demo.fault({ path: "/auth/refresh", code: "UNAUTHENTICATED" });
  await demo.expireTokens();
  // Another call may meet the lost sign-in first, and the form is gone before the photo is taken.
  await takePhoto(page, "Снять").catch(() => {});
  await expect(page.getByTestId("login-email")).toBeVisible();

  await signIn(page, "dispatcher@service.example.com");
  await page.goto(form);
  // The same address opened by another user must not show the draft; its author finds it again
  // after his own sign-in.
  await expect(page.getByLabel("Что сделано")).not.toHaveValue(new RegExp(REPORT));
  await page.goto("/profile");
  await page.getByTestId("sign-out").click();
  await page.getByTestId("login-email").waitFor();
  await signIn(page, ENGINEER);
  await page.goto(form);
  await expect(page.getByLabel("Что сделано")).toHaveValue(new RegExp(REPORT));
});
