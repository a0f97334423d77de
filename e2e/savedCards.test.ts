/*
 * Answers for a card's address with its saved JSON, opens the card's screen until its last text
 * shows, then cuts the network and loads the screen again. The same text has to show both times.
 */
import { kept, shown, signIn, test } from "./road";
import saved from "./savedCards.json" with { type: "json" };

// What version 1.0 saved on phones stays there after an update: it lacks whatever a later version adds to a card.
const CARDS = [
  {
    user: "engineer@factory.example.com",
    served: "requests",
    screen: "request",
    card: saved.request,
    last: "Сообщить о проблеме",
    also: [],
  },
  {
    user: "dispatcher@service.example.com",
    served: "equipment",
    screen: "equipment",
    card: saved.machine,
    last: /^История работ/,
    also: ["topParts"],
  },
];

for (const { user, served, screen, card, last, also } of CARDS) {
  test(`the ${screen} card that version 1.0 saved opens without a network`, async ({ page, network }) => {
    await signIn(page, user);
    const path = `**/api/v1/${served}/${card.id}`;
    await page.route(path, (route) => route.fulfill({ json: card }));
    await page.goto(`/${screen}/${card.id}`);
    await shown(page, last);
    await kept(page, JSON.stringify(card), ...also);
    // Left in place, the route could go on answering with the card, and the reload would prove
    // nothing about the stored copy.
    await page.unroute(path);
    await network.cut();
    await page.reload();
    await shown(page, last);
  });
}
