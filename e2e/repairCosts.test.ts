/*
 * Checks the money settings under bad connections and shared editing: costs of a closed request,
 * tariffs and bank details. A lost answer must end in a message of success, and a line that goes
 * dead first in doubt and then in the truth, with no request sent twice. When two people save the
 * same form, separate tariffs are merged, while bank details make the second person look again.
 */
import type { Page } from "@playwright/test";
import { answer, demo, expect, phoneOf, press, signIn, test } from "./road";

test("costs entered on a closed request change the month's margin", async ({ page }) => {
  await signIn(page, "admin@service.example.com");
  await press(page, "Маржа за месяц");
  // Kept for the last line of the test, which needs the text as it was before the costs.
  const before = await page.getByText(/^В расчёте/).textContent();
  await page.getByRole("button", { name: /^KV-/ }).first().click();

  // The request must open at its costs, not at its top, so being in the page is not enough.
  await expect(page.getByRole("button", { name: "Показать затраты" })).toBeInViewport();
  await press(page, "Показать затраты");
  await expect(page.getByText(/^Предварительный расчёт/)).toBeVisible();
  await press(page, "Внести затраты и план");
  // Three decimals are finer than a kopeck, so the form must not let this amount be saved.
  await page.getByLabel("Фактически на выезд, ₽").fill("1 500,255");
  await expect(page.getByRole("button", { name: "Сохранить затраты" })).toBeDisabled();
  await page.getByLabel("Фактически на выезд, ₽").fill("1 500");
  // The zero is typed in, not left out. With it the preliminary calculation gives way to the
  // margin by direct costs.
  await page.getByLabel("Фактически подрядчикам, ₽").fill("0");
  await demo.fault({ method: "PUT", path: "/requests/*/repair-costs", lostAnswer: true });
  await press(page, "Сохранить затраты");
  await expect(page.getByText(/^Маржа по прямым затратам/)).toBeVisible();
  await expect(page.getByLabel("Фактически на выезд, ₽")).toHaveCount(0);

  await page.goBack();
  await expect(page.getByText(/^В расчёте/)).not.toHaveText(before ?? "");
});

test("tariffs saved on a line that goes dead are told as saved once it is back", async ({ page }) => {
  const dialog = page.getByRole("alertdialog");
  const save = async (rate: string) => {
    await page.getByLabel("Стоимость нормо-часа, ₽").fill(rate);
    await press(page, "Сохранить");
  };
  const told = async (text: string) => {
    await expect(dialog).toContainText(text, { timeout: 20_000 });
    await answer(page);
  };
  // Used for two saves, each armed anew. The 20 seconds in told outlast the 6 seconds of the dead
  // line.
  const deadLine = { method: "PATCH", path: "/company", lostAnswer: true, deadMs: 6000 };
  await signIn(page, "admin@service.example.com");
  await page.getByTestId("tab-profile").click();

  await press(page, "Тарифы для актов");
  await demo.fault(deadLine);
  await save("3100");
  await told("Дошло ли, пока неизвестно");
  // Nothing is pressed between the two messages: the second comes by itself when the line is back.
  await told("Тарифы подставятся в стоимость следующих заявок");

  // Whoever has typed on hears of it, and his next save is no colleague's.
  await press(page, "Тарифы для актов");
  await expect(page.getByLabel("Стоимость нормо-часа, ₽")).toHaveValue("3100");
  await demo.fault(deadLine);
  await save("3200");
  await told("Дошло ли, пока неизвестно");
  // The form now holds 3300 while the fate of 3200 is unknown. The message that follows must leave
  // the typed value alone, and the next save must not be taken for a conflict.
  await page.getByLabel("Стоимость нормо-часа, ₽").fill("3300");
  await told("Прошлая отправка всё-таки дошла до сервера");
  await save("3300");
  await told("Тарифы подставятся в стоимость следующих заявок");
  await press(page, "Тарифы для актов");
  await expect(page.getByLabel("Стоимость нормо-часа, ₽")).toHaveValue("3300");
  // Three saves, 3100, 3200 and 3300, make three requests. A fourth would mean that one was sent
  // again.
  expect((await demo.log()).filter(({ what }) => what === "PATCH /company")).toHaveLength(3);
});

test("two people with the same form open both keep what they changed", async ({ page, browser, baseURL }) => {
  const told = async (by: Page, text: string) => {
    await expect(by.getByRole("alertdialog")).toContainText(text);
    await answer(by);
  };
  const rate = (of: Page) => of.getByLabel("Стоимость нормо-часа, ₽");
  await signIn(page, "admin@service.example.com");
  const colleague = await phoneOf(browser, baseURL, "admin@service.example.com");
  await page.goto("/tariffs");
  // Waits until the form holds the old rate. If it loaded after the colleague's save, there would
  // be no outdated copy to test.
  await expect(rate(page)).toHaveValue(/\d/);
  await colleague.goto("/tariffs");
  await rate(colleague).fill("3100");
  await press(colleague, "Сохранить");
  await told(colleague, "Тарифы подставятся в стоимость следующих заявок");

  // Another field than the colleague's, so both changes fit together: 21 here and 3100 there.
  await page.getByLabel("Наценка на запчасти со склада, %").fill("21");
  await demo.fault({ method: "PATCH", path: "/company", lostAnswer: true });
  await press(page, "Сохранить");
  await told(page, "Тарифы подставятся в стоимость следующих заявок");
  await colleague.goto("/tariffs");
  await expect(colleague.getByLabel("Наценка на запчасти со склада, %")).toHaveValue("21");
  await expect(rate(colleague)).toHaveValue("3100");

  // Halves of two people's bank details would be nobody's account.
  await page.goto("/requisites");
  await colleague.goto("/requisites");
  await page.getByLabel("Банк", { exact: true }).fill("Банк «Верхний»");
  await colleague.getByLabel("Банк", { exact: true }).fill("Банк «Нижний»");
  await press(colleague, "Сохранить");
  await told(colleague, "Сохранено");
  await press(page, "Сохранить");
  await told(page, "Данные изменились. Проверьте их и повторите");
  // The second press is the informed one: after the warning the save goes through.
  await press(page, "Сохранить");
  await told(page, "Сохранено");
});
