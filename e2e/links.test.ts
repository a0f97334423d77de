/*
 * Checks the ways out of two screens that are opened straight by their address: a request's card
 * leads back to the tabs, and an unknown page leads home.
 */
import { expect, signIn, test } from "./road";

test("a card opened by its address leads back to the tabs, and an unknown address home", async ({ page }) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByText("Течёт гидроцилиндр стрелы").first().click();
  await expect(page).toHaveURL(/\/request\//);

  // The app starts anew on the card, with no tabs opened before it.
  await page.goto(page.url());
  await expect(page.getByRole("heading", { name: "Течёт гидроцилиндр стрелы" })).toBeVisible();
  await page.getByRole("link", { name: /back/ }).click();
  await expect(page.getByTestId("tab-home")).toBeVisible();

  await page.goto("/nowhere/at-all");
  await page.getByRole("button", { name: "На главную" }).click();
  await expect(page.getByTestId("tab-home")).toBeVisible();
});
