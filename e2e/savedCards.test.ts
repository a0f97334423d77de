import { shown, signIn, test } from "./road";
import saved from "./savedCards.json" with { type: "json" };

// What version 1.0 saved on phones stays there after an update: it lacks whatever a later version adds to a card.
const CARDS = [
  {
    user: "engineer@factory.example.com",
    served: "requests",
    screen: "request",
    card: saved.request,
    last: "Сообщить о проблеме",
  },
  {
    user: "dispatcher@service.example.com",
    served: "equipment",
    screen: "equipment",
    card: saved.machine,
    last: /^История работ/,
  },
];

for (const { user, served, screen, card, last } of CARDS) {
  test(`the ${screen} card that version 1.0 saved opens without a network`, async ({ page, network }) => {
    await signIn(page, user);
    const path = `**/api/v1/${served}/${card.id}`;
    await page.route(path, (route) => route.fulfill({ json: card }));
    await page.goto(`/${screen}/${card.id}`);
    await shown(page, last);
    // The copy is written two seconds after a change at the latest.
    await page.waitForTimeout(2500);
    await page.unroute(path);
    await network.cut();
    await page.reload();
    await shown(page, last);
  });
}
