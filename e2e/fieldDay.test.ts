/*
 * Puts an engineer's working day through bad conditions: no network, a restart, a slow or dead
 * line, a refused step, a request that goes to somebody else. Work done offline waits in a queue
 * on the device and goes out by itself once the network and its owner are back. The tests
 * therefore check three places: what the screen promises, what is kept across a reload, and what
 * the server's log finally holds. Cutting and restoring the network has to happen at exact points,
 * mostly after something is known to be stored or loaded.
 */
import type { Page } from "@playwright/test";
import { answer, colleague, demo, expect, kept, SIDES, signIn, takePhoto, test } from "./road";

const ENGINEER = "engineer@service.example.com";
const COLLEAGUE = "engineer2@service.example.com";

/** The steps and photos that the server took, by whom and in order. */
const workDone = async () =>
  (await demo.log())
    .filter(({ what }) => what.startsWith("POST /requests/"))
    .map(({ who, what }) => `${who.split("@")[0]}: ${what.split("/").at(-1)}`);

async function signOut(page: Page, unsent?: string) {
  await page.getByTestId("tab-profile").click();
  await page.getByTestId("sign-out").click();
  // With unsent work the app must warn in these words before it lets the user go. Without the
  // argument no dialog is answered, so an unexpected one would keep the sign-in screen from
  // appearing.
  if (unsent) {
    await expect(page.getByRole("alertdialog")).toContainText(unsent);
    await answer(page, "Выйти");
  }
  await expect(page.getByTestId("login-email")).toBeVisible();
}

const openRequest = (page: Page) => page.getByText("Течёт гидроцилиндр стрелы").first().click();

test("a day without a network: accept, arrive, four photos, a restart, another user in between", async ({
  page,
  context,
  network,
}) => {
  test.setTimeout(180_000);
  await signIn(page, ENGINEER);
  // The number is the starting point for later checks: accepting one request offline brings it
  // down to one.
  await expect(page.getByText("Новые назначения · 2")).toBeVisible();
  // The cards of the open requests load by themselves, for later.
  await page.waitForLoadState("networkidle");
  await network.cut();

  await openRequest(page);
  await page.getByRole("button", { name: "Принять в работу" }).click();
  await answer(page);
  await page.getByRole("button", { name: "Прибыл на объект" }).click();
  await answer(page);
  for (const side of SIDES) {
    // The wait starts before the click and is awaited after it; begun later, it could miss the
    // event.
    const chooser = page.waitForEvent("filechooser");
    await page.getByRole("button", { name: `Снять: ${side}`, exact: true }).click();
    await (await chooser).setFiles("assets/icon.png");
    // A side that has been photographed leaves the list, so each pass ends before the next one
    // starts.
    await expect(page.getByRole("button", { name: `Снять: ${side}`, exact: true })).toHaveCount(0);
  }

  // The next page has no network to read this from, so the old one is closed only after the text
  // is known to be kept.
  await kept(page, "Масло капает со штока");
  await page.close();
  // A page in the same context shares its storage, which makes this a restart of the app and not a
  // new device.
  const next = await context.newPage();
  await next.goto("/");
  await expect(next.getByTestId("outbox-banner")).toBeVisible();
  await expect(next.getByText("Новые назначения · 1")).toBeVisible();
  await openRequest(next);
  await expect(next.getByTestId("queued-ACCEPT")).toBeVisible();
  await expect(next.getByTestId("queued-ARRIVE")).toBeVisible();
  await expect(next.getByText("Фото ждут отправки: 4")).toBeVisible();
  await next.goBack();
  // The four photos are the four sides, and the two actions are accepting and arriving.
  await signOut(next, "Не отправлено снимков: 4, действий: 2.");

  // The network returns before the colleague signs in, which gives the queue every chance to leave
  // under the wrong name. The empty log proves that it waited.
  await network.back();
  await signIn(next, COLLEAGUE);
  await expect(next.getByTestId("outbox-banner")).toHaveCount(0);
  expect(await workDone()).toEqual([]);
  await signOut(next);

  await signIn(next, ENGINEER);
  // Sending runs in the background, so the log is polled. The order matters: accepting, arriving,
  // then the photos.
  await expect
    .poll(workDone)
    .toEqual(["engineer: accept", "engineer: arrive", ...SIDES.map(() => "engineer: photos")]);
  await openRequest(next);
  await expect(next.getByText("Фото получено сервером: 4")).toBeVisible();
  await expect(next.getByTestId("queued-ACCEPT")).toHaveCount(0);
  await expect(next.getByText("Сфотографируйте выполненные работы и заполните отчёт")).toBeVisible();
});

/** Runs in the page: from outside, the second tap of a double tap would come too late on a busy machine. */
const tapOnceOneIsLeft = ([x, y]: readonly [number, number]) =>
  new Promise<void>((tapped) => {
    // Checks once per frame until the list has shrunk to one request. That is the moment when the
    // remaining card may have moved under the finger.
    const look = () => {
      if (!document.body.textContent.includes("Новые назначения · 1")) return requestAnimationFrame(look);
      setTimeout(() => {
        // Clicks whatever lies at that point now, not the element that was there at the first tap.
        (document.elementFromPoint(x, y) as HTMLElement).click();
        tapped();
      }, 50);
    };
    look();
  });

for (const line of ["slow", "dead"] as const) {
  test(`a second press on "Принять" over a ${line} line does not take the next request too`, async ({
    page,
  }) => {
    await signIn(page, ENGINEER);
    const accept = page.getByRole("button", { name: "Принять", exact: true });
    await expect(accept).toHaveCount(2);
    // The answer comes when the shield of the first press is long down.
    await demo.fault({ path: "/requests/*/accept", delayMs: 1500, lostAnswer: line === "dead" });
    // The mouse passes by the handler that closes the introduction, and the button may still move.
    await accept.first().click({ trial: true });
    const { x, y, width, height } = (await accept.first().boundingBox())!;
    // Both taps use this one point, the middle of the first button, as a finger that does not move
    // would.
    const finger = [x + width / 2, y + height / 2] as const;
    // Started without waiting, so that the page is already watching when the first click lands. It
    // is awaited after the click.
    const again = page.evaluate(tapOnceOneIsLeft, finger);
    await page.mouse.click(...finger);
    await again;
    // A slow answer still arrives and asks nothing; a lost one leaves a dialog to close first.
    if (line === "dead") await answer(page);
    // Were it taken, there would be nothing left to press.
    await accept.click();
    await expect(accept).toHaveCount(0);
  });
}

test("a dispatcher sees the request move", async ({ page, browser, baseURL }) => {
  await page.clock.install();
  await signIn(page, "dispatcher@service.example.com");
  await openRequest(page);
  await expect(page.getByText("Ждём, когда инженер примет заявку")).toBeVisible();

  // A separate context keeps the engineer's sign-in away from the dispatcher's page.
  const phone = await browser.newContext({ baseURL });
  const engineer = await phone.newPage();
  await signIn(engineer, ENGINEER);
  await openRequest(engineer);
  await engineer.getByRole("button", { name: "Принять в работу" }).click();
  await answer(engineer);
  await phone.close();

  // What was read less than half a minute ago counts as fresh.
  await page.clock.fastForward("00:31");
  await page.reload();
  await expect(page.getByText("Инженер в пути")).toBeVisible();

  await page.goto("/");
  await page.getByTestId("tab-archive").click();
  await expect(page.getByText("Заменить башмаки гусеницы")).toBeVisible();
});

test("a refused step is shown with its reason and a way out", async ({ page, network }) => {
  await signIn(page, ENGINEER);
  await openRequest(page);
  await network.cut();
  await page.getByRole("button", { name: "Принять в работу" }).click();
  await answer(page);
  // Armed before the network returns, since the queued step leaves by itself as soon as it can.
  await demo.fault({ path: "/requests/*/accept", code: "NOT_ASSIGNEE", message: "Не ваша" });
  await network.back();

  await expect(page.getByText("Заявка передана другому инженеру")).toBeVisible({ timeout: 30_000 });
  // The home tells it too: the request may be on no list of his any more.
  await page.goBack();
  await expect(page.getByTestId("refused-work")).toContainText("Заявка передана другому инженеру");
  await page.getByRole("button", { name: "Понятно, убрать" }).click();
  await expect(page.getByTestId("refused-work")).toHaveCount(0);
  await openRequest(page);
  // The refused step is gone from the queue and the button is back, so the engineer can try again.
  await expect(page.getByTestId("queued-ACCEPT")).toHaveCount(0);
  await expect(page.getByRole("button", { name: "Принять в работу" })).toBeVisible();
});

test("whoever declines a request and goes on to another stays there", async ({ page }) => {
  await signIn(page, ENGINEER);
  await openRequest(page);
  await page.getByRole("button", { name: "Отклонить", exact: true }).click();
  await page.getByLabel("Почему не можете выполнить").fill("Нужен гидравлик с прессом");
  // The request is held until `release` below, so its answer comes when the engineer is already on
  // another form.
  await demo.fault({ path: "/requests/*/decline", held: true, lostAnswer: true });
  await page.getByRole("button", { name: "Отклонить заявку" }).click();
  // Screens left behind may still be in the page, so the last button is the one on top.
  await page.getByRole("button", { name: "Назад", exact: true }).last().click();
  await expect(page).not.toHaveURL(/decline/);
  await page.getByRole("button", { name: "Нужны запчасти", exact: true }).click();
  await page.getByLabel("Наименование").fill("Манжета");
  await demo.release();
  // The late result is told wherever the user is now. Closing it must neither change the screen
  // nor empty the field that is being filled in.
  await expect(page.getByRole("alertdialog")).toContainText("возвращена диспетчеру");
  await answer(page);
  await expect(page.getByLabel("Наименование")).toHaveValue("Манжета");
});

test("a request given to a colleague says so on the first engineer's phone, until it comes back", async ({
  page,
  network,
}) => {
  await signIn(page, ENGINEER);
  const open = () => page.getByText("Греется двигатель бульдозера").first().click();
  await open();
  await expect(page.getByTestId("action-bar")).toBeVisible();
  const path = new URL(page.url()).pathname.replace("request", "requests");
  const office = await colleague("dispatcher@service.example.com");
  const assign = async (email: string) => {
    // The id comes from the engineer's own account, so no fixed id is needed here.
    const { id: engineerId } = await (await colleague(email))("/auth/me", undefined, "GET");
    await office(`${path}/assign`, { engineerId });
  };
  await assign(COLLEAGUE);
  // The phone does not yet know of the change. Taking a photo brings it in touch with the server,
  // which refuses the photo and so reveals that the request is gone.
  await takePhoto(page, "Снять: Спереди");
  const gone = page.getByText("Заявка вам больше недоступна");
  await expect(gone).toBeVisible();
  await expect(page.getByTestId("action-bar")).toHaveCount(0);
  await expect(page.getByText(/^Не принято/)).toBeVisible();

  // The mark must be stored before the network is cut, because the reload has nothing else to
  // learn it from.
  await kept(page, '"gone":true');
  await network.cut();
  await page.reload();
  await expect(gone).toBeVisible();

  await assign(ENGINEER);
  // An app that ends while it renews its sign-in would lose it.
  await page.goto("about:blank");
  await network.back();
  await page.goto("/");
  // The request is back as a new assignment, which makes three instead of the usual two.
  await expect(page.getByText("Новые назначения · 3")).toBeVisible();
  // The cards have to finish loading first: the request is then opened offline and must show its
  // renewed state.
  await page.waitForLoadState("networkidle");
  await network.cut();
  await open();
  await expect(page.getByRole("button", { name: "Принять в работу" })).toBeVisible();
  await expect(gone).toHaveCount(0);
});
