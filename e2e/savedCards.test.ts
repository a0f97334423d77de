import saved from "./savedCards.json" with { type: "json" };
import { expect, shown, signIn, test } from "./road";

// What version 1.0 saved on phones stays there after an update: it lacks whatever a later version adds to a card.
const CARDS = [
  ["engineer@factory.example.com", `/requests/${saved.request.id}`, `/request/${saved.request.id}`, "GR-1975"],
  ["dispatcher@service.example.com", `/equipment/${saved.machine.id}`, `/equipment/${saved.machine.id}`, "Э-14"],
] as const;

for (const [user, served, screen, name] of CARDS) {
  test(`a card that version 1.0 saved opens without a network: ${name}`, async ({ page, network }) => {
    await signIn(page, user);
    await page.route(`**/api/v1${served}`, (route) =>
      route.fulfill({ json: served.startsWith("/requests") ? saved.request : saved.machine }),
    );
    await page.goto(screen);
    await shown(page, name);
    // The copy is written two seconds after a change at the latest.
    await page.waitForTimeout(2500);
    await network.cut();
    await page.unrouteAll();
    await network.cut();
    await page.reload();
    await shown(page, name);
    await expect(page.getByText("Приложение остановилось")).toHaveCount(0);
  });
}
