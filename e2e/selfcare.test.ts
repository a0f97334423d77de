/*
 * Walks through what users do for themselves: registering a company, reporting problems, answering
 * notifications, setting the digest and updating the app. Many tests break something on purpose,
 * with a fault in the demo server, a cut network or a changed answer, and then check that the
 * user's work or place in the app survived. The order matters in these: a fault is set before the
 * step it should hit, and a screen is loaded before the network is cut. What reached the server is
 * read from the demo's log, the rest from the page.
 */
import type { Page } from "@playwright/test";
import { answer, colleague, demo, expect, kept, notify, press, signIn, test } from "./road";

/**
 * Reaches the form from the sign-in screen; whoever comes from the demo calls fillOrganization
 * directly.
 */
async function fillRegistration(page: Page, email: string) {
  await page.goto("/login");
  await page.getByTestId("login-register").click();
  await fillOrganization(page, email);
}

/**
 * Leaves the form unfit to send: the password is "kovsh-2026-new", its repetition "kovsh-2026". A
 * caller that wants to get through has to fill the repetition again.
 */
async function fillOrganization(page: Page, email: string) {
  await page.getByRole("radio", { name: /Сервисный центр/ }).click();
  await page.getByLabel("Название организации").fill("ООО «Новый ковш»");
  await page.getByLabel("ФИО администратора").fill("Гринёва Алла Петровна");
  await page.getByLabel("Электронная почта — логин").fill(email);
  // The label of the repetition begins with the same word, so only an exact name picks out this
  // field.
  await page.getByRole("textbox", { name: "Пароль", exact: true }).fill("kovsh-2026-new");
  await page.getByLabel("Пароль ещё раз").fill("kovsh-2026");
  await page.getByRole("checkbox", { name: /^Даю согласие/ }).click();
  // The text beside the box ticks it too, where it is no link.
  await page.getByText("Принимаю").click({ position: { x: 10, y: 10 } });
}

test("a company registers, and its administrator is in", async ({ page }) => {
  await fillRegistration(page, "admin@service.example.com");
  // Two refusals come in turn, first for the unequal passwords and then for the taken address. The
  // form keeps its other fields, so each refusal is mended by filling one field.
  await press(page, "Зарегистрироваться");
  await expect(page.getByText("Пароли не совпадают")).toBeVisible();
  await page.getByLabel("Пароль ещё раз").fill("kovsh-2026-new");
  await press(page, "Зарегистрироваться");
  await expect(page.getByText("Такая почта уже зарегистрирована")).toBeVisible();
  await page.getByLabel("Электронная почта — логин").fill("grineva@kovsh.example.com");
  await press(page, "Зарегистрироваться");
  await expect(page.getByRole("heading", { name: "Гринёва Алла Петровна" })).toBeVisible();

  // Her phone has never been confirmed with a code.
  await page.getByTestId("tab-profile").click();
  await press(page, "Сменить пароль");
  await page.getByLabel("Текущий пароль").fill("kovsh-2026-new");
  await page.getByLabel("Новый пароль", { exact: true }).fill("ekskavator-77");
  await page.getByLabel("Новый пароль ещё раз").fill("ekskavator-77");
  await press(page, "Сменить пароль");
  await expect(page.getByRole("alertdialog")).toContainText("Войдите с новым паролем");
  // The new password ends the sign-in: once the message is answered, the sign-in form is back.
  await answer(page);
  await expect(page.getByTestId("login-email")).toBeVisible();
});

test("whoever has looked around in the demo registers from there", async ({ page }) => {
  await page.goto("/login");
  await page.getByTestId("login-demo").click();
  await page.getByRole("button", { name: /^Свои заявки/ }).click();
  await expect(page.getByLabel("Как вас указывать в актах")).toBeVisible();
  // The first visit to the form is given up, to see that the way back ends at sign-in. The second
  // one registers.
  await page.getByRole("link", { name: /back/ }).click();
  await expect(page.getByTestId("login-email")).toBeVisible();

  await page.getByTestId("login-demo").click();
  await page.getByRole("button", { name: /^Свои заявки/ }).click();
  await fillOrganization(page, "grineva@kovsh.example.com");
  await page.getByLabel("Пароль ещё раз").fill("kovsh-2026-new");
  await press(page, "Зарегистрироваться");
  await expect(page.getByRole("heading", { name: "Гринёва Алла Петровна" })).toBeVisible();
  // Counts hidden elements too, so a second home left under the visible one would fail here.
  await expect(page.getByTestId("tab-home")).toHaveCount(1);
});

test("a registered company whose sign-in fails is not registered twice", async ({ page }) => {
  // Set before the form is sent: the registration itself goes through, and the sign-in that
  // follows it gets the 500.
  await demo.fault({ path: "/auth/login", status: 500 });
  await fillRegistration(page, "grineva@kovsh.example.com");
  await page.getByLabel("Пароль ещё раз").fill("kovsh-2026-new");
  await press(page, "Зарегистрироваться");
  await answer(page);
  // The address just registered is already filled in, so the user has only to sign in, not to
  // register again.
  await expect(page.getByTestId("login-email").filter({ visible: true })).toHaveValue(
    "grineva@kovsh.example.com",
  );
  // The page alone can't show a repeated call, so the server's log is counted.
  expect((await demo.log()).filter(({ what }) => what === "POST /auth/register")).toHaveLength(1);
});

test("a registration whose answer was lost is completed by the next try in the same mode", async ({
  page,
}) => {
  // The server does its work here and only the answer is lost, so the app can't tell this from a
  // registration that failed.
  await demo.fault({ path: "/auth/register", lostAnswer: true });
  await fillRegistration(page, "grineva@kovsh.example.com");
  await page.getByLabel("Пароль ещё раз").fill("kovsh-2026-new");
  await press(page, "Зарегистрироваться");
  await answer(page);
  // The company exists, as a service centre for good.
  await page.getByRole("radio", { name: /Собственник техники/ }).click();
  // With the other mode the form no longer matches the company that exists, and the address counts
  // as taken. Going back to the first mode makes the same press succeed.
  await press(page, "Зарегистрироваться");
  await expect(page.getByText("Такая почта уже зарегистрирована")).toBeVisible();
  await page.getByRole("radio", { name: /Сервисный центр/ }).click();
  await press(page, "Зарегистрироваться");
  await expect(page.getByRole("heading", { name: "Гринёва Алла Петровна" })).toBeVisible();
});

test("a problem reported without a network goes out by itself", async ({ page, network }) => {
  await signIn(page, "engineer@service.example.com");
  await page.goto("/my-feedback");
  // The list has to be loaded before the network goes; this entry shows that it is.
  await expect(page.getByText("Разобрано", { exact: true })).toBeVisible();
  await press(page, "Сообщить о проблеме");
  await network.cut();
  await page.getByLabel("Что случилось").fill("Не открывается акт по заявке");
  await press(page, "Отправить");
  await expect(page.getByText("Сообщение сохранено на телефоне")).toBeVisible();
  await answer(page);
  // The report is listed at once with a waiting mark, and the mark gives way to "На рассмотрении"
  // when the report has been sent.
  await expect(page.getByText("Ждёт связи", { exact: true })).toBeVisible();
  await network.back();
  // The app starts anew, and sends what an earlier run left.
  await page.reload();
  await expect(page.getByText("На рассмотрении", { exact: true })).toBeVisible();
  await expect(page.getByText("Ждёт связи", { exact: true })).toBeHidden();
});

test("a screen that fails is reported, and the app goes on", async ({ page, context }) => {
  await signIn(page, "engineer@service.example.com");
  const path = "/my-feedback";
  // The null in the list is what makes the screen fail. The route stays until it is removed below.
  await context.route("**/api/v1/feedback", (route) =>
    route.fulfill({ json: [{ id: "1", request: {} }, null] }),
  );
  // The wait begins before the page opens, because the report may go out before the heading is
  // seen, and a later wait would miss it.
  const reported = page.waitForRequest("**/client-errors");
  await page.goto(path);
  await expect(page.getByRole("heading", { name: "Сбой экрана" })).toBeVisible();
  expect((await reported).postDataJSON()).toMatchObject({ screen: path, fatal: false });
  // Has to come before the restart: the same broken list would make the screen fail again.
  await context.unroute("**/api/v1/feedback");
  await press(page, "Перезапустить экран");
  await expect(page.getByRole("heading", { name: "Орлов Игорь Викторович" })).toBeVisible();
});

test("a notification's button accepts the request, also without a network", async ({ page, network }) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByText("Течёт гидроцилиндр стрелы").first().click();
  await page.waitForURL(/\/request\//);
  // The address ends with the request's id, which the notification and the log entry below both
  // need.
  const requestId = page.url().split("/").at(-1) as string;
  await page.goto("/");
  await page.getByTestId("tab-home").waitFor();
  await notify(page, network, requestId);
  // The notification is already on the page, so pressing its button is what happens offline.
  await network.cut();
  await page.getByRole("region", { name: "Новая заявка" }).getByRole("button", { name: "Принять" }).click();
  await expect(page).toHaveURL(new RegExp(requestId));
  // The new state shows while the network is still cut, so it can't have come from the server.
  await expect(page.getByText("В работе", { exact: true }).filter({ visible: true })).toBeVisible();
  await network.back();
  // The acceptance goes out at some moment after the network is back, so the log is asked again
  // until it holds the call.
  await expect
    .poll(async () => (await demo.log()).map(({ what }) => what))
    .toContain(`POST /requests/${requestId}/accept`);
});

test("a notification that leads to a tab leaves what is being typed", async ({ page, network }) => {
  await signIn(page, "engineer@service.example.com");
  await page.goto("/my-feedback");
  await press(page, "Сообщить о проблеме");
  await page.getByLabel("Что случилось").fill("Не открывается акт");
  // This notification names no request, which is why null stands in place of an id.
  await notify(page, network, null, { code: "N48", title: "Пополнение отклонено" });
  await page.getByRole("region", { name: "Пополнение отклонено" }).getByRole("button").first().click();
  const stock = page.getByTestId("tab-stock").filter({ visible: true });
  await expect(stock).toHaveAttribute("aria-selected", "true");
  // A step back has to find the same form with its text, so opening the tab must not have thrown
  // that screen away.
  await page.goBack();
  await expect(page.getByLabel("Что случилось")).toHaveValue("Не открывается акт");
});

test("a request that is declined from its notification leaves what is being typed", async ({
  page,
  network,
}) => {
  await signIn(page, "engineer@service.example.com");
  const engineer = await colleague("engineer@service.example.com");
  // Takes an assigned request straight from the server, since opening one in the page would
  // disturb the path to the form that the test builds.
  const { items } = await engineer("/requests?status=ASSIGNED", undefined, "GET");
  await page.getByTestId("tab-profile").click();
  await press(page, "Сообщения о проблемах");
  await press(page, "Сообщить о проблеме");
  await page.getByLabel("Что случилось").fill("Не открывается акт");
  await notify(page, network, items[0].id);
  // The first button opens the request; the button that accepts it at once is picked by name in
  // the test above.
  await page.getByRole("region", { name: "Новая заявка" }).getByRole("button").first().click();
  await press(page, "Отклонить");
  await page.getByLabel("Почему не можете выполнить").fill("Нужен гидравлик с прессом");
  await press(page, "Отклонить заявку");
  await answer(page);
  await expect(page).toHaveURL(/\/$/);
  // One step is enough to reach the form, so the screens of the declined request must not be left
  // in between.
  await page.goBack();
  await expect(page.getByLabel("Что случилось")).toHaveValue("Не открывается акт");
});

test("a kind of notification is muted, and the digest comes at another hour", async ({ page }) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByTestId("tab-profile").click();
  await page.getByRole("switch", { name: "Итоги месяца" }).click();
  await page.getByLabel("Час по времени организации").fill("7");
  await press(page, "Сохранить час сводки");
  // The hour 7 typed above is shown as "07:00".
  await expect(page.getByText("Сводка за смену · 07:00")).toBeVisible();
  await page.reload();
  // Checked after a reload, so the choice must have outlived the running page. The single click
  // turned the switch off, so it was on at first.
  await expect(page.getByRole("switch", { name: "Итоги месяца" })).not.toBeChecked();
  await press(page, "Последняя сводка");
  await press(page, "Скоро истечёт допуск");
  const profile = page.getByTestId("tab-profile").filter({ visible: true });
  await expect(profile).toHaveAttribute("aria-selected", "true");
});

/**
 * Both version tests spread this and add the fields that differ, such as the size.
 */
const release = { version: "1.1.0", url: "https://kalvor.example.com/kalvor.apk", notes: "Быстрее" };

test("a new version is offered once, downloaded and handed over", async ({ page, context, network }) => {
  await signIn(page, "engineer@service.example.com");
  // The size fits the answer below: "apk" is three bytes long.
  const latest = { ...release, publishedAt: null, sizeBytes: 3, certSha256: null };
  await network.change("/app/version", { latest });
  // The file lies at another origin than the app, so without this header the browser would not let
  // the page's code read it.
  await context.route(release.url, (route) =>
    route.fulfill({ body: "apk", headers: { "Access-Control-Allow-Origin": "*" } }),
  );
  await page.reload();
  // Putting the offer off closes the dialog but leaves the banner, and the banner opens the dialog
  // again.
  await answer(page, "Позже");
  await page.getByTestId("update-banner").getByRole("button", { name: "Обновить" }).click();
  // Listens before the press that starts the download, as the event could otherwise pass unseen.
  const saved = page.waitForEvent("download");
  await answer(page, "Обновить");
  expect((await saved).suggestedFilename()).toBe("kalvor-update-1.1.0.apk");
  await expect(page.getByText(/^Нажмите «Установить» в окне Android/)).toBeVisible();
  await press(page, "Закрыть");
  // Nobody knows by now whether it still holds.
  await network.cut();
  await page.reload();
  await expect(page.getByTestId("update-banner")).toBeVisible();
  // The banner stays as a reminder, but the dialog that was put off does not come a second time.
  await expect(page.getByRole("alertdialog")).toHaveCount(0);
});

test("a version that is too old is blocked, also without a network, and still sends", async ({
  page,
  network,
}) => {
  await signIn(page, "engineer@service.example.com");
  // The request must be on the screen before the cut, or there would be nothing to accept.
  await page.getByRole("button", { name: "Принять", exact: true }).first().waitFor();
  await network.cut();
  await press(page, "Принять");
  await expect(page.getByTestId("outbox-banner")).toBeVisible();
  // Waits until the step is stored; a reload before that could lose it.
  await kept(page, '"ACCEPT"');

  // The one call that gets through says that the version is too old.
  const latest = { ...release, version: "2.0.0", publishedAt: null, sizeBytes: null, certSha256: null };
  // The least version allowed, 2.0, is above the 1.0.0 that runs here, and this is what blocks the
  // app.
  await network.change("/app/version", { minVersion: "2.0", latest });
  await page.reload();
  await expect(page.getByRole("button", { name: "Обновить до 2.0.0" })).toBeVisible();
  await expect(page.getByTestId("tab-home")).toBeHidden();
  await network.cut();
  // With the network cut again, the block can only come from what the phone remembers.
  await page.reload();
  await expect(page.getByText(/^Версия 1.0.0 устарела/)).toBeVisible();
  // Pressed without a network: once it is back, the step may have gone before anybody can press.
  await press(page, "Отправить сейчас");
  await expect(page.getByText("Ждут связи · 1")).toBeVisible();
  await network.back();
  // The waiting step leaves although the app is still blocked; it gets up to 30 seconds for that.
  await expect(page.getByText("Ждут связи · 1")).toBeHidden({ timeout: 30_000 });
});
