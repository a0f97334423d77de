import {
  type Browser,
  type BrowserContext,
  test as base,
  expect,
  type Locator,
  type Page,
} from "@playwright/test";
import { ARRIVAL_SIDES } from "@/model/requests/requestPhotos";
import type { Fault } from "../demo/faults";
import { LOGIN_CODE, PASSWORD } from "../demo/subsystems/users";
import type { LogEntry } from "../demo/world";
import { BUILT_SERVER, SERVER } from "./playwright.config";
import { unreadable } from "./unreadable";

export { expect };

/** The demo server keeps a world for each worker, so that roads can be walked side by side. */
export const world = { "X-Demo-World": process.env.TEST_PARALLEL_INDEX ?? "" };

const post = (path: string, body?: unknown) =>
  fetch(`${SERVER}/demo/${path}`, {
    method: "POST",
    headers: { ...world, "Content-Type": "application/json" },
    body: body === undefined ? undefined : JSON.stringify(body),
  });

export const demo = {
  fault: (fault: Fault) => post("faults", fault),
  /** Lets the answers go that a fault holds. */
  release: () => post("release"),
  expireTokens: () => post("expire-tokens"),
  /** Whether the line to the server lives again. */
  isReached: () =>
    fetch(`${SERVER}/api/v1/app/version`, { headers: world }).then(
      ({ ok }) => ok,
      () => false,
    ),
  /** What the server has done, in order: "POST /requests/…/accept". */
  log: async (): Promise<LogEntry[]> => (await fetch(`${SERVER}/demo/log`, { headers: world })).json(),
};

/** The phone's network. The app itself stays reachable: on a phone it is installed. */
export function networkOf(context: BrowserContext) {
  const calls = `${BUILT_SERVER}/**`;
  return {
    cut: () => context.route(calls, (route) => route.abort("internetdisconnected")),
    back: () => context.unroute(calls),
    /** Puts other fields into the server's answers at a path. */
    change: (path: string, fields: object) =>
      context.route(`${BUILT_SERVER}/api/v1${path}`, async (route) => {
        const url = route.request().url().replace(BUILT_SERVER, SERVER);
        const response = await route.fetch({ url });
        await route.fulfill({ response, json: { ...(await response.json()), ...fields } });
      }),
    /** Puts other values into every record that the server gives from now on, but for the user's own account. */
    rewrite: (value: (field: string, value: unknown) => unknown) =>
      context.route(new RegExp(`^${BUILT_SERVER}/api/v1/(?!auth/)`), async (route) => {
        const url = route.request().url().replace(BUILT_SERVER, SERVER);
        const response = await route.fetch({ url });
        const isRecord = response.headers()["content-type"]?.includes("json");
        const body = isRecord ? JSON.stringify(JSON.parse(await response.text(), value)) : undefined;
        await route.fulfill({ response, body });
      }),
  };
}

/** Each road begins with a fresh server and a fresh phone, and ends on a screen that everybody can read. */
export const test = base.extend<{
  network: ReturnType<typeof networkOf>;
  fresh: undefined;
  readable: undefined;
}>({
  extraHTTPHeaders: world,
  fresh: [
    // biome-ignore lint/correctness/noEmptyPattern: the test runner asks for this form
    async ({}, use) => {
      await post("reset");
      await use(undefined);
    },
    { auto: true },
  ],
  readable: [
    async ({ context }, use, road) => {
      await use(undefined);
      // What still waits for the road to answer it is let go.
      const routed = [context, ...context.pages()];
      await Promise.all(routed.map((one) => one.unrouteAll({ behavior: "ignoreErrors" })));
      if (road.status !== road.expectedStatus) return;
      for (const page of context.pages()) expect(await unreadable(page)).toEqual([]);
    },
    { auto: true },
  ],
  network: async ({ context }, use) => use(networkOf(context)),
});

export async function signIn(page: Page, email: string): Promise<void> {
  // An engineer is introduced to his work first, once on each phone. A dialog may lie above that.
  const skip = page.getByRole("button", { name: "Пропустить", exact: true });
  await page.addLocatorHandler(skip, () => skip.dispatchEvent("click"));
  // He has all the ways to other screens before him.
  await page.addInitScript(() => localStorage.setItem("kalvor-home-links", "open"));
  await page.goto("/");
  await enter(page, email);
  await page.getByTestId("tab-home").waitFor();
}

/** Signs somebody in on a phone of his own. */
export async function phoneOf(browser: Browser, baseURL: string | undefined, email: string): Promise<Page> {
  const page = await (await browser.newContext({ baseURL })).newPage();
  await page.clock.install();
  await signIn(page, email);
  return page;
}

/** Presses the button of this name on the screen on top: covered screens stay in the page. */
export const press = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole("button", { name, exact: true }).filter({ visible: true }).first().click();

/** Answers the dialog. */
export const answer = (page: Page, name = "OK") =>
  page.getByRole("alertdialog").getByRole("button", { name, exact: true }).click();

export const shown = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();

/** Opens a request wherever it stands: of a long list only the rows near the screen exist. */
export async function findRequest(page: Page, title: string): Promise<void> {
  await page.getByLabel("Найти заявку").click();
  await page.getByLabel("Что найти").fill(title);
  await page.getByText(title).filter({ visible: true }).first().click();
}

/** Opens the page anew. What was read less than half a minute ago would not be read again. */
export async function reopen(page: Page): Promise<void> {
  await page.clock.fastForward("00:31");
  await page.reload();
}

/** Signs in from where the page stands. */
export async function enter(page: Page, email: string): Promise<void> {
  await page.getByTestId("login-email").fill(email);
  await page.getByTestId("login-password").fill(PASSWORD);
  await page.getByTestId("login-submit").click();
  const code = page.getByTestId("login-code");
  const home = page.getByTestId("tab-home");
  await code.or(home).first().waitFor({ state: "attached" });
  if (await code.isVisible()) {
    await code.fill(LOGIN_CODE);
    await page.getByTestId("login-submit").click();
  }
}

/** Has the phone's background check show a notification, of a new request unless `other` says more. */
export async function notify(
  page: Page,
  network: ReturnType<typeof networkOf>,
  requestId: string | null,
  other: { code?: string; title?: string; body?: string } = {},
): Promise<void> {
  const item = {
    id: "N1",
    code: "N1",
    title: "Новая заявка",
    body: "Течёт гидроцилиндр стрелы",
    createdAt: new Date(Date.now() + 60_000).toISOString(),
    readAt: null,
    requestId,
    ...other,
  };
  await network.change("/notifications?*", { items: [item], unreadCount: 1 });
  await page.waitForFunction(() => "runBackgroundTasks" in globalThis);
  await expect
    .poll(async () => {
      await page.evaluate("runBackgroundTasks()");
      return page.getByRole("region", { name: item.title }).count();
    })
    .toBe(1);
}

/** Waits until the phone has written all these texts down, for its next start. */
export const kept = (page: Page, ...texts: string[]) =>
  expect
    .poll(async () => {
      const written = await page.evaluate(readFiles);
      return texts.filter((text) => !written.includes(text));
    })
    .toEqual([]);

/** Runs in the browser, whose app keeps its files in one table. */
async function readFiles(): Promise<string> {
  const answer = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
  const database = await answer(indexedDB.open("kalvor"));
  const files: Blob[] = await answer(database.transaction("files").objectStore("files").getAll());
  database.close();
  return (await Promise.all(files.map((file) => file.text()))).join("\n");
}

/** Draws a stroke across the signature pad, from its left edge to its right. */
export async function sign(page: Page): Promise<void> {
  const pad = page.getByTestId("signature-pad");
  await pad.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await pad.boundingBox())!;
  await page.mouse.move(x + width * 0.1, y + height * 0.2);
  await page.mouse.down();
  for (let step = 1; step <= 10; step++) {
    await page.mouse.move(x + width * (0.1 + step * 0.08), y + height * (step % 2 ? 0.8 : 0.2));
  }
  await page.mouse.up();
}

/** Presses a button that opens the camera or the gallery, which give a picture. */
export async function takePhoto(page: Page, button: string): Promise<void> {
  const press = page.getByRole("button", { name: button, exact: true }).last().click();
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), press]);
  await chooser.setFiles("assets/icon.png");
}

export const SIDES = ["Спереди", "Справа", "Сзади", "Слева"];

/** Opens a request whose engineer is at the machine, and photographs it from its four sides. */
export async function photographSides(page: Page, title = "Греется двигатель бульдозера"): Promise<void> {
  await page.getByText(title).first().click();
  for (const side of SIDES) {
    await takePhoto(page, `Снять: ${side}`);
    await expect(page.getByRole("button", { name: `Снять: ${side}`, exact: true })).toHaveCount(0);
  }
}

/** The calls of a colleague whose own phone is not part of the road. */
export async function colleague(email: string) {
  const call = async (path: string, body: object | FormData = {}, method = "POST", headers = {}) => {
    const isForm = body instanceof FormData;
    const answer = await fetch(`${SERVER}/api/v1${path}`, {
      method,
      headers: { ...world, ...headers, ...(!isForm && { "Content-Type": "application/json" }) },
      body: method === "GET" ? undefined : isForm ? body : JSON.stringify(body),
    });
    expect(answer.ok, path).toBe(true);
    return answer.status === 204 ? null : answer.json();
  };
  const { challenge } = await call("/auth/login", { email, password: PASSWORD });
  const { accessToken } = await call("/auth/login/verify", { challengeId: challenge.id, code: LOGIN_CODE });
  return (path: string, body?: object | FormData, method?: "GET" | "POST" | "PUT" | "PATCH" | "DELETE") =>
    call(path, body, method, { Authorization: `Bearer ${accessToken}` });
}

type Colleague = Awaited<ReturnType<typeof colleague>>;

/** An engineer photographs the machine and the works. */
export async function photograph(engineer: Colleague, path: string): Promise<void> {
  for (const kind of [...ARRIVAL_SIDES, "WORK"]) {
    const photo = new FormData();
    photo.append("file", new File(["jpeg"], "photo.jpg", { type: "image/jpeg" }));
    photo.append("takenAt", new Date().toISOString());
    photo.append("kind", kind);
    await engineer(`${path}/photos`, photo);
  }
}

/** An engineer photographs the machine and the works, and hands them in. */
export async function handIn(
  engineer: Colleague,
  path: string,
  parts: { name: string; quantity: number; unit: string }[] = [],
): Promise<void> {
  await photograph(engineer, path);
  const engineerReport = "Заменил изношенное, проверил под нагрузкой.";
  await engineer(`${path}/complete`, { engineerReport, engineerHours: 4, parts });
}
