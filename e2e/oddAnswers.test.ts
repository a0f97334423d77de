import type { Page } from "@playwright/test";
import { BUILT_SERVER, SERVER } from "./playwright.config";
import { expect, signIn, test } from "./road";

// The calls that everything hangs on. Whatever one field of their answers holds, the app starts for its user.

type Json = null | string | number | boolean | Json[] | Fields;
type Fields = { [field: string]: Json };
type Spoil = (value: Json) => Json | undefined;

const WAYS: Record<string, Spoil> = {
  missing: () => undefined,
  null: () => null,
  "of another type": (value) => (typeof value === "string" ? 7 : "x"),
};

const isFields = (value: Json | undefined): value is Fields =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/** One copy of a record for each of its fields, with that one spoilt. */
function spoiltCopies(record: Fields, spoil: Spoil): Fields[] {
  return Object.entries(record).flatMap(([field, value]) => {
    const { [field]: _, ...others } = record;
    const spoilt = spoil(value);
    const below = isFields(value) ? spoiltCopies(value, spoil) : [];
    return [
      spoilt === undefined ? others : { ...others, [field]: spoilt },
      ...below.map((one) => ({ ...others, [field]: one })),
    ];
  });
}

/** A list of such copies, made of a record in which all is there that any of the list has. */
function spoiltList(records: Fields[], spoil: Spoil): Fields[] {
  const whole: Fields = {};
  for (const record of records) for (const [field, value] of Object.entries(record)) whole[field] ??= value;
  return spoiltCopies(whole, spoil).map((one, n) => (one.id === whole.id ? { ...one, id: `${n}` } : one));
}

const NOTIFICATION = {
  id: "N1",
  code: "N1",
  title: "Новая заявка",
  body: "Течёт гидроцилиндр стрелы",
  createdAt: new Date(Date.now() + 60_000).toISOString(),
  readAt: null,
  requestId: "7",
};

for (const [way, spoil] of Object.entries(WAYS)) {
  test(`the app starts for its user with any field of an answer ${way}`, async ({ page }) => {
    test.setTimeout(240_000);
    await signIn(page, "dispatcher@service.example.com");

    const answers = new Map<string, Fields>();
    let turn = -1;
    const spoiltAt = (path: string, answer: Fields): Fields => {
      const copies = spoiltCopies(answer, spoil);
      // Without a renewed sign-in nothing else is asked, so its fields have turns of their own.
      const first = path === "/auth/refresh" ? 0 : 2;
      return copies[turn - first] ?? answer;
    };
    for (const path of ["/auth/refresh", "/auth/me", "/app/version", "/requests", "/notifications"]) {
      await page.route(
        (url) => url.pathname === `/api/v1${path}`,
        async (route) => {
          const url = route.request().url();
          // From the second time on the answer comes from here: a sign-in can be renewed with it only once.
          if (!answers.has(url)) {
            const response = await route.fetch({ url: url.replace(BUILT_SERVER, SERVER) });
            answers.set(url, await response.json());
          }
          const answer = { ...answers.get(url) };
          if (path === "/requests" && turn < 0) answer.items = spoiltList(answer.items as Fields[], spoil);
          if (path === "/notifications") {
            const items = spoiltList([NOTIFICATION], spoil);
            answer.items = [...items.slice(turn), ...items];
          }
          await route.fulfill({ json: spoiltAt(path, answer) });
        },
      );
    }
    // So high that all requests are drawn.
    await page.setViewportSize({ width: 390, height: 12_000 });
    expect.soft(oddIn(await started(page)), "requests").toBeUndefined();
    await page.setViewportSize({ width: 390, height: 844 });
    const fields = [...answers.values()].map((answer) => spoiltCopies(answer, spoil).length);
    for (turn = 0; turn < Math.max(...fields) + 2; turn += 1)
      expect.soft(oddIn(await started(page)), `turn ${turn}`).toBeUndefined();
  });
}

const oddIn = (text: string) =>
  /.*\b(undefined|NaN|null|Invalid Date)\b.*|.*(\[object|сбой экрана).*/i.exec(text)?.[0];

/** Starts the app, and gives all that it says. */
async function started(page: Page): Promise<string> {
  await page.goto("/");
  await expect(page.getByRole("heading", { name: "Белова Анна Сергеевна" })).toBeVisible();
  await page.waitForFunction(() => "runBackgroundTasks" in globalThis);
  await page.evaluate("runBackgroundTasks().catch(() => {})");
  await page.waitForLoadState("networkidle");
  return page.locator("body").innerText();
}
