import { type BrowserContext, test as base, type Page } from "@playwright/test";
import type { Fault } from "../demo/faults";
import { LOGIN_CODE, PASSWORD } from "../demo/sample/people";
import type { LogEntry } from "../demo/world";
import { SERVER } from "./playwright.config";

export { expect } from "@playwright/test";

const post = (path: string, body?: unknown) =>
  fetch(`${SERVER}/demo/${path}`, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: body === undefined ? undefined : JSON.stringify(body),
  });

export const demo = {
  fault: (fault: Fault) => post("faults", fault),
  expireTokens: () => post("expire-tokens"),
  /** What the server has done, in order: "POST /requests/…/accept". */
  log: async (): Promise<LogEntry[]> => (await fetch(`${SERVER}/demo/log`)).json(),
};

/** The phone's network. The app itself stays reachable: on a phone it is installed. */
function networkOf(context: BrowserContext) {
  const calls = `${SERVER}/**`;
  return {
    cut: () => context.route(calls, (route) => route.abort("internetdisconnected")),
    back: () => context.unroute(calls),
  };
}

/** Each road begins with a fresh server and a fresh phone. */
export const test = base.extend<{ network: ReturnType<typeof networkOf>; fresh: undefined }>({
  fresh: [
    // biome-ignore lint/correctness/noEmptyPattern: the test runner asks for this form
    async ({}, use) => {
      await post("reset");
      await use(undefined);
    },
    { auto: true },
  ],
  network: async ({ context }, use) => use(networkOf(context)),
});

export async function signIn(page: Page, email: string): Promise<void> {
  await page.goto("/");
  await page.getByTestId("login-email").fill(email);
  await page.getByTestId("login-password").fill(PASSWORD);
  await page.getByTestId("login-submit").click();
  const code = page.getByTestId("login-code");
  const home = page.getByTestId("tab-home");
  await code.or(home).first().waitFor();
  if (await code.isVisible()) {
    await code.fill(LOGIN_CODE);
    await page.getByTestId("login-submit").click();
  }
  await home.waitFor();
}
