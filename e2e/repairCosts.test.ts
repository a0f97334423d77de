import { answer, demo, expect, press, signIn, test } from "./road";

test("costs entered on a closed request change the month's margin", async ({ page }) => {
  await signIn(page, "admin@service.example.com");
  await press(page, "Маржа за месяц");
  const before = await page.getByText(/^В расчёте/).textContent();
  await page.getByRole("button", { name: /^KV-/ }).first().click();

  await expect(page.getByRole("button", { name: "Показать затраты" })).toBeInViewport();
  await press(page, "Показать затраты");
  await expect(page.getByText(/^Предварительный расчёт/)).toBeVisible();
  await press(page, "Внести затраты и план");
  await page.getByLabel("Фактически на выезд, ₽").fill("1 500,255");
  await expect(page.getByRole("button", { name: "Сохранить затраты" })).toBeDisabled();
  await page.getByLabel("Фактически на выезд, ₽").fill("1 500");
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
  const deadLine = { method: "PATCH", path: "/company", lostAnswer: true, deadMs: 6000 };
  await signIn(page, "admin@service.example.com");
  await page.getByTestId("tab-profile").click();

  await press(page, "Тарифы для актов");
  await demo.fault(deadLine);
  await save("3100");
  await told("Дошло ли, пока неизвестно");
  await told("Тарифы подставятся в стоимость следующих заявок");

  // Whoever has typed on hears of it, and his next save is no colleague's.
  await press(page, "Тарифы для актов");
  await expect(page.getByLabel("Стоимость нормо-часа, ₽")).toHaveValue("3100");
  await demo.fault(deadLine);
  await save("3200");
  await told("Дошло ли, пока неизвестно");
  await page.getByLabel("Стоимость нормо-часа, ₽").fill("3300");
  await told("Прошлая отправка всё-таки дошла до сервера");
  await save("3300");
  await told("Тарифы подставятся в стоимость следующих заявок");
  await press(page, "Тарифы для актов");
  await expect(page.getByLabel("Стоимость нормо-часа, ₽")).toHaveValue("3300");
  expect((await demo.log()).filter(({ what }) => what === "PATCH /company")).toHaveLength(3);
});
