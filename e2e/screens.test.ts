/*
 * Turns the route files into a list of addresses, fills them with sample ids and opens them in a
 * signed-in browser. Full page loads check that the screens can be read; moves inside the running
 * app, through one shared helper, try odd ids and answers with unknown codes. In these checks the
 * heading "Сбой экрана" is the sign that a screen broke. The last test stands apart and compares a
 * title's colour before and after the change to dark.
 */
import { globSync } from "node:fs";
import type { Page } from "@playwright/test";
import { sampleId } from "../demo/sampleId";
import { expect, signIn, test } from "./road";
import { unreadable } from "./unreadable";

/** All screens: "request/[id]/assign". */
const SCREENS = globSync("**/*.tsx", {
  cwd: "src/routes",
  // A layout has no address of its own. Of the other files, "(tabs)/index.tsx" would lose its
  // group, its extension and then "index", which leaves "", the home.
  exclude: (name) => name.endsWith("_layout.tsx"),
}).map((file) => file.replace(/\([^)]*\)\/|\.tsx$/g, "").replace(/(^|\/)index$/, ""));

/** Sample records of the service company, by the names under which addresses know them. */
const SAMPLES: Record<string, string> = {
  request: sampleId("request", 1),
  equipment: sampleId("machine", 1),
  client: sampleId("client", 2),
  staff: sampleId("user", 9),
  user: sampleId("user", 9),
  part: sampleId("part", 1),
  refill: sampleId("refill", 1),
  "part-quotes": sampleId("quote", 109),
  "parts-market": sampleId("quote", 131),
  exchange: sampleId("listing", 1),
};
/**
 * "request/[id]/assign" becomes "request/", the sample request's id and "/assign"; a kind without
 * a sample gets "1".
 */
const ADDRESSES = SCREENS.map((path) =>
  path.replace(/([^/]+)\/\[[^\]]+\]/g, (_, kind: string) => `${kind}/${SAMPLES[kind] ?? "1"}`),
);

// Each role has a home and a request card of its own.
const OWN = ["", `request/${SAMPLES.request}`];
/** All screens are many: they are read in shares, side by side. */
const sharesOf = (all: string[]) => [0, 1, 2, 3].map((share) => all.filter((_, i) => i % 4 === share));
/**
 * Ten addresses would be dealt out by index as 0, 4, 8, then 1, 5, 9, then 2, 6, then 3, 7.
 */
const READERS: [user: string, addresses: string[]][] = [
  ...sharesOf(ADDRESSES).map((share): [string, string[]] => ["dispatcher@service.example.com", share]),
  ["engineer@service.example.com", OWN],
  ["operator@fleet.example.com", OWN],
];

for (const [user, addresses] of READERS) {
  test(`everybody can read every screen: ${user}, from /${addresses[0]}`, async ({ page }) => {
    test.setTimeout(60_000 + addresses.length * 15_000);
    await signIn(page, user);
    for (const address of addresses) {
      await page.goto(`/${address}`);
      await page.waitForLoadState("networkidle");
      // Soft, so that one run names each address that fails instead of stopping at the first.
      expect.soft(await unreadable(page), `/${address}`).toEqual([]);
      expect.soft(await page.getByRole("heading", { name: "Сбой экрана" }).count(), `/${address}`).toBe(0);
    }
  });
}

/** Follows links in the running app, as a phone does, and gives those that ended it. */
async function deadly(page: Page, links: string[]): Promise<string[]> {
  const found: string[] = [];
  const calls = new Set<object>();
  page.on("request", (call) => calls.add(call));
  page.on("requestfinished", (call) => calls.delete(call));
  page.on("requestfailed", (call) => calls.delete(call));
  for (const link of links) {
    // pushState fires no popstate of its own, so the event is sent by hand to tell the running
    // app; page.goto would load the app anew.
    await page.evaluate((to) => {
      history.pushState(null, "", to);
      dispatchEvent(new PopStateEvent("popstate"));
    }, link);
    // Ends after three checks in a row, 50 ms apart, that find no call under way; an open call
    // sets the count back to 0. A link thus takes at least 150 ms.
    for (let quiet = 0; quiet < 3; quiet = calls.size > 0 ? 0 : quiet + 1) await page.waitForTimeout(50);
    if ((await page.getByRole("heading", { name: "Сбой экрана" }).count()) === 0) continue;
    found.push(link);
    // The app starts afresh here, or the failure heading could still stand and be blamed on the
    // next link.
    await page.goto("/");
  }
  return found;
}

const IDS = ["id", "requestId", "equipmentId", "clientId", "userId", "partId", "additionId"];
const linkWith = (id: string) => (screen: string) =>
  `/${screen.replace(/\[[^\]]+\]/g, id)}?${IDS.map((name) => `${name}=${id}`).join("&")}`;

for (const screens of sharesOf(SCREENS)) {
  test(`no link ends the app, whatever it names: from /${screens[0]}`, async ({ page }) => {
    test.setTimeout(180_000);
    await signIn(page, "dispatcher@service.example.com");
    // One id escaped twice, an empty one and one of 1500 digits: ten screens would give 30 links.
    const links = ["%252e%252e", "", "9".repeat(1500)].flatMap((id) => screens.map(linkWith(id)));
    expect(await deadly(page, links)).toEqual([]);
  });
}

/** What a newer server may send: codes that nobody here knows. */
const newer = (fields: string[]) => (field: string, value: unknown) =>
  fields.includes(field) && typeof value === "string" ? "NOT_YET_KNOWN" : value;
const CODES = ["role", "kind", "unit", "type", "priority", "action"];

for (const fields of [["status"], CODES]) {
  test(`a ${fields.join(", ")} of a newer server ends no screen`, async ({ page, network }) => {
    test.setTimeout(240_000);
    await signIn(page, "admin@service.example.com");
    await network.rewrite(newer(fields));
    const query = Object.entries(SAMPLES).map(([kind, id]) => `${kind}Id=${id}`);
    expect(
      await deadly(
        page,
        ADDRESSES.map((address) => `/${address}?${query.join("&")}`),
      ),
    ).toEqual([]);
  });
}

for (const user of ["operator@fleet.example.com", "dispatcher@fleet.example.com"]) {
  test(`nor does it end the home of ${user}`, async ({ page, network }) => {
    await signIn(page, user);
    await network.rewrite(newer(["status", ...CODES]));
    await page.goto("/");
    await page.waitForLoadState("networkidle");
    // Without this an empty page would pass, since it has no failure heading either.
    await expect(page.getByTestId("tab-home")).toBeVisible();
    await expect(page.getByRole("heading", { name: "Сбой экрана" })).toHaveCount(0);
  });
}

test("a screen that was covered while the phone turned dark can be read again", async ({ page }) => {
  await signIn(page, "dispatcher@solo.example.com");
  await page.goto("/parts-market");
  await page.getByText(/^ЗЦ-121/).click();
  await expect(page.getByText("Подшипник поворотной платформы").first()).toBeVisible();
  // A function, because the colour is needed more than once: poll repeats it after the way back
  // until it differs from the light one.
  const colour = () => page.getByText("Изменить марки").evaluate((title) => getComputedStyle(title).color);
  const inLight = await colour();
  await page.emulateMedia({ colorScheme: "dark" });
  await page.goBack();
  await expect.poll(colour).not.toBe(inLight);
});
