/*
 * Takes one request across the exchange in several ways: open to everybody, offered to the
 * company's own service first, and with offers changed or marked at awkward moments. Customer and
 * contractor each have their own session, while `colleague` calls the server directly to prepare a
 * state or to change it behind an open screen. Much depends on that interleaving: a price, a
 * connection or an offer changes after one user has seen the old state and before that user acts.
 * Log checks prove that a lost answer did not lead to a second action.
 */
import type { Page } from "@playwright/test";
import { sampleId } from "../demo/sampleId";
import { answer, colleague, demo, expect, findRequest, phoneOf, signIn, test } from "./road";

const TITLE = "Трещина в раме кузова";
/** The client that the service knows the fleet as. */
const INVITED = sampleId("client", 1);

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

test("a request is published, offered for and awarded, and each step is done once", async ({
  page,
  browser,
  baseURL,
}) => {
  test.setTimeout(180_000);
  await signIn(page, "dispatcher@fleet.example.com");
  await findRequest(page, TITLE);
  await button(page, "Передать на биржу").click();
  await page.getByLabel("Ориентир по цене, ₽ (необязательно)").fill("60 000");
  await page.getByLabel("Город").fill("Красноярск");
  await demo.fault({ method: "POST", path: "/requests/*/listing", lostAnswer: true });
  // The button that opened the form has the same caption, so the last one is the one that sends.
  await button(page, "Передать на биржу").last().click();
  await expect(page.getByText("Заявка на бирже")).toBeVisible();
  await answer(page);
  await expect(page.getByText("Ждём отклики исполнителей.")).toBeVisible();

  const contractor = await phoneOf(browser, baseURL, "dispatcher@service.example.com");
  await button(contractor, "Биржа заявок").click();
  await contractor.getByText(TITLE).click();
  // Before the award a contractor reads the description with the phone number hidden.
  await expect(contractor.getByText("Связь с участком: [телефон скрыт]", { exact: false })).toBeVisible();
  await contractor.getByLabel("Цена работ, ₽").fill("52 000");
  await contractor.getByLabel(/^Когда начнёте/).fill("12.01.2027 10:00");
  await contractor.getByLabel("Сколько займёт, ч").fill("6");
  await contractor.getByLabel("Работы", { exact: true }).fill("Сварка и усиление рамы");
  await demo.fault({ method: "POST", path: "/exchange/listings/*/offer", lostAnswer: true });
  await button(contractor, "Откликнуться").click();
  await expect(contractor.getByText("52 000 ₽. Дождитесь выбора заказчика")).toBeVisible();
  await answer(contractor);

  // He raises his price while the customer is asked about the old one.
  await page.reload();
  // This opens the question with the old price in it. It must stay unanswered until the contractor
  // has saved 58 000, or there would be nothing to refuse.
  await button(page, "Выбрать").click();
  await button(contractor, "Изменить").click();
  await contractor.getByLabel("Цена работ, ₽").fill("58 000");
  await button(contractor, "Сохранить").click();
  await answer(contractor);
  // The agreement was given to 52 000, so it must not be turned into one to 58 000. The customer
  // is told and has to choose again.
  await answer(page, "Выбрать");
  await expect(page.getByText("Исполнитель изменил отклик. Проверьте условия")).toBeVisible();
  await answer(page);
  await expect(page.getByText("58 000 ₽").last()).toBeVisible();
  // Armed only now, so that it meets the second choice and not the refused one.
  await demo.fault({ method: "POST", path: "/requests/*/offers/*/accept", lostAnswer: true });
  await button(page, "Выбрать").click();
  await answer(page, "Выбрать");
  await expect(page.getByText("Исполнитель выбран")).toBeVisible();
  await answer(page);

  await contractor.reload();
  await contractor.getByRole("button", { name: /^Открыть KV-/ }).click();
  await expect(contractor.getByText("Работы · Сварка и усиление рамы")).toBeVisible();
  await expect(button(contractor, "Назначить инженера")).toBeVisible();
  const done = (await demo.log()).map(({ what }) => what.replace(/[0-9a-f-]{36}/g, "*"));
  // The two offers are the first price and the raised one. The customer confirmed a choice twice,
  // yet one acceptance is listed: the refused one leaves no entry, and the lost answer adds none.
  expect(done.filter((what) => /listing|offer/.test(what))).toEqual([
    "POST /requests/*/listing",
    "POST /exchange/listings/*/offer",
    "POST /exchange/listings/*/offer",
    "POST /requests/*/offers/*/accept",
  ]);
});

test("a company's own service is asked first; it declines, and everybody sees the request", async ({
  page,
  browser,
  baseURL,
}) => {
  test.setTimeout(180_000);
  const service = await colleague("dispatcher@service.example.com");
  await signIn(page, "admin@fleet.example.com");
  await page.getByTestId("tab-profile").click();
  await button(page, "Свои сервисы").click();
  // The service makes the invitation, and its token is then carried to the customer as part of a
  // link, behind the # sign.
  const { token } = await service(`/clients/${INVITED}/priority-invite`);
  await page.getByLabel("Ссылка приглашения").fill(`https://kalvor.example.com/my-services#${token}`);
  await button(page, "Проверить приглашение").click();
  await expect(page.getByText(/появится в списке приоритетных сервисов/)).toBeVisible();
  await demo.fault({ method: "POST", path: "/priority-connections/invite", lostAnswer: true });
  await button(page, "Подтвердить связь").click();
  // The count also fails when the confirmation is shown twice.
  await expect(page.getByText("Связь подтверждена")).toHaveCount(1);

  await page.goBack();
  await page.getByTestId("tab-home").click();
  // What stands below the first screen is drawn when somebody scrolls there.
  await page.getByText("Первые шаги").hover();
  await page.mouse.wheel(0, 1500);
  // The request is opened from the home screen here, so the list must have been scrolled into
  // being first.
  await page.getByText(TITLE).first().click();
  await button(page, "Передать на биржу").click();
  await page.getByRole("radio", { name: /^Сначала своему сервису/ }).click();
  await button(page, "Предложить своему сервису").click();
  await expect(page.getByText("Заявка передана своему сервису")).toBeVisible();
  await answer(page);
  await expect(page.getByText("Ждём отклик приоритетного сервиса.")).toBeVisible();

  const contractor = await phoneOf(browser, baseURL, "dispatcher@service.example.com");
  await button(contractor, "Биржа заявок").click();
  await contractor.getByRole("radio", { name: "Приоритетные" }).click();
  await contractor.getByText(TITLE).click();
  // Declining is what opens the request to others; the last lines check that with a contractor
  // outside the connection.
  await button(contractor, "Отказаться от приоритета").click();
  await contractor.getByRole("radio", { name: "Нет нужной детали" }).click();
  await demo.fault({ method: "POST", path: "/exchange/listings/*/priority-decline", lostAnswer: true });
  await button(contractor, "Отказаться").click();
  await expect(contractor.getByText("Приоритетный отклик")).toHaveCount(0);

  await page.reload();
  // The reason picked by the service has to reach the customer, who reads it after a reload.
  await expect(page.getByText("Причина отказа · Нет нужной детали")).toBeVisible();
  const stranger = await phoneOf(browser, baseURL, "owner@solo.example.com");
  await button(stranger, "Биржа заявок").click();
  await expect(stranger.getByText(TITLE)).toBeVisible();
});

test("an own service that is disconnected meanwhile is refused in words, and another choice goes through", async ({
  page,
}) => {
  const service = await colleague("dispatcher@service.example.com");
  const admin = await colleague("admin@fleet.example.com");
  const { token } = await service(`/clients/${INVITED}/priority-invite`);
  // The connection is made through the server, because this test is about losing it, not about the
  // invitation screen.
  const { id } = await admin("/priority-connections/invite", { token, action: "ACCEPT" });
  await signIn(page, "dispatcher@fleet.example.com");
  await findRequest(page, TITLE);
  await button(page, "Передать на биржу").click();
  await page.getByRole("radio", { name: /^Сначала своему сервису/ }).click();
  // The connection is cut after the choice was made on the open form. Done earlier, the form might
  // not offer the own service at all.
  await admin(`/priority-connections/${id}/disable`);
  await button(page, "Предложить своему сервису").click();
  await expect(page.getByText("Сервис отключён. Выберите другой вариант")).toBeVisible();
  // The form is neither reopened nor reloaded: after the refusal the other choice must work from
  // where the user stands.
  await page.getByRole("radio", { name: "Сразу на биржу" }).click();
  await button(page, "Передать на биржу").last().click();
  await expect(page.getByText("Заявка на бирже")).toBeVisible();
});

test("an offer is marked as the reserve while the line is dead, and stays marked", async ({
  page,
  network,
}) => {
  test.setTimeout(90_000);
  const customer = await colleague("dispatcher@fleet.example.com");
  const { items } = await customer(`/requests?search=${encodeURIComponent(TITLE)}`, undefined, "GET");
  // Publishing comes before the offers, which need the id of the listing.
  await customer(`/requests/${items[0].id}/listing`, { mode: "OFFERS", city: "Красноярск" });
  const contractor = await colleague("dispatcher@service.example.com");
  const listings = await contractor("/exchange/listings?scope=open", undefined, "GET");
  const listing = listings.items.find(({ title }: { title: string }) => title === TITLE);
  // 03:00 UTC is 10:00 in Krasnoyarsk, the same start that the first test types by hand.
  const terms = { price: 52_000, startAt: "2027-01-12T03:00:00.000Z", durationHours: 6 };
  const withdrawn = await colleague("owner@solo.example.com");
  for (const offers of [contractor, withdrawn]) await offers(`/exchange/listings/${listing.id}/offer`, terms);
  // One of the two offers is withdrawn again. The button to mark a reserve is clicked without
  // picking a row, so exactly one offer may carry it.
  await withdrawn(`/exchange/listings/${listing.id}/offer`, undefined, "DELETE");

  await signIn(page, "dispatcher@fleet.example.com");
  await findRequest(page, TITLE);
  // The mark may have reached the server although no answer came back, which is the doubt that the
  // next message puts into words.
  await demo.fault({ method: "PATCH", path: "/requests/*/listing/reserve", lostAnswer: true, deadMs: 6000 });
  await button(page, "Отметить запасным").click();
  await expect(page.getByText(/Дошло ли, пока неизвестно/)).toBeVisible();
  // However slow this machine is, the line is still dead at the next press.
  await network.cut();
  await answer(page);
  // Nobody knows yet whether the offer is marked: another press must not take the mark away.
  await button(page, "Отметить запасным").click();
  await answer(page);
  // Who sorts meanwhile has changed nothing that is sent.
  await page.getByRole("radio", { name: "Выше оценка" }).click();
  await network.back();
  // Nothing is pressed after the network returns. The mark has to settle by itself, which is given
  // more time than usual.
  await expect(button(page, "Снять отметку «Запасной»")).toBeVisible({ timeout: 15_000 });
  await expect(page.getByRole("alertdialog")).toHaveCount(0);
  // The log is read before the mark is taken off, so it covers the marking alone: two presses, one
  // change.
  const marks = (await demo.log()).filter(({ what }) => /^PATCH .*reserve$/.test(what));
  expect(marks).toHaveLength(1);

  await button(page, "Снять отметку «Запасной»").click();
  await expect(button(page, "Отметить запасным")).toBeVisible();
});

test("a colleague's offer is not replaced before its reader has seen it", async ({ page }) => {
  const mate = await colleague("admin@service.example.com");
  const path = `/exchange/listings/${sampleId("listing", 1)}`;
  // The sample listing already has an offer from this company. It is withdrawn so that the reader
  // opens an empty form.
  await mate(`${path}/offer`, undefined, "DELETE");
  await signIn(page, "dispatcher@service.example.com");
  // The screen lives at /exchange/<id>, while the server path has /listings in between.
  await page.goto(path.replace("/listings", ""));
  await page.getByLabel("Цена работ, ₽").fill("60 000");
  await page.getByLabel("Сколько займёт, ч").fill("5");
  const { wantedStartAt: startAt } = await mate(path, undefined, "GET");
  // The colleague's offer arrives while the form is open and half filled. Sent before the page was
  // opened, it would simply be shown, and nothing would collide.
  await mate(`${path}/offer`, { price: 91_000, startAt, durationHours: 7, comment: "Приедем вдвоём" });
  await button(page, "Откликнуться").click();
  await expect(page.getByRole("alertdialog")).toContainText("Отклик уже отправил коллега");
  await answer(page);
  // The dots around the digits let any kind of space stand there.
  await expect(page.getByText(/^Отклик уже отправлен: 91.000.₽. «Сохранить» заменит его$/)).toBeVisible();
  // The reader's own draft stays as typed and takes nothing from the colleague's offer, not even
  // the comment.
  await expect(page.getByLabel("Цена работ, ₽")).toHaveValue("60 000");
  await expect(page.getByLabel("Комментарий (необязательно)")).toHaveValue("");
  await button(page, "Отмена").click();
  await expect(page.getByText("Приедем вдвоём")).toBeVisible();
  await button(page, "Изменить").click();
  // After the cancel, editing starts from the offer that stands, 91 000, and no longer from the
  // dropped draft of 60 000.
  await expect(page.getByLabel("Цена работ, ₽")).toHaveValue("91000");
});
