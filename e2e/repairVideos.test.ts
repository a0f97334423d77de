/*
 * Follows three videos of one engineer through the phone's queue: the first is sent at once, the
 * second is filmed without a network, and the third waits for Wi-Fi. The test steers the
 * connection in two ways, by cutting the server's calls and by a `network` value in local storage
 * that stands in for the phone's connection type. Another engineer then uses the same phone, and
 * the server's log shows under whose name each video came.
 */
import type { Page } from "@playwright/test";
import { answer, demo, expect, press, signIn, test } from "./road";

const ENGINEER = "engineer@service.example.com";

async function film(page: Page, name: string): Promise<void> {
  // The wait for the chooser starts before the press that opens it, and is awaited after.
  const chooser = page.waitForEvent("filechooser");
  await press(page, "Снять видео");
  await (await chooser).setFiles({ name, mimeType: "video/mp4", buffer: Buffer.alloc(3_000_000) });
}

test("videos go at once, with the network, or over Wi-Fi, and always under their author's name", async ({
  page,
  network,
}) => {
  await page.clock.install();
  // What the phone tells of its network.
  await page.addInitScript(() => {
    // Read at each call, so a later `setItem` changes the type without a reload. With nothing
    // stored the phone is on Wi-Fi.
    const type = () => localStorage.getItem("network") ?? "wifi";
    Object.defineProperty(navigator, "connection", { get: () => ({ type: type() }) });
  });
  const sent = async () =>
    (await demo.log()).filter(({ what }) => what.endsWith("/repair-videos")).map(({ who }) => who);
  await signIn(page, ENGINEER);
  await page.getByText("Греется двигатель бульдозера").first().click();

  // The held answer keeps the upload unfinished while the screen is left and opened again;
  // `demo.release` lets it end.
  await demo.fault({ method: "POST", path: "/requests/*/repair-videos", held: true });
  await film(page, "Стук.mp4");
  await expect(page.getByText(/^Отправляем видео\s— \d+ %$/)).toBeVisible();
  await page.goBack();
  await page.getByText("Греется двигатель бульдозера").first().click();
  await expect(page.getByText(/^Отправляем видео\s— \d+ %$/)).toBeVisible();
  await demo.release();
  await expect(page.getByText("Видео приложено")).toBeVisible();
  await answer(page);
  await expect(page.getByRole("button", { name: "Смотреть Стук.mp4" })).toBeVisible();

  await network.cut();
  await film(page, "Без связи.mp4");
  await expect(page.getByText("Нет связи — отправится само, когда появится сеть.")).toBeVisible();
  await answer(page);
  await press(page, "Убрать");
  await expect(page.getByRole("alertdialog")).toContainText("Оно не будет отправлено.");
  await answer(page, "Оставить");
  // The file has 3,000,000 bytes, and 3,000,000 / 1,048,576 is 2.86, shown as «2,9 МБ».
  await expect(page.getByText("Без связи.mp4 · 2,9 МБ — ждёт связи")).toBeVisible();
  const address = new URL(page.url()).pathname;

  // Somebody else signs in with the network back: the video is not his to send.
  await network.back();
  // On a cellular line with the switch on, the video left from the cut waits along with the next
  // one. That gives the two that the warning counts at sign-out.
  await page.evaluate(() => localStorage.setItem("network", "cellular"));
  await page.getByRole("switch", { name: "Видео — только по Wi-Fi" }).click();
  await film(page, "По Wi-Fi.mp4");
  await expect(page.getByText("Отправится по Wi-Fi: включено «Только по Wi-Fi».")).toBeVisible();
  await answer(page);
  await page.goto("/profile");
  await press(page, "Выйти");
  const warning = page.getByRole("alertdialog");
  await expect(warning).toContainText("видео: 2");
  await warning.getByRole("button", { name: "Выйти" }).click();
  await page.getByTestId("login-email").waitFor();
  await page.evaluate(() => localStorage.setItem("network", "wifi"));
  await signIn(page, "engineer2@service.example.com");
  // A minute and a second pass on Wi-Fi for the second engineer, and the log still holds the first
  // video alone. The installed clock makes this jump possible.
  await page.clock.fastForward("01:01");
  expect(await sent()).toEqual([ENGINEER]);

  await page.getByTestId("tab-profile").click();
  await press(page, "Выйти");
  await page.getByTestId("login-email").waitFor();
  await signIn(page, ENGINEER);
  // One video was sent before and two were waiting, so three entries are expected, all under the
  // first engineer.
  await expect.poll(sent).toEqual([ENGINEER, ENGINEER, ENGINEER]);
  await page.goto(address);
  await expect(page.getByRole("button", { name: "Смотреть По Wi-Fi.mp4" })).toBeVisible();
  await expect(page.getByText(/ждёт/)).toHaveCount(0);
});
