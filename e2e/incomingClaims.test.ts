/*
 * Takes claims through the factory's side: asking for data, receiving a removed unit, naming an
 * expert, ordering work from a dealer and deciding on the rows of a commercial repair. The factory
 * works on the screen, while the owner, the service or a faster colleague mostly acts through the
 * API in between. That order matters: each reply or change is made while the factory's page is
 * open, and the clock is moved so that the page picks it up. Lost answers and outdated versions
 * are mixed in to show that typed text survives and nothing is done twice.
 */
import type { Page } from "@playwright/test";
import { colleague, demo, expect, reopen, signIn, takePhoto, test } from "./road";

// Three minutes for each test here, as these run through long chains of steps.
test.describe.configure({ timeout: 180_000 });

const press = (page: Page, name: string) =>
  page.getByRole("button", { name, exact: true }).filter({ visible: true }).first().click();
const shown = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();

test("a factory receives a removed unit whose number is another one, and orders the work from a dealer", async ({
  page,
}) => {
  const fleet = await colleague("dispatcher@fleet.example.com");
  const [{ id }] = await fleet("/manufacturer-claims", {}, "GET");
  // The owner and the factory use the same id under different paths; this one is the owner's.
  const own = `/manufacturer-claims/${id}`;
  await page.clock.install();
  await signIn(page, "dispatcher@factory.example.com");
  await press(page, "Входящие рекламации");
  await page.getByRole("link", { name: /305-Р · Карьер «Белый Лог»/ }).click();

  await press(page, "Запросить данные");
  await page.getByRole("checkbox", { name: "Фото шильдика" }).click();
  // The request for data arrives but its answer does not. The page still has to move on to waiting
  // for the owner.
  await demo.fault({ method: "POST", path: "/incoming-claims/*/decide", lostAnswer: true });
  await press(page, "Отправить запрос");
  await shown(page, "Ждём данные владельца");
  await fleet(`${own}/reply`, { text: "Фото шильдика приложено к отправке" });
  await page.clock.fastForward("00:31");
  await shown(page, "Данные получены. Следующий шаг за вашей организацией.");

  await press(page, "Принять снятый узел");
  // Lower case and a space instead of the hyphen do not make another number: the plain comment
  // field stays. РП-1148 swaps the last two digits, and the field then asks to explain the
  // difference.
  await page.getByLabel("Номер при получении").fill("рп 1184");
  await expect(page.getByLabel("Комментарий")).toBeVisible();
  await page.getByLabel("Номер при получении").fill("РП-1148");
  await page.getByLabel("Состояние узла").fill("Скол на корпусе");
  await takePhoto(page, "Снять фото");
  await shown(page, "Удалить фото 1");
  // The condition and the photo are there, but with a different number the receipt also needs the
  // explanation, which is filled in next.
  await expect(page.getByRole("button", { name: "Сохранить приёмку" })).toBeDisabled();
  await page.getByLabel("Пояснение расхождения").fill("На шильдике другой номер");
  // The sender adds a photo of the box meanwhile: the first try is refused, the next one knows of it.
  const box = new FormData();
  for (const [name, value] of Object.entries({ shippedAt: "2026-12-20", carrier: "СДЭК" }))
    box.append(name, value);
  await fleet(`${own}/shipment`, box);
  // Refused, because the shipment was changed after the page had read it. The new carrier appears,
  // and the form keeps its entries for the second press.
  await press(page, "Сохранить приёмку");
  await shown(page, /Отправку изменили/);
  await shown(page, /· СДЭК/);
  // Set after the refusal, so that it is the accepted receipt that loses its answer.
  await demo.fault({ method: "POST", path: "/incoming-claims/*/shipment/received", lostAnswer: true });
  await press(page, "Сохранить приёмку");
  await shown(page, "Серийный номер требует сверки");
  await shown(page, "РП-1148");

  // Read anew by the owner: the receipt has changed the shipment, and the review below has to name
  // the version it refers to.
  const { shipment } = (await fleet("/manufacturer-claims", {}, "GET"))[0];
  // The array with one element demands exactly one photo. It must have outlasted the refused try
  // and not been doubled by the one without an answer.
  expect(shipment.inspection).toMatchObject({ mismatch: true, photoIds: [expect.anything()] });
  await fleet(`${own}/shipment/review`, { version: shipment.version, text: "В отправке переставлены цифры" });
  await reopen(page);
  await page.getByLabel("Обоснование решения").fill("Узел тот самый");
  await demo.fault({ method: "POST", path: "/incoming-claims/*/shipment/review", lostAnswer: true });
  await press(page, "Сохранить решение");
  await shown(page, "Ответственный за экспертизу");

  await press(page, "Выбрать дилера или биржу");
  await press(page, "Машина");
  await press(page, "ИСП-1 · ЭГ-500");
  await page.getByLabel("Работы для исполнителя").fill("Заменить редуктор поворота");
  await press(page, "Новый объект");
  await page.getByLabel("Адрес").fill("Екатеринбург, Заводская ул., 3");
  await page.getByLabel("Название").fill("Стенд завода");
  await press(page, "Сохранить объект");
  await shown(page, /^Объект выезда\s· Стенд завода/);
  // The first look for the lost answer fails as well. No alert about it may lie over the draft that is there.
  await demo.fault({ method: "POST", path: "/incoming-claims/*/service-order", lostAnswer: true });
  await demo.fault({ method: "GET", path: "/incoming-claims/*/service-order", lostRequest: true });
  await press(page, "Создать черновик");
  // Pressed straight after the draft is created: an alert left over from the failed look would be
  // in the way here.
  await press(page, "Кому передать");
  await press(page, "Дилеру");
  await press(page, "Дилер");
  await press(page, "Сервисный центр «Ковш»");
  await page.getByLabel("Город").fill("Екатеринбург");
  await demo.fault({ method: "POST", path: "/incoming-claims/*/service-order/publish", lostAnswer: true });
  await press(page, "Отправить дилеру");
  await shown(page, "Отправлена дилеру");
  await page.getByRole("button", { name: /^Открыть заявку / }).click();
  await shown(page, "Заменить редуктор поворота");
});

test("a typed conclusion and its day outlast a reassignment that is called off", async ({ page }) => {
  const factory = await colleague("dispatcher@factory.example.com");
  const claims: { id: string; number: string }[] = await factory("/incoming-claims?status=ALL", {}, "GET");
  const { id } = claims.find(({ number }) => number === "305-Р")!;
  // The serial is the expected one, so the note may stay empty and the claim goes on to the choice
  // of an expert without a review of the number.
  const receipt = { serial: "РП-1184", condition: "Скол на корпусе", note: "" };
  await factory(`/incoming-claims/${id}/shipment/received`, receipt);

  await signIn(page, "admin@factory.example.com");
  await page.goto(`/incoming-claims/${id}`);
  await press(page, "Запросить данные");
  await expect(page.getByText("Что запросить")).toBeInViewport();
  await press(page, "Отмена");
  await page.getByRole("radio", { name: "Сомова Вера Артёмовна" }).click();
  await page.getByTestId("shipment-review-due").fill("28.12.2027");
  // Typed as day, month and year, the date is held as 2027-12-28. Checking it before the press
  // makes sure that the field has taken it in.
  await expect(page.getByTestId("shipment-review-due")).toHaveValue("2027-12-28");
  await press(page, "Назначить экспертизу");
  await page.getByLabel("Заключение экспертизы").fill("Усталостная трещина");
  // Opening the reassignment hides the conclusion that is being typed. Cancelling must bring the
  // text back, as it has not been saved anywhere yet.
  await press(page, "Переназначить экспертизу");
  await expect(page.getByLabel("Заключение экспертизы")).toBeHidden();
  await press(page, "Отмена");
  await expect(page.getByLabel("Заключение экспертизы")).toHaveValue("Усталостная трещина");
  await press(page, "Опубликовать заключение");
  await shown(page, "Усталостная трещина");
});

test("a factory asks about a work of a commercial repair, and decides on it once it knows more", async ({
  page,
}) => {
  const service = await colleague("dispatcher@service.example.com");
  await page.clock.install();
  await signIn(page, "dispatcher@factory.example.com");
  await press(page, "Техника");
  await page.getByText("КК-11").filter({ visible: true }).first().click();
  await page.getByRole("button", { name: /^307-Р · / }).click();

  // Both locators are tied to position 1 and are looked up afresh at each use, so they also work
  // after the group has gone and come back with the reply.
  const decide = page.getByRole("radiogroup", { name: "Решение по позиции 1" });
  const note = page.getByLabel("Комментарий к позиции 1");
  // Rejection is chosen first and the note typed under it. Changing over to a question must keep
  // the text, which is then shown as what the service is asked.
  await decide.getByRole("radio", { name: /Отклонить/ }).click();
  await note.fill("Пришлите фото уплотнения");
  await decide.getByRole("radio", { name: /Запросить данные/ }).click();
  await demo.fault({ method: "POST", path: "/incoming-claims/*/commercial-rows", lostAnswer: true });
  await press(page, "Сохранить решения");
  await shown(page, "Ждём ответ сервиса · Пришлите фото уплотнения");
  // While the question is open there is nothing to decide in this row; the choice returns with the
  // answer.
  await expect(decide).toHaveCount(0);

  const claims: { id: string; number: string; commercialDecisions?: { questionId: string }[] }[] =
    await service("/manufacturer-claims", {}, "GET");
  const { id, commercialDecisions } = claims.find(({ number }) => number === "307-Р")!;
  const text = "Фото уплотнения в заявке";
  // The reply has to carry the id of the question, which the service reads from its own view of
  // the claim.
  const { questionId } = commercialDecisions![0]!;
  await service(`/manufacturer-claims/${id}/reply`, { text, questionId });
  await page.clock.fastForward("00:31");
  await shown(page, /^Ответ получен/);
  await decide.getByRole("radio", { name: /Принять/ }).click();
  // The text of the earlier question does not count as a reason for accepting, so a new note is
  // needed before the decision can be saved.
  await expect(page.getByRole("button", { name: "Сохранить решения" })).toBeDisabled();
  await note.fill("Брак литья");

  // A colleague is faster with the other part: his decision stands.
  const other = page.getByRole("radiogroup", { name: "Решение по позиции 2" });
  // Left as an unsaved choice without a note. The colleague's decision has to replace it, or it
  // would hold up saving position 1.
  await other.getByRole("radio", { name: /Отклонить/ }).click();
  const factory = await colleague("admin@factory.example.com");
  const seen = await factory(`/incoming-claims/${id}`, {}, "GET");
  // Rows count from zero, so this is position 2.
  const rowId = seen.commercialWork.rows[1].id;
  await factory(`/incoming-claims/${id}/commercial-rows`, {
    version: seen.commercialDecisionVersion,
    rows: [{ rowId, decision: "ACCEPTED", note: "Меняют вместе" }],
  });
  // Lets the page read the colleague's decision before the save, which then concerns position 1.
  await page.clock.fastForward("00:31");
  await shown(page, "Принята · Меняют вместе");
  await press(page, "Сохранить решения");
  await shown(page, "Принята · Брак литья");
  // With both rows accepted, one by each person, the claim as a whole counts as accepted.
  await shown(page, "Принята производителем");
});
