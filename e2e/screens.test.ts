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
const SEEN_BY = {
  "dispatcher@service.example.com": new Set(ADDRESSES),
  "engineer@service.example.com": new Set(OWN),
  "operator@fleet.example.com": new Set(OWN),
};

for (const [user, addresses] of Object.entries(SEEN_BY)) {
  test(`everybody can read every screen: ${user}`, async ({ page }) => {
    test.setTimeout(60_000 + addresses.size * 15_000);
    await signIn(page, user);
    for (const address of addresses) {
      await page.goto(`/${address}`);
      await page.waitForLoadState("networkidle");
      expect.soft(await unreadable(page), `/${address}`).toEqual([]);
    }
  });
}
