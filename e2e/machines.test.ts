/*
 * Follows machines through their cards: finding one, renewing papers, assigning an operator,
 * adding an old repair, planning maintenance and entering a new machine. Saves that lose their
 * answer must still end with the new data on the card. The last test is the opposite case, in
 * which what was saved is no longer what the form says, and success must not be reported. Data for
 * offline reading has to be stored before the network is cut.
 */
import type { Page } from "@playwright/test";
import { demo, expect, kept, press, signIn, test } from "./road";

const confirm = (page: Page) => page.getByRole("alertdialog").getByRole("button", { name: "OK" }).click();

/**
 * Adds a picture from the gallery to the open form. The file is handed over only after the check
 * in between, because the form must be barred while the choice is still open.
 */
async function addPhoto(page: Page) {
  const chooser = page.waitForEvent("filechooser");
  await press(page, "Из галереи");
  // Until the photo is there, the form would go without it.
  await expect(page.getByRole("button", { name: "Сохранить", exact: true })).toBeDisabled();
  await (await chooser).setFiles("assets/icon.png");
}

test("a fleet finds one machine of 300, renews its insurance, gives it an operator, and reads its repairs offline", async ({
  page,
  network,
}) => {
  await signIn(page, "dispatcher@fleet.example.com");
  await press(page, "Техника");
  await expect(page.getByText("Машин: 300")).toBeVisible();
  await page.getByLabel("Поиск техники").fill("Л-20");
  // The match is exact because "Машин: 1" is also the beginning of counts such as 10 or 100.
  await expect(page.getByText("Машин: 1", { exact: true })).toBeVisible();
  // A glove taps twice: one card opens.
  await page.getByRole("button", { name: "Машина БЛ-201" }).evaluate((row: HTMLElement) => {
    row.click();
    row.click();
  });

  await expect(page.getByText("истёк 5 дней назад")).toBeVisible();
  await press(page, "Добавить документ");
  await page.getByLabel("Номер полиса, свидетельства").fill("ХХХ 987");
  await page.getByLabel("Действует до (пусто — бессрочный)").fill("31.12.2099");
  await addPhoto(page);
  // The form is sent only when the photo is shown in it, or the card could not tell of a scan.
  await expect(page.getByRole("img", { name: "Фото документа" })).toBeVisible();
  await demo.fault({ method: "POST", path: "/equipment/*/documents", lostAnswer: true });
  await press(page, "Сохранить");
  await confirm(page);
  await expect(page.getByText("до 31.12.2099 · есть скан")).toBeVisible();

  await press(page, "Закрепить оператора");
  await demo.fault({ method: "POST", path: "/equipment/*/operators", lostAnswer: true });
  await press(page, /Медведев Тимур/);
  await expect(page.getByText("Машинист: Медведев Тимур Рашидович")).toBeVisible();

  // The reload below has no server to ask, so what the card needs must be stored on the device
  // first.
  await kept(page, "topParts");
  await network.cut();
  await page.reload();
  // The digit from 1 to 9 demands at least one repair. A history that came up empty offline would
  // show 0 and fail.
  await expect(page.getByText(/^История работ\s· [1-9]/)).toBeVisible();
});

test("a repair from before the platform is found in the machine's history", async ({ page }) => {
  await signIn(page, "dispatcher@service.example.com");
  await press(page, "Техника");
  await press(page, "Машина Э-14");
  await press(page, "+ Ремонт до КАЛВОР");
  // Day and month are typed without leading zeros, and the form has to take them.
  await page.getByLabel("Дата работ").fill("1.2.2022");
  await page.getByLabel("Что сделано").fill("Заменён главный насос");
  await expect(page.getByRole("radio", { name: "Карьер «Сосновый»" })).toBeChecked();
  await demo.fault({ method: "POST", path: "/equipment/*/past-repairs", lostAnswer: true });
  await press(page, "Сохранить");
  await confirm(page);
  await expect(page.getByText("Заменён главный насос").first()).toBeVisible();
  await expect(page.getByText("до КАЛВОР", { exact: true })).toBeVisible();
});

test("the maintenance plan leads to a new request with the machine filled in", async ({ page }) => {
  await signIn(page, "dispatcher@fleet.example.com");
  await press(page, "План ТО");
  await page
    .getByRole("button", { name: /объект неизвестен/ })
    .first()
    .click();
  await expect(page.getByText("Новая заявка", { exact: true })).toBeVisible();
  await expect(
    page
      .getByText(/БЛ-1000/)
      .filter({ visible: true })
      .first(),
  ).toBeVisible();
});

test("a new machine whose owner is corrected after a lost answer is not told as saved", async ({ page }) => {
  await signIn(page, "dispatcher@service.example.com");
  await press(page, "Техника");
  await press(page, "Добавить технику");
  await page.getByLabel("Тип техники").fill("Экскаватор");
  await page.getByLabel("Марка").fill("JCB");
  await page.getByLabel("Модель").fill("JS 220");
  await page.getByLabel("Инвентарный номер").fill("Э-977");
  await press(page, "Изменить владельца");
  const client = page.getByRole("radio", { name: /Нерудпром Север/ });
  // The owners must be listed before the line goes dead, since they could not be loaded after
  // that.
  await client.waitFor();
  // The machine is made with the first owner, and for 10 seconds nobody can find that out. The
  // other owner is chosen meanwhile, and the second press falls into the silence too.
  await demo.fault({ method: "POST", path: "/equipment", lostAnswer: true, deadMs: 10_000 });
  await press(page, "Сохранить технику");
  await confirm(page);
  await client.click();
  await press(page, "Сохранить технику");
  await confirm(page);
  // The third press has to meet a server that answers. The timeout of 30 seconds leaves room for
  // the 10 dead ones.
  await expect.poll(demo.isReached, { timeout: 30_000 }).toBe(true);
  await press(page, "Сохранить технику");
  // The server holds the machine with the earlier owner, so the app says that it was sent already,
  // and the form stays open instead of closing as if the correction were saved.
  await expect(page.getByRole("alertdialog")).toContainText("Уже отправлено");
  await confirm(page);
  await expect(page.getByRole("button", { name: "Сохранить технику" })).toBeVisible();
});
