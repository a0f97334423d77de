/*
 * Three tests take a warranty visit through the consent of everybody concerned: the service that
 * proposes it, the fleet, the factory and an outside crew. The parties under test press buttons in
 * a browser, while the others act through functions from `colleague`, which call the demo server
 * under their account. All meet in the state of that server, so the steps have to keep their
 * order: proposal, answers, crew, move, consent to the move. Answers sent by such calls carry the
 * `version` of the visit, read just before.
 */
import { VISITED_REPAIRS } from "../demo/subsystems/visitSample";
import { WARRANTY_REPAIRS } from "../demo/subsystems/warrantySample";
import { colleague, demo, expect, findRequest, press, signIn, test } from "./road";

// Stands outside the tests and so holds for the whole file: three minutes of real time for each.
test.describe.configure({ timeout: 180_000 });

/**
 * `claimId` builds the factory's addresses, and `version` goes back with each of its answers.
 */
interface Visit {
  claimId: string;
  version: string;
}

test("a service's visit is agreed on, gets a crew from outside, and moves with everybody's consent", async ({
  page,
  browser,
  baseURL,
}) => {
  // Calls without a method are the writes; reading passes an empty body and "GET".
  const factory = await colleague("dispatcher@factory.example.com");
  // Takes the first visit of the factory's list, so the sample data must not put another before
  // it.
  const factoryVisit = async (): Promise<Visit> => (await factory("/warranty-visits/factory", {}, "GET"))[0];
  /** Visits are read again every half minute. */
  const later = () => page.clock.fastForward("00:31");
  // Has to precede the sign-in, or `later` would not move the timers of the app.
  await page.clock.install();
  await signIn(page, "dispatcher@service.example.com");
  await findRequest(page, VISITED_REPAIRS.valve.title);

  // Pressed with an empty form, it brings up the hint; the same button sends the proposal once
  // time and work are filled in.
  await press(page, "Предложить выезд парку");
  await expect(page.getByText("Укажите время выезда и объём работ.")).toBeVisible();
  await page.getByLabel("Начало выезда").fill("04.03.2030 10:00");
  await page.getByLabel("Объём работ").fill("Замена гидрораспределителя");
  await page.getByRole("radiogroup", { name: "Запросить внешнюю бригаду" }).getByLabel("Да").click();
  await demo.fault({ method: "POST", path: "/requests/*/warranty-visit", lostAnswer: true });
  await press(page, "Предложить выезд парку");
  await expect(page.getByText("Парк — подтверждение не получено")).toBeVisible();

  // The fleet needs a context of its own, since the service stays signed in on `page`.
  const other = await browser.newContext({ baseURL });
  const fleet = await other.newPage();
  await signIn(fleet, "dispatcher@fleet.example.com");
  await press(fleet, "Гарантийные выезды");
  // The sample already holds one visit that waits, and the proposal makes two. After the fleet's
  // answer one is left, so exactly one was answered.
  await expect(fleet.getByText("Ждут ответа парка · 2")).toBeVisible();
  // The service typed 10:00, and the time shown is 14:00, four hours on.
  await expect(fleet.getByText("Время выезда: 04.03.2030, 14:00")).toBeVisible();
  await fleet.getByLabel("Да").first().click();
  await demo.fault({ method: "POST", path: "/fleet/warranty-visits/*/answer", lostAnswer: true });
  await press(fleet, "Согласовать выезд");
  await expect(fleet.getByText("Ждут ответа парка · 1")).toBeVisible();

  const { claimId } = await factoryVisit();
  const text = "Рекламация принята для оценки на выезде.";
  // The claim is decided before the visit is answered, and the version is read after that, so that
  // the consent names the state which the decision left.
  await factory(`/incoming-claims/${claimId}/decide`, { decision: "ACCEPTED", text, assessmentOnly: true });
  const consent = { action: "APPROVE", allowCrew: true, version: (await factoryVisit()).version };
  await factory(`/incoming-claims/${claimId}/warranty-visit/answer`, consent);

  // 31 seconds take the page past its next reading, which brings in both consents. The crew is
  // allowed because the fleet chose "Да" and the factory sent `allowCrew`.
  await later();
  await expect(page.getByText("Внешняя бригада разрешена парком и заводом")).toBeVisible();
  await demo.fault({ method: "POST", path: "/requests/*/warranty-visit/crew", lostAnswer: true });
  await press(page, "Создать заявку для бригады");
  await expect(page.getByRole("button", { name: "Открыть заявку бригады для публикации" })).toBeVisible();
  await press(page, "Предложить перенос");
  await page.getByLabel("Новое время").fill("06.03.2030");
  await page.getByLabel("Причина переноса").fill("Кран занят до среды");
  await demo.fault({ method: "POST", path: "/requests/*/warranty-visit/actions", lostAnswer: true });
  await press(page, "Отправить перенос");
  await expect(page.getByText("Перенос · Ждёт согласования")).toBeVisible();

  // No clock is installed in the fleet's page, so a reload brings the proposed move in.
  await fleet.reload();
  await expect(fleet.getByText("Кран занят до среды")).toBeVisible();
  await demo.fault({ method: "POST", path: "/fleet/warranty-visits/*/move", lostAnswer: true });
  await press(fleet, "Подтвердить перенос");
  await expect(fleet.getByText("парк · согласовано")).toBeVisible();
  // Read again after the fleet's consent; the version taken for the first answer belongs to an
  // earlier state.
  const { version } = await factoryVisit();
  const moved = { decision: "APPROVE", note: "Инженер завода приедет", version };
  await factory(`/incoming-claims/${claimId}/warranty-visit/move`, moved);

  await later();
  // The move counts as agreed only now that fleet and factory have both consented.
  await expect(page.getByText("Перенос · Согласован")).toBeVisible();
  await expect(page.getByText("завод · согласовано · Инженер завода приедет")).toBeVisible();
  await expect(page.getByText("Время выезда: 06.03.2030, 18:00")).toBeVisible();
  // One entry for each write: the proposal, the answers of fleet and factory, the crew's request,
  // the move and two consents to it. A repeated entry after a lost answer would make eight. The
  // decision on the claim has another path and doesn't count.
  expect((await demo.log()).filter(({ what }) => what.includes("/warranty-visit"))).toHaveLength(7);
});

test("a service passes on the report of an outside crew, with the photos that it ticks", async ({ page }) => {
  await page.clock.install();
  await signIn(page, "dispatcher@service.example.com");
  const service = await colleague("dispatcher@service.example.com");
  const { title } = WARRANTY_REPAIRS.travel;
  // The title is Cyrillic text with possible spaces, so it is encoded for the address. The first
  // hit is taken as the request.
  const { items } = await service(`/requests?search=${encodeURIComponent(title)}`, {}, "GET");
  await page.goto(`/request/${items[0].id}`);
  // Ticks the second photo and leaves the first, so the single photo in the accepted report shows
  // that the choice was kept.
  await page.getByRole("checkbox", { name: "Передать снимок" }).nth(1).click();
  await demo.fault({ method: "POST", path: "/requests/*/warranty-visit/actions", lostAnswer: true });
  await press(page, "Принять и передать парку и заводу");
  await expect(page.getByText("Принятый отчёт бригады")).toBeVisible();
  await expect(page.getByRole("button", { name: /^Фото отчёта/ })).toHaveCount(1);
});

// Everything up to the proposed move goes through calls to the server; the browser opens only for
// the step under test, the crew's consent.
test("an outside crew agrees to the new time of its visit", async ({ page }) => {
  const service = await colleague("dispatcher@service.example.com");
  const crew = await colleague("owner@solo.example.com");
  const fleet = await colleague("dispatcher@fleet.example.com");
  const factory = await colleague("dispatcher@factory.example.com");
  const { title } = VISITED_REPAIRS.valve;
  const { items } = await service(`/requests?search=${encodeURIComponent(title)}`, {}, "GET");
  const path = `/requests/${items[0].id}/warranty-visit`;
  // A function and not a value, because the visit changes between the answers and each has to name
  // the current version.
  const version = async () => (await service(path, {}, "GET")).visit.version;
  const startsAt = "2030-03-04T07:00:00.000Z";
  await service(path, { startsAt, work: "Замена распределителя", crewRequested: true });
  // The claim's id is read from the visit, so the proposal has to be sent first.
  const { claimId } = (await service(path, {}, "GET")).visit;
  const text = "Принята для оценки на выезде";
  await factory(`/incoming-claims/${claimId}/decide`, { decision: "ACCEPTED", text, assessmentOnly: true });
  const yes = { action: "APPROVE", allowCrew: true };
  // The fleet addresses the visit by the request, the factory by the claim. Both allow the crew,
  // as the next step needs.
  await fleet(`/fleet/warranty-visits/${items[0].id}/answer`, { ...yes, version: await version() });
  await factory(`/incoming-claims/${claimId}/warranty-visit/answer`, { ...yes, version: await version() });
  // This `id` is the crew's new request, which is put on the exchange; `items[0].id` stays the
  // service's own.
  const { id } = await service(`${path}/crew`, {});
  // The listing names no price; the 52 000 comes with the crew's offer.
  const listing = { mode: "OFFERS", price: null, city: "Красноярск", offersHours: 24 };
  const listed = await service(`/requests/${id}/listing`, listing);
  const offer = { price: 52_000, startAt: startsAt, durationHours: 6, comment: "" };
  await crew(`/exchange/listings/${listed.id}/offer`, offer);
  const [{ id: offerId }] = await service(`/requests/${id}/offers`, {}, "GET");
  await service(`/requests/${id}/offers/${offerId}/accept`, {});
  // The crew works on a request of its own, and the page below opens that one, not the service's.
  const { myOffer } = await crew(`/exchange/listings/${listed.id}`, {}, "GET");
  const move = { action: "MOVE", startsAt: "2030-03-06T07:00:00.000Z", note: "Нет крана" };
  // Comes after the offer is accepted, so that the crew is already taken on when the move asks for
  // consent. The new start is 48 hours after the first.
  await service(`${path}/actions`, { ...move, version: await version() });

  await signIn(page, "owner@solo.example.com");
  await page.goto(`/request/${myOffer.contractorRequest.id}`);
  await expect(page.getByText("Перенос · Ждёт согласования")).toBeVisible();
  await demo.fault({ method: "POST", path: "/requests/*/warranty-visit/crew-work", lostAnswer: true });
  await press(page, "Подтвердить перенос");
  await expect(page.getByText("бригада · согласовано")).toBeVisible();
  // The consent can be given once: its button has to go, even though the answer was lost.
  await expect(page.getByRole("button", { name: "Подтвердить перенос" })).toHaveCount(0);
});
