import { expect, signIn, test } from "./road";

test("saved data that no screen can show lock nobody out, also without a network", async ({
  page,
  network,
}) => {
  await signIn(page, "dispatcher@service.example.com");
  await network.change("/requests?**", { items: [{ id: "1" }] });
  await page.reload();
  await page.getByRole("heading", { name: "Сбой экрана" }).waitFor();
  // The copy on the phone is written two seconds after a change.
  await page.waitForTimeout(2500);
  await network.cut();
  await expect(async () => {
    await page.getByRole("button", { name: "Перезапустить экран" }).click({ timeout: 2000 });
    await expect(page.getByTestId("tab-home")).toBeVisible({ timeout: 5000 });
  }).toPass();
});
