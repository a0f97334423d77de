import { globSync } from "node:fs";
import { sampleId } from "../demo/sampleId";
import { expect, signIn, test } from "./road";
import { unreadable } from "./unreadable";

const USERS = [
  "dispatcher@service.example.com",
  "engineer@service.example.com",
  "operator@fleet.example.com",
];

/** The addresses of all screens: "request/[id]/assign" with the id of the first sample request. */
const ADDRESSES = globSync("**/*.tsx", { cwd: "src/routes", exclude: (name) => name.endsWith("_layout.tsx") })
  .map((file) =>
    file
      .replace(/\.tsx$/, "")
      .replace(/(^|\/)index$/, "")
      .replace(/\([^)]*\)\/?/g, ""),
  )
  .map((path) => path.replace(/([^/]+)\/\[[^\]]+\]/g, (_, kind: string) => `${kind}/${sampleId(kind, 1)}`))
  .sort();

for (const user of USERS) {
  test(`everybody can read every screen: ${user}`, async ({ page }) => {
    test.setTimeout(30_000 + ADDRESSES.length * 10_000);
    await signIn(page, user);
    for (const address of ADDRESSES) {
      await page.goto(`/${address}`);
      await page.waitForLoadState("networkidle");
      expect.soft(await unreadable(page), `/${address}`).toEqual([]);
    }
  });
}
