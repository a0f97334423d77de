/*
 * Follows a sign-in from the password, and for some users a code or a forced new password, to its
 * end by signing out or by a refused renewal. The demo server's faults lose a request or an
 * answer, delay it or refuse it, and each is set just before the step it should hit. After such a
 * fault the tests look at where the user ends up, and that nothing of the earlier user or screen
 * is left. signIn and enter replace the typing where the form itself is not under test.
 */
import { sampleId } from "../demo/sampleId";
import { PASSWORD } from "../demo/subsystems/users";
import { demo, enter, expect, notify, signIn, test } from "./road";

const DISPATCHER = "dispatcher@service.example.com";

test("a dispatcher signs in, restarts without a network, ends another device's sign-in and signs out", async ({
  page,
  network,
}) => {
  await page.goto("/");
  await page.getByTestId("login-email").fill(DISPATCHER);
  await page.getByTestId("login-password").fill("wrong-2026");
  await page.getByTestId("login-submit").click();
  await expect(page.getByRole("alert")).toHaveText("Неверная почта или пароль");

  await signIn(page, DISPATCHER);
  await expect(page.getByRole("heading", { name: "Белова Анна Сергеевна" })).toBeVisible();

  await network.cut();
  // A restart without a network keeps the user signed in and still has the name to show.
  await page.reload();
  await expect(page.getByRole("heading", { name: "Белова Анна Сергеевна" })).toBeVisible();
  await network.back();

  await page.getByTestId("tab-profile").click();
  await expect(page.getByText("Диспетчер", { exact: true })).toBeVisible();
  // Five devices are listed, and ending one sign-in leaves four, while this one goes on.
  await expect(page.getByText("Устройства · 5")).toBeVisible();
  await page.getByRole("button", { name: "Выйти на этом устройстве" }).first().click();
  await expect(page.getByText("Устройства · 4")).toBeVisible();

  await page.getByTestId("sign-out").click();
  await expect(page.getByTestId("login-email")).toBeVisible();
  // The reload shows that the sign-out is lasting: nothing stored brings the user back in.
  await page.reload();
  await expect(page.getByTestId("login-email")).toBeVisible();
});

test("a temporary password leads to a new one", async ({ page }) => {
  await page.goto("/");
  await page.getByTestId("login-email").fill("new@service.example.com");
  await page.getByTestId("login-password").fill(PASSWORD);
  await page.getByTestId("login-submit").click();
  await page.getByTestId("login-code").fill("111111");
  // The new code may be typed before the app hears that it was sent.
  await demo.fault({ path: "/auth/login/resend", delayMs: 1500 });
  await page.getByTestId("login-code-resend").click();
  // The field is emptied on the press, while the answer is still 1.5 seconds away. The code typed
  // next must survive that answer, because it is sent without being typed again.
  await expect(page.getByTestId("login-code")).toHaveValue("");
  await page.getByTestId("login-code").fill("123456");
  await expect(page.getByText(/^Новый код отправлен/)).toBeVisible();
  await page.getByTestId("login-submit").click();
  await expect(page.getByRole("heading", { name: "Смените пароль" })).toBeVisible();
  // Until the password is changed, an address opened directly leads to the same form, so the
  // demand can't be passed by a link.
  for (const link of [`/request/${sampleId("request", 1)}`, "/feedback"]) {
    await page.goto(link);
    await expect(page.getByRole("heading", { name: "Смените пароль" })).toBeVisible();
  }
  // The answer is lost on the way: the old password is refused from then on.
  await demo.fault({ path: "/auth/change-password", lostAnswer: true });
  await page.getByLabel("Временный пароль").fill(PASSWORD);
  await page.getByLabel("Новый пароль", { exact: true }).fill("ekskavator-77");
  await page.getByLabel("Новый пароль ещё раз").fill("ekskavator-77");
  await page.getByRole("button", { name: "Сменить пароль" }).click();
  // The password was changed though the app never heard so, and the user still gets in without
  // typing anything more.
  await expect(page.getByRole("heading", { name: "Синицын Лев Аркадьевич" })).toBeVisible();
  await expect(page.getByTestId("tab-home")).toHaveCount(1);
});

test("a first password leads to one home", async ({ page }) => {
  await page.goto("/");
  // The same way as above without any fault, to see that it too ends with a single home.
  await enter(page, "new@service.example.com");
  await page.getByLabel("Временный пароль").fill(PASSWORD);
  await page.getByLabel("Новый пароль", { exact: true }).fill("ekskavator-77");
  await page.getByLabel("Новый пароль ещё раз").fill("ekskavator-77");
  await page.getByRole("button", { name: "Сменить пароль" }).click();
  await expect(page.getByRole("heading", { name: "Синицын Лев Аркадьевич" })).toBeVisible();
  await expect(page.getByTestId("tab-home")).toHaveCount(1);
});

test("a changed password whose sign-in fails does not lead back to the old one", async ({ page }) => {
  await signIn(page, DISPATCHER);
  await page.getByTestId("tab-profile").click();
  await page.getByRole("button", { name: "Сменить пароль" }).click();
  await page.getByLabel("Текущий пароль").fill(PASSWORD);
  await page.getByLabel("Новый пароль", { exact: true }).fill("ekskavator-77");
  await page.getByLabel("Новый пароль ещё раз").fill("ekskavator-77");
  // Set only now, as the sign-in at the start would otherwise have met it. It hits the sign-in
  // that follows the change.
  await demo.fault({ path: "/auth/login", lostRequest: true });
  // The button that opened this form has the same name, so the last one is taken.
  await page.getByRole("button", { name: "Сменить пароль" }).last().click();
  await expect(page.getByRole("alertdialog")).toContainText("Войдите с новым паролем");
  await page.getByRole("button", { name: "OK" }).click();
  await expect(page.getByTestId("login-email")).toBeVisible();
});

test("a user whose role this version does not know can still leave", async ({ page, network }) => {
  // Changed before the first page opens, so the app meets the unknown role as soon as it asks who
  // the user is.
  await network.change("/auth/me", { role: "AUDITOR" });
  await page.goto("/");
  await page.getByTestId("login-demo").click();
  await expect(page.getByRole("heading", { name: "Обновите приложение" })).toBeVisible();
  // The way out must also be there after a restart, not only right after signing in.
  await page.reload();
  await page.getByRole("button", { name: "Выйти" }).click();
  await expect(page.getByTestId("login-email")).toBeVisible();
});

test("the demo opens without a password", async ({ page }) => {
  await page.goto("/");
  await page.getByTestId("login-demo").click();
  await expect(page.getByRole("heading", { name: "Демидов Иван Олегович" })).toBeVisible();
});

test("an expired sign-in is renewed behind the user's back; a refused one leads to sign-in", async ({
  page,
}) => {
  await signIn(page, DISPATCHER);
  // The list of devices still loads after this, with no sign-in form in between.
  await demo.expireTokens();
  await page.getByTestId("tab-profile").click();
  await expect(page.getByText("Устройства · 5")).toBeVisible();

  await demo.expireTokens();
  // Now the renewal is refused as well, so the next call to the server ends the session.
  await demo.fault({ path: "/auth/refresh", code: "UNAUTHENTICATED" });
  await page.getByRole("button", { name: "Выйти на этом устройстве" }).first().click();
  await expect(page.getByRole("alert")).toHaveText("Сессия истекла, войдите заново");
  // The address is kept in the form, so the same user has only the password to type.
  await expect(page.getByTestId("login-email")).toHaveValue(DISPATCHER);
  await page.goto("/staff");
  // Opening an inner address directly does not get round the sign-in either.
  await expect(page.getByTestId("login-email")).toBeVisible();
});

test("a lost sign-in leaves the phone's next user neither screens nor notifications", async ({
  page,
  network,
}) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByText("Течёт гидроцилиндр стрелы").first().click();
  await page.getByRole("button", { name: "Отклонить" }).last().click();
  await page.waitForURL(/decline/);
  // The address ends with the id and "decline", so the id is the last part but one.
  const requestId = page.url().split("/").at(-2) as string;
  await notify(page, network, requestId);

  await demo.expireTokens();
  await demo.fault({ path: "/auth/refresh", code: "UNAUTHENTICATED" });
  // Passed as text, because the function exists in the page and not here. A failure of the run
  // itself is swallowed; what counts is the state it leaves behind.
  await page.evaluate("runBackgroundTasks().catch(() => {})");
  await expect(page.getByTestId("login-email")).toBeVisible();
  // The first user's notification must be gone before anybody else signs in.
  await expect(page.getByRole("region", { name: "Новая заявка" })).toHaveCount(0);

  await enter(page, "dispatcher@service.example.com");
  // The way back leads to the request, and from there home.
  await expect(page).toHaveURL(new RegExp(`${requestId}$`));
  await page.getByRole("link", { name: /back/ }).click();
  await expect(page.getByRole("heading", { name: "Белова Анна Сергеевна" })).toBeVisible();
  // Counts hidden screens too: the form that the engineer had open must not lie under the
  // dispatcher's home.
  await expect(page.getByText("Отклонить заявку")).toHaveCount(0);
});
