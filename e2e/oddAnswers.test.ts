import type { Page } from "@playwright/test";
import { type Fields, spoiltCopies, WAYS } from "@/testing/spoilt";
import { BUILT_SERVER, SERVER } from "./playwright.config";
import { answer, demo, expect, kept, press, signIn, test } from "./road";

// Whatever one field of a request or of its list holds, the app starts for its user. What else a start hangs on draws
// nothing by itself: `src/core/oddAnswers.test.ts` tries it without a browser.

/** Such copies of a request in which all is there that any of the list has. */
function spoiltList(records: Fields[], spoil: (typeof WAYS)[string]): Fields[] {
  const whole: Fields = {};
  for (const record of records) for (const [field, value] of Object.entries(record)) whole[field] ??= value;
  return spoiltCopies(whole, spoil).map((one, n) => (one.id === whole.id ? { ...one, id: `${n}` } : one));
}

for (const [way, spoil] of Object.entries(WAYS)) {
  test(`the app starts for its user with any field of a request ${way}`, async ({ page }) => {
    await signIn(page, "dispatcher@service.example.com");
    // The first start has every odd record in its lists, each later one an odd field of the lists themselves.
    let turn = -1;
    let fields = 0;
    await page.route(
      (url) => url.pathname === "/api/v1/requests",
      async (route) => {
        const response = await route.fetch({ url: route.request().url().replace(BUILT_SERVER, SERVER) });
        const answer: Fields = await response.json();
        const copies = spoiltCopies(answer, spoil);
        fields = copies.length;
        const items = spoiltList(answer.items as Fields[], spoil);
        await route.fulfill({ json: copies[turn] ?? { ...answer, items } });
      },
    );
    // So high that all requests are drawn.
    await page.setViewportSize({ width: 390, height: 12_000 });
    expect.soft(oddIn(await started(page)), "requests").toBeUndefined();
    await page.setViewportSize({ width: 390, height: 844 });
    for (turn = 0; turn < fields; turn += 1)
      expect.soft(oddIn(await started(page)), `turn ${turn}`).toBeUndefined();
  });
}

test("a gateway that answers in the server's place takes no card from the phone", async ({
  page,
  network,
}) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByText("Течёт гидроцилиндр стрелы").first().click();
  const card = page.getByRole("heading", { name: "Течёт гидроцилиндр стрелы" });
  await kept(page, "Масло капает со штока");
  await page.route(`${BUILT_SERVER}/**`, (route) => route.fulfill({ json: { status: "maintenance" } }));
  await page.reload();
  await expect(card).toBeVisible();
  await page.waitForLoadState("networkidle");
  await page.unrouteAll();
  await network.cut();
  await page.reload();
  await expect(card).toBeVisible();
});

test("it takes no step from the phone either, and ends no home", async ({ page, network }) => {
  await signIn(page, "engineer@service.example.com");
  await expect(page.getByText("Новые назначения · 2")).toBeVisible();
  // The cards of the open requests load by themselves, for later.
  await page.waitForLoadState("networkidle");
  await network.cut();
  await page.getByText("Течёт гидроцилиндр стрелы").first().click();
  await press(page, "Принять в работу");
  await answer(page);
  await page.goBack();
  await network.back();
  const accepted = () => demo.log().then((log) => log.filter(({ what }) => what.endsWith("/accept")).length);
  for (const json of [[], null, undefined, { data: { message: "Ведутся работы" } }]) {
    const said = json === undefined ? { status: 204 } : { json };
    await page.route(`${BUILT_SERVER}/**`, (route) => route.fulfill(said));
    const tried = page.waitForResponse((response) => response.url().endsWith("/accept"));
    // The app comes to the front, and reads and sends everything anew.
    await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
    await tried;
    await page.waitForLoadState("networkidle");
    await expect(page.getByTestId("outbox-banner")).toBeVisible();
    await page.unrouteAll();
  }
  expect(await accepted()).toBe(0);
  await page.reload();
  await expect.poll(accepted).toBe(1);
  await expect(page.getByTestId("outbox-banner")).toHaveCount(0);
  await expect(page.getByText("Течёт гидроцилиндр стрелы").first()).toBeVisible();
});

test("what it says to an accept on the home or to data for passes is no success", async ({ page }) => {
  const dialog = page.getByRole("alertdialog");
  await signIn(page, "engineer@service.example.com");
  const title = page.getByText("Новые назначения · 2");
  await expect(title).toBeVisible();
  await page.route(`${BUILT_SERVER}/**`, (route) => route.fulfill({ status: 204 }));
  await page.getByRole("button", { name: "Принять", exact: true }).first().click();
  await expect(dialog).toContainText("Нет связи");
  await page.unrouteAll();
  await answer(page);

  await page.goto("/pass-data");
  await press(page, "Заполнить");
  await page.getByLabel("Марка").fill("Lada");
  const path = `${BUILT_SERVER}/api/v1/users/*/pass-data`;
  await page.route(path, (route) =>
    route.request().method() === "PUT" ? route.fulfill({ json: null }) : route.fallback(),
  );
  await press(page, "Сохранить");
  await expect(dialog).toContainText("Дошло ли, неизвестно");
});

const oddIn = (text: string) =>
  /.*\b(undefined|NaN|null|Invalid Date)\b.*|.*(\[object|сбой экрана).*/i.exec(text)?.[0];

/** Starts the app, and gives all that it says. */
async function started(page: Page): Promise<string> {
  await page.goto("/");
  await expect(page.getByRole("heading", { name: "Белова Анна Сергеевна" })).toBeVisible();
  await page.waitForLoadState("networkidle");
  return page.locator("body").innerText();
}
