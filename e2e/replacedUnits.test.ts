/*
 * Covers the form for replaced units, alone and beside the diagnosis and the confirmed cause. The
 * first road records a unit with its nameplate through a lost answer, then a dispatcher on another
 * phone links it to an order and meets its serial number on a second machine. The second road
 * leaves three drafts on the phone, lets a colleague write to the same request through direct
 * calls, and checks after a reload what is the draft's and what is the colleague's. Rows are
 * addressed by their place, counted from 0.
 */
import type { Page } from "@playwright/test";
import { colleague, demo, expect, kept, signIn, test } from "./road";

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

test("an engineer writes down a replaced unit with its nameplate, which the dispatcher links to another order", async ({
  page,
  browser,
  baseURL,
}) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByText("Греется двигатель бульдозера").first().click();
  await button(page, "Записать замену узла").click();
  await page.getByTestId("replacement-removed-0").fill("Насос охлаждения");
  // He looks something up: what he has typed waits for him.
  await button(page, "Поиск").filter({ visible: true }).click();
  await expect(page).toHaveURL(/search/);
  await page.goBack();
  await expect(page.getByTestId("replacement-removed-0")).toHaveValue("Насос охлаждения");
  await page.getByTestId("replacement-installed-0").fill("Н");
  await page.getByTestId("replacement-installedSerial-0").fill("НО-77 12");
  // A name of one letter keeps the form from being saved, serial number or not.
  await expect(button(page, "Сохранить замены")).toBeDisabled();
  await page.getByTestId("replacement-installed-0").fill("Насос охлаждения, новый");
  const chooser = page.waitForEvent("filechooser");
  await page.getByTestId("picked-photos-library").click();
  await (await chooser).setFiles("assets/icon.png");
  await button(page, "Загрузить фото шильдика").click();
  // The uploaded photo is chosen as the nameplate by itself; the test never presses this radio
  // button.
  await expect(page.getByRole("radio", { name: "Фото 1" })).toBeChecked();
  // The units reach the server, but the answer is lost and the line stays dead for six seconds.
  // The screen first says that the outcome is unknown, then shows the saved unit, which is why the
  // check below waits up to 20 seconds.
  await demo.fault({ path: "/requests/*/repair-record/units", lostAnswer: true, deadMs: 6000 });
  await button(page, "Сохранить замены").click();
  await expect(page.getByText(/Дошло ли, пока неизвестно/)).toBeVisible();
  await expect(page.getByText("Установили · Насос охлаждения, новый · № НО-77 12")).toBeVisible({
    timeout: 20_000,
  });
  await expect(button(page, "Фото шильдика")).toBeVisible();
  // The path alone is enough for the dispatcher's phone to open the same request directly.
  const address = new URL(page.url()).pathname;

  const office = await (await browser.newContext({ baseURL })).newPage();
  await signIn(office, "dispatcher@service.example.com");
  await office.goto(address);
  await button(office, "Оформить перенос узла").click();
  await office.getByLabel("Наряд, где сняли узел").fill("KV-1990");
  await button(office, "Связать снятие и установку").click();
  await expect(office.getByText(/^Перенесён из наряда KV-1990/)).toBeVisible();

  // The same number on another machine is told at once.
  await office.goto("/");
  await office.getByText("Заменить стартер мини-экскаватора").first().click();
  await button(office, "Записать замену узла").click();
  // «но7712» is taken for the «НО-77 12» recorded earlier: neither case, hyphen nor space tells
  // two numbers apart.
  await office.getByTestId("replacement-installedSerial-0").fill("но7712");
  await office.getByTestId("replacement-removed-0").fill("Насос");
  await expect(
    office.getByText("Узел с этим номером уже числится установленным на другой машине"),
  ).toBeVisible();
});

test("serial numbers and a diagnosis outlast a restart, and overwrite no colleague's", async ({ page }) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByText("Греется двигатель бульдозера").first().click();
  // This is the second row, which exists once «Добавить узел» is pressed. A locator is looked up
  // at each use, so it may be made before the row.
  const serial = page.getByTestId("replacement-installedSerial-1");
  const unit = page.getByLabel("Узел", { exact: true });
  const checks = page.getByLabel("Что проверили");
  await button(page, "Записать замену узла").click();
  await button(page, "Добавить узел").click();
  await serial.fill("НО-77 12");
  await button(page, "Указать данные диагностики").click();
  await unit.fill("Радиатор");
  await button(page, "Записать подтверждённую причину").click();
  await checks.fill("Давление в контуре");
  // The reload must not come before the drafts are written to the phone's files, or there would be
  // nothing to restore.
  await kept(page, "НО-77 12", "Радиатор", "Давление в контуре");

  // The screen's path has the singular and the server's the plural: `/request/7` becomes
  // `/requests/7`.
  const path = new URL(page.url()).pathname.replace("request", "requests");
  const office = await colleague("dispatcher@service.example.com");
  await office(`${path}/diagnostics`, { failedUnit: "Помпа", symptom: "Гул", code: "" }, "PATCH");
  await page.reload();
  await button(page, "Записать замену узла").click();
  await button(page, "Записать подтверждённую причину").click();
  await expect(page.getByText("Узел · Помпа")).toBeVisible();
  await button(page, "Указать данные диагностики").click();
  // One draft for each of the three forms, which is why all three are opened again first.
  await expect(page.getByText(/^Черновик от/)).toHaveCount(3);
  await expect(serial).toHaveValue("НО-77 12");
  await expect(checks).toHaveValue("Давление в контуре");
  await expect(unit).toHaveValue("Радиатор");
  // What he has not touched is the colleague's.
  await expect(page.getByLabel("Симптом")).toHaveValue("Гул");

  await expect(page.getByText("Сейчас в заявке: Помпа")).toBeVisible();
  // The unit differs between his draft and the request, so it gets the note. The symptom, which he
  // left alone, simply takes the colleague's value and gets none.
  await expect(page.getByText(/Сейчас в заявке/)).toHaveCount(1);
  await button(page, "Сохранить диагностику").click();
  await expect(page.getByText("Узел · Радиатор")).toBeVisible();

  // Removing the empty first row moves the one with the serial number up from place 1 to place 0,
  // so its names are filled in at 0.
  await button(page, "Убрать строку").first().click();
  await page.getByTestId("replacement-removed-0").fill("Насос");
  await page.getByTestId("replacement-installed-0").fill("Насос, новый");
  const theirs = { removed: "Ремень", installed: "Ремень, новый" };
  await office(`${path}/repair-record/units`, { items: [theirs] }, "PATCH");
  await button(page, "Сохранить замены").click();
  await expect(page.getByText(/Обновите экран/)).toBeVisible();
  // The refused save puts the colleague's «Ремень» at place 0 and his own row after it, at 1, with
  // its serial number intact. Saving again keeps both.
  await expect(page.getByTestId("replacement-removed-0")).toHaveValue("Ремень");
  await expect(serial).toHaveValue("НО-77 12");
  await button(page, "Сохранить замены").click();
  await expect(page.getByText("Сняли · Ремень")).toBeVisible();
  await expect(page.getByText("Установили · Насос, новый · № НО-77 12")).toBeVisible();

  await button(page, "Отмена").click();
  for (const name of [
    "Изменить заменённые узлы",
    "Записать подтверждённую причину",
    "Указать данные диагностики",
  ])
    await button(page, name).click();
  await expect(unit).toHaveValue("Радиатор");
  await expect(serial).toHaveValue("НО-77 12");
  // The checks were never saved, and «Отмена» dropped their draft. The unit and the serial number
  // come back because they had been saved.
  await expect(checks).toHaveValue("");
  await expect(page.getByText(/^Черновик от/)).toHaveCount(0);
});
