/*
 * Starts the app with saved data that its screen cannot draw, and proves that a press on restart
 * brings the user back even offline. Then he signs out and an engineer signs in; the first user's
 * timed cover runs out, and after an offline reload the engineer still has to be the one signed
 * in.
 */
import { enter, expect, kept, signIn, test } from "./road";

test("saved data that no screen can show lock nobody out, also without a network, and the next user is left in peace", async ({
  page,
  network,
}) => {
  await page.clock.install();
  // One hour ahead; the fastForward of 61 minutes below takes the clock past it.
  const fleetCoverEndsAt = new Date(Date.now() + 3_600_000).toISOString();
  await network.change("/auth/me", { fleetBranchName: "Юг", fleetCoverBranchName: "Юг", fleetCoverEndsAt });
  await signIn(page, "dispatcher@service.example.com");
  await network.change("/requests?**", { items: [{ id: "1", title: {} }] });
  await page.reload();
  await page.getByRole("heading", { name: "Сбой экрана" }).waitFor();
  await kept(page, '"id":"1","title":{}');
  await network.cut();
  // Press and check are repeated together, as one restart may not be enough.
  await expect(async () => {
    await page.getByRole("button", { name: "Перезапустить экран" }).click({ timeout: 2000 });
    await expect(page.getByTestId("tab-home")).toBeVisible({ timeout: 5000 });
  }).toPass();

  await page.getByTestId("tab-profile").click();
  await page.getByTestId("sign-out").click();
  await page.context().unrouteAll();
  await enter(page, "engineer@service.example.com");
  const engineer = page.getByRole("heading", { name: "Орлов Игорь Викторович" });
  await engineer.waitFor();
  // Now ends the cover of the user before him. A failed start that still watched it would save him as the phone's user.
  await page.clock.fastForward("01:01:00");
  await page.waitForTimeout(1000);
  await network.cut();
  await page.reload();
  await expect(engineer).toBeVisible();
});
