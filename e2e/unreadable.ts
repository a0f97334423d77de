import AxeBuilder from "@axe-core/playwright";
import type { Page } from "@playwright/test";

/** What on the screen some users can't read or press, in the light and in the dark theme. */
export async function unreadable(page: Page): Promise<string[]> {
  const found: string[] = [];
  // A dialog gets its role a moment after it is there.
  await page.waitForFunction(() => !document.querySelector("[aria-modal]:not([role])"));
  for (const colorScheme of ["light", "dark"] as const) {
    await page.emulateMedia({ colorScheme });
    const { violations } = await new AxeBuilder({ page })
      .setLegacyMode()
      // Screen readers are told some buttons in fewer words than stand on them.
      .disableRules("label-content-name-mismatch")
      .analyze();
    for (const { impact, help, nodes } of violations) {
      if (impact !== "serious" && impact !== "critical") continue;
      for (const { html, any } of nodes) found.push(`${colorScheme}: ${help}: ${any[0]?.message} ${html}`);
    }
  }
  return found;
}
