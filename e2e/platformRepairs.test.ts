/*
 * Walks two rare screens: the platform's statistics of repairs with the access of factories to
 * them, and a test deal of a demo company. Each test has a press of its own that takes the last
 * button with the exact name. The steps go there and back, so that what the first state showed is
 * seen to be gone in the second.
 */
import { demo, expect, signIn, test } from "./road";

test("the platform's owner looks at a period's repairs, and lets a factory see those of its machines", async ({
  page,
}) => {
  const press = (name: string) => page.getByRole("button", { name, exact: true }).last().click();
  await signIn(page, "platform@solo.example.com");
  await press("Статистика ремонтов");
  // The first figure must not be zero, or the statistics would prove nothing.
  await expect(page.getByText(/^[1-9]\d* выполнено\s· \d+\sпринято$/).first()).toBeVisible();
  // 31 February, typed as digits alone. The old figures must go too, not stay under the wrong
  // period.
  await page.getByLabel("Работы с").fill("31022026");
  await expect(page.getByText("Укажите корректный период.")).toBeVisible();
  await expect(page.getByText("Работ выполнено")).toHaveCount(0);
  await page.getByLabel("Работы с").fill("01032020");
  await expect(page.getByText("Работ выполнено")).toBeVisible();
  await press("Настроить доступ заводов");
  await demo.fault({
    method: "PATCH",
    path: "/platform/companies/*/external-repair-history",
    lostAnswer: true,
  });
  // The answer to this change is lost, but the button must turn over and no message about the
  // connection may stay.
  await press("Включить доступ");
  await expect(page.getByRole("button", { name: "Выключить доступ" })).toBeVisible();
  await expect(page.getByText(/^Нет связи/)).toHaveCount(0);
  await press("Выключить доступ");
  await expect(page.getByRole("button", { name: "Включить доступ" })).toBeVisible();
});

test("a demo company walks a test deal, paid out and then returned", async ({ page, network }) => {
  const press = (name: string) => page.getByRole("button", { name, exact: true }).last().click();
  // Set before the sign-in, so that the app already has the flag when it first asks who the user
  // is.
  await network.change("/auth/me", { companyIsDemo: true });
  await signIn(page, "manager@service.example.com");
  await press("Тестовая сделка по номинальному счёту");
  await press("Оплата и выплата исполнителю");
  await expect(page.getByText(/^Комиссия Kalvor\s· /)).toBeVisible();
  await press("Отмена и возврат заказчику");
  await expect(page.getByText(/^Возврат заказчику\s· /)).toBeVisible();
  await expect(page.getByText(/^Комиссия Kalvor\s· /)).toHaveCount(0);
});
