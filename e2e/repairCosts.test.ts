import { demo, expect, press, signIn, test } from "./road";

test("costs entered on a closed request change the month's margin", async ({ page }) => {
  await signIn(page, "admin@service.example.com");
  await press(page, "Маржа за месяц");
  const before = await page.getByText(/^В расчёте/).textContent();
  await page.getByRole("button", { name: /^KV-/ }).first().click();

  await expect(page.getByRole("button", { name: "Показать затраты" })).toBeInViewport();
  await press(page, "Показать затраты");
  await expect(page.getByText(/^Предварительный расчёт/)).toBeVisible();
  await press(page, "Внести затраты и план");
  await page.getByLabel("Фактически на выезд, ₽").fill("1 500");
  await expect(page.getByRole("button", { name: "Сохранить затраты" })).toBeDisabled();
  await page.getByLabel("Фактически на выезд, ₽").fill("1500");
  await page.getByLabel("Фактически подрядчикам, ₽").fill("0");
  await demo.fault({ method: "PUT", path: "/requests/*/repair-costs", lostAnswer: true });
  await press(page, "Сохранить затраты");
  await expect(page.getByText(/^Маржа по прямым затратам/)).toBeVisible();
  await expect(page.getByLabel("Фактически на выезд, ₽")).toHaveCount(0);

  await page.goBack();
  await expect(page.getByText(/^В расчёте/)).not.toHaveText(before ?? "");
});
