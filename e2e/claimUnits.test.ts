/*
 * Plays the service's side of manufacturer claims in the browser, while colleagues' sessions act
 * for the factory or for a second user. The tests cover a removed unit's journey there and back, a
 * maker who answers by letter, a withdrawn claim, and two users changing the same compensation.
 * Many writes lose their answer on purpose, and the amounts checked afterwards show whether
 * anything was booked twice. Steps taken in another session reach the page only after it is
 * reopened or after its own save is turned down, so their order matters.
 */
import type { Page } from "@playwright/test";
import { answer, colleague, demo, expect, press, reopen, shown, signIn, takePhoto, test } from "./road";

test.describe.configure({ timeout: 180_000 });

async function open(page: Page, title: RegExp) {
  // The clock goes in before the sign-in, so that the app's timers belong to it from the start.
  await page.clock.install();
  await signIn(page, "admin@service.example.com");
  // Only the start of the button's name is fixed; whatever follows the dot may vary with the data.
  await page.getByRole("button", { name: /^Приёмка работ · / }).click();
  await page.getByRole("link", { name: title }).click();
}

test("a removed unit goes to the factory, is examined and comes back, and what it owes is matched", async ({
  page,
}) => {
  const service = await colleague("dispatcher@service.example.com");
  const factory = await colleague("dispatcher@factory.example.com");
  const claims: { id: string; requestId: string; fields: { failedUnit: string } }[] = await service(
    "/manufacturer-claims",
    undefined,
    "GET",
  );
  // Found by its failed unit, not by position. The demo data must hold such a claim, as nothing
  // here handles its absence.
  const { id, requestId } = claims.find(({ fields }) => fields.failedUnit === "Редуктор поворота")!;
  await open(page, /Стучит редуктор поворота/);
  await press(page, "Оформить возврат заводу");
  await shown(page, "Редуктор поворота РП-35 · № РП-0417");
  await page.getByLabel("Перевозчик").fill("СДЭК");
  await takePhoto(page, "Снять");
  await shown(page, "Фото упаковки и маркировки · 1 из 5");
  // The request changes all the time; the unit that goes is still the same one.
  await service(`/requests/${requestId}`, { priority: "HIGH" }, "PATCH");
  await press(page, "Сохранить");
  await answer(page);
  await press(page, "Изменить отправку детали");
  await page.getByLabel("Трек-номер").fill("1200417");
  // Laid only for the second save: the shipment exists already, and it is the change with the
  // track number that loses its answer.
  await demo.fault({ method: "POST", path: "/manufacturer-claims/*/shipment", lostAnswer: true });
  await press(page, "Сохранить");
  await shown(page, "Отправка обновлена");
  await answer(page);
  await shown(page, "в пути · СДЭК 1200417");

  const own = `/manufacturer-claims/${id}`;
  const incoming = `/incoming-claims/${id}`;
  // The factory reports РП-0471 where the service sent РП-0417. The two swapped digits are what
  // the service has to explain below.
  let { shipment } = await factory(`${incoming}/shipment/received`, {
    serial: "РП-0471",
    condition: "Скол зуба",
    note: "Номер другой",
  });
  // Sends the version last seen and keeps the one that comes back, so the steps form a chain and
  // must run one after another. When the service has acted in between, the shipment has to be read
  // again first.
  const review = async (step: object) => {
    ({ shipment } = await factory(`${incoming}/shipment/review`, { ...step, version: shipment.version }));
  };
  await reopen(page);
  await shown(page, "Ждём пояснения сервиса");
  await page.getByTestId("shipment-review-text").fill("В карточке переставлены цифры");
  await demo.fault({ method: "POST", path: "/manufacturer-claims/*/shipment/review", lostAnswer: true });
  await press(page, "Отправить пояснение");
  await shown(page, "Ждём решения завода");

  // The explanation was sent from the page, so the version held here is out of date until this
  // read.
  ({ shipment } = await factory(incoming, undefined, "GET"));
  await review({ action: "RESOLVE", accepted: true, text: "Узел тот самый" });
  // The assignee is taken from the experts that the shipment itself lists, which spares the test a
  // fixed id.
  await review({ action: "ASSIGN", assigneeId: shipment.experts[0].id, dueOn: "2027-01-20" });
  await review({ action: "PUBLISH", text: "Дефект термообработки" });
  await review({ action: "DISPOSITION", decision: "RETURN", text: "Зуб заменён" });
  await review({ action: "RETURN_SHIP", carrier: "СДЭК", trackNumber: "120455" });
  await reopen(page);
  await shown(page, "Дефект термообработки");
  await press(page, "Сообщить о расхождении");
  await page.getByTestId("shipment-return-issue").fill("Корпус треснул в дороге");
  // The text alone is not enough: a discrepancy needs a photo before it can be sent.
  await expect(page.getByRole("button", { name: "Отправить расхождение" })).toBeDisabled();
  await takePhoto(page, "Приложить фото расхождения");
  await press(page, "Отправить расхождение");
  await shown(page, "Повреждение · Корпус треснул в дороге");
  // The report of the damage came from the page, so the version is fetched anew before the factory
  // answers it.
  ({ shipment } = await factory(incoming, undefined, "GET"));
  // The discrepancy is settled before the receipt is confirmed, and the page is reopened so that
  // it knows.
  await review({ action: "RESOLVE_RETURN", text: "Корпус вышлем отдельно" });
  await reopen(page);
  await press(page, "Подтвердить получение узла");
  await shown(page, "Получен");

  await service(`${own}/reply`, { text: "Шильдик снят заново, читается" });
  const compensations = [{ kind: "MONEY", description: "Работы по замене", amount: 30_000 }];
  const decided = await factory(`${incoming}/decide`, {
    decision: "ACCEPTED",
    text: "Заводской дефект",
    compensations,
  });
  // The factory states the payment first, under its own reference. The service cannot match it
  // until it has booked a receipt of the same size, as the next check on the page says.
  await factory(`${incoming}/compensations/${decided.compensations[0].id}/reconciliation`, {
    quantity: 30_000,
    reference: "ПП-204",
  });
  await reopen(page);
  await press(page, "Сверить отправку");
  await shown(page, "Запишите получение этого объёма в блоке возмещения.");
  await press(page, "Отметить получение");
  await page.getByLabel("Подтверждение").fill("Выписка банка");
  // The money is booked once, though the first answer never came.
  await demo.fault({
    method: "POST",
    path: "/manufacturer-claims/*/compensations/*/fulfilment",
    lostAnswer: true,
  });
  await press(page, "Сохранить возмещение");
  // 30 000 agreed less 30 000 received leaves 0. A receipt booked twice would not add up to these
  // figures.
  await shown(page, /получено 30\s000\s₽\s· осталось 0\s₽/);
  // The receipt is recognised by the confirmation typed a few steps earlier, and is then tied to
  // the factory's ПП-204.
  await page.getByRole("radio", { name: /Выписка банка/ }).click();
  await press(page, "Подтвердить поступление");
  await shown(page, /ПП-204\s· Подтверждено получателем/);
});

test("a maker outside the platform gets a letter, and the part that he sends goes into the stock", async ({
  page,
}) => {
  await open(page, /Заклинило лебёдку крана/);
  await press(page, "Подать рекламацию");
  await page.getByLabel("Серийный номер машины").fill("ЛК-25-0071");
  // February has no 31st day, so a date that merely has the right form must not unlock the button.
  await page.getByLabel("Ввод в эксплуатацию").fill("31.02.2025");
  await expect(page.getByRole("button", { name: "Сохранить" })).toBeDisabled();
  await page.getByLabel("Ввод в эксплуатацию").fill("15.03.2025");
  await demo.fault({ method: "POST", path: "/requests/*/manufacturer-claim", lostAnswer: true });
  await press(page, "Сохранить");
  await shown(page, "Рекламация готова");
  await answer(page);
  await press(page, "Отметить отправленной");
  await answer(page, "Отправлено");
  await answer(page);

  // This maker has no session of his own, so the user enters the decision from the letter and adds
  // a photo of it.
  await press(page, "Внести ответ производителя");
  await page.getByLabel("Решение и обоснование из письма").fill("Признан дефект подшипника");
  await takePhoto(page, "Снять");
  await press(page, "Сохранить");
  // The first save lacks the compensation, and the form asks for it instead of closing.
  await shown(page, "Что компенсируют");
  await page.getByLabel("Что компенсируют").fill("Редуктор лебёдки РЛ-80");
  // Laid after the incomplete save, so that it strikes the complete one.
  await demo.fault({ method: "POST", path: "/manufacturer-claims/*/answer", lostAnswer: true });
  await press(page, "Сохранить");
  await answer(page);
  await shown(page, "Принята производителем");

  await press(page, "Оприходовать деталь на склад");
  await page.getByRole("radio", { name: "Главный склад" }).click();
  await page.getByLabel("Артикул").fill("РЛ-80");
  await demo.fault({
    method: "POST",
    path: "/manufacturer-claims/*/compensations/*/receive",
    lostAnswer: true,
  });
  await press(page, "Сохранить возмещение");
  await shown(page, "Согласовано 1 шт · получено 1 шт · осталось 0 шт");
  const office = await colleague("admin@service.example.com");
  const rows = await office(`/stock?search=${encodeURIComponent("РЛ-80")}`, undefined, "GET");
  // Matching against an array also fixes its length: one row holding one piece. A second receipt
  // would show either as another row or as a larger quantity.
  expect(rows).toMatchObject([{ quantity: 1, warehouse: { name: "Главный склад" } }]);
});

test("a claim is withdrawn, and its repair becomes one that the client pays for", async ({ page }) => {
  await signIn(page, "admin@service.example.com");
  await press(page, "Рекламации");
  await page.getByRole("radio", { name: "Срок истёк" }).click();
  await page.getByRole("link", { name: "Рекламация 302-Р" }).click();
  await press(page, "Отозвать");
  // The first press opens the form and this one submits it without a reason, which is refused for
  // being under ten characters.
  await press(page, "Отозвать");
  await shown(page, "Не меньше 10 знаков");
  await page.getByLabel("Причина").fill("Насос работал без масла");
  await demo.fault({ method: "POST", path: "/manufacturer-claims/*/withdraw", lostAnswer: true });
  await press(page, "Отозвать");
  await shown(page, "Заявка стала коммерческим ремонтом");
  await answer(page);
  // With the claim gone its card goes too, and the request offers the ordinary closing instead.
  await expect(page.getByText("Рекламация производителю")).toHaveCount(0);
  await shown(page, "Принять и закрыть");
});

test("a day and a receipt that a colleague was faster with go through once their user has seen his", async ({
  page,
}) => {
  const other = await colleague("dispatcher@service.example.com");
  type Owed = { id: string; fulfilment: { dueOn: string } };
  const claims: { id: string; number: string; requestId: string; compensations: Owed[] }[] = await other(
    "/manufacturer-claims?status=ALL",
    undefined,
    "GET",
  );
  const { id, requestId, compensations } = claims.find(({ number }) => number === "301-Р")!;
  // The cast tells the compiler that a first compensation exists; it checks nothing when the test
  // runs.
  const [money] = compensations as [Owed];
  const follow = (step: object) =>
    other(`/manufacturer-claims/${id}/compensations/${money.id}/fulfilment`, step);
  await signIn(page, "admin@service.example.com");
  await page.goto(`/request/${requestId}`);

  await press(page, "Срок возмещения");
  await page.getByLabel("Ожидается к").fill("15.02.2027");
  // A date is already set, so replacing it calls for a reason.
  await shown(page, "Не хватает: причина изменения срока");
  await page.getByLabel("Причина изменения срока").fill("Завод перенёс выплату");
  // The colleague's change names the old date as expected and is accepted. The form that is open
  // on the page still rests on that old date and thereby becomes stale.
  await follow({
    action: "SET_DUE",
    dueOn: "2027-02-01",
    expectedDueOn: money.fulfilment.dueOn,
    reason: "Просят месяц",
  });
  await press(page, "Сохранить возмещение");
  await shown(page, /^Срок изменили/);
  // The same press again: the user has now seen the colleague's date, and his own 15.02.2027
  // replaces it.
  await press(page, "Сохранить возмещение");
  await shown(page, /^Ожидается к\s· 15\.02\.2027/);

  await press(page, "Отметить получение");
  await page.getByLabel("Получено, ₽").fill("27500");
  // 20 000 had been received and the colleague adds 1000, so the page's pending entry rests on a
  // total that no longer holds.
  await follow({ action: "RECEIVE", quantity: 1000, expectedReceived: 20_000, receivedOn: "2026-12-20" });
  await press(page, "Сохранить возмещение");
  await shown(page, /^Возмещение изменили/);
  await shown(page, /получено 21\s000\s₽/);
  await press(page, "Сохранить возмещение");
  // What is typed is added and does not replace the total: 21 000 and 27 500 make 48 500, which
  // leaves nothing owed.
  await shown(page, /получено 48\s500\s₽\s· осталось 0\s₽/);
});
