import { globSync } from "node:fs";
import { sampleId } from "../demo/sampleId";
import { expect, signIn, test } from "./road";
import { unreadable } from "./unreadable";

/** The addresses of all screens: "request/[id]/assign" with the id of the first sample request. */
const ADDRESSES = globSync("**/*.tsx", { cwd: "src/routes", exclude: (name) => name.endsWith("_layout.tsx") })
  .map((file) => file.replace(/\([^)]*\)\/|\.tsx$/g, "").replace(/(^|\/)index$/, ""))
  .map((path) => path.replace(/([^/]+)\/\[[^\]]+\]/g, (_, kind: string) => `${kind}/${sampleId(kind, 1)}`));

// Each role has a home and a request card of its own.
const OWN = ["", `request/${sampleId("request", 1)}`];
/** All screens are many: they are read in shares, side by side. */
const SHARES = [0, 1, 2, 3].map((share) => ADDRESSES.filter((_, i) => i % 4 === share));
const READERS: [user: string, addresses: string[]][] = [
  ...SHARES.map((share): [string, string[]] => ["dispatcher@service.example.com", share]),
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
      expect.soft(await unreadable(page), `/${address}`).toEqual([]);
      expect.soft(await page.getByRole("heading", { name: "Сбой экрана" }).count(), `/${address}`).toBe(0);
    }
  });
}
