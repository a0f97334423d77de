/*
 * Brings the warranty part of a repair from an engineer's offline mark to the factory's decision
 * on each row and the check of the commercial act. The engineer's photo and mark wait on the phone
 * until the network returns, then the dispatcher builds a claim from them and the factory accepts
 * one row and rejects the other. Two further browsers and several direct sessions take part, each
 * relying on what the previous one has finished. The second test has the server refuse the mark
 * and follows the recovery of its draft.
 */
import type { Page } from "@playwright/test";
import {
  colleague,
  demo,
  expect,
  handIn,
  kept,
  phoneOf,
  press,
  shown,
  signIn,
  takePhoto,
  test,
} from "./road";

test.describe.configure({ timeout: 240_000 });

const REPAIR = "Опускается ковш экскаватора";
const FOUND = "Задир на штоке под уплотнением, похоже на брак хромирования.";
const QUEUED = "Отметка в очереди. Уйдёт после загрузки фото.";

/**
 * The name begins with a drawn box that changes with the state, so either sign is allowed. The
 * rest matches as a prefix and enters the pattern unescaped; hidden copies are left out.
 */
const check = (page: Page, name: string) =>
  page.getByRole("checkbox", { name: new RegExp(`^[☐☑] ${name}`) }).filter({ visible: true });

/** An engineer at the machine photographs what he has found, and marks the work. */
async function mark(page: Page) {
  // The photo comes first, since it is ticked as evidence in the form below.
  await takePhoto(page, "Снять");
  await press(page, "Отметить работы для рекламации");
  await check(page, "Ремонт гидравлики").click();
  await check(page, "Фото 1").click();
  await page.getByLabel("Что выявили и какую работу отметили").fill(FOUND);
  // In a glove he hits the upper button by mistake, and once more.
  await press(page, "Отметить работы для рекламации");
  await press(page, "Отметить работы для рекламации");
  // Nothing is filled in again after the form was closed and reopened, so the ticks and the text
  // have to have been kept.
  await press(page, "Сохранить отметку");
}

test("works marked without a network become a claim, which the factory decides row by row", async ({
  page,
  network,
  browser,
  baseURL,
}) => {
  await signIn(page, "engineer2@service.example.com");
  await page.getByText(REPAIR).first().click();
  await expect(page.getByRole("button", { name: "Отметить работы для рекламации" })).toBeVisible();
  // The card has to finish loading before the cut, or the form would lack data that it can no
  // longer fetch.
  await page.waitForLoadState("networkidle");
  await network.cut();
  await mark(page);
  await expect(page.getByText(QUEUED)).toBeInViewport();

  // What the reload shows offline can only come from the device, so the card must be stored by
  // then.
  await kept(page, "Ковш уходит вниз под нагрузкой");
  await page.reload();
  await expect(page.getByTestId("queued-WARRANTY_MARK")).toBeVisible();
  await press(page, "Отметить работы для рекламации");
  await shown(page, QUEUED);
  // Set before the network returns, as the queue may start sending at once.
  await demo.fault({ method: "POST", path: "/requests/*/commercial-warranty/field", lostAnswer: true });
  await network.back();
  await expect(page.getByText(/^Отметка сохранена для диспетчера\s· /)).toBeVisible({ timeout: 60_000 });
  // The photo was ticked when it existed only on the phone; the tick must carry over to the
  // uploaded one.
  await expect(check(page, "Фото 1")).toBeChecked();
  // Keeps the last part of each logged path, so a call to /requests/…/field counts as "field", and
  // drops everything but photos and marks.
  const sent = async () =>
    (await demo.log()).map(({ what }) => what.split("/").pop()).filter((what) => /photos|field/.test(what!));
  // The photo goes ahead of the mark that refers to it. The mark appears twice because its first
  // answer was lost and it was sent again.
  await expect.poll(sent, { timeout: 30_000 }).toEqual(["photos", "field", "field"]);
  await expect(page.getByTestId("queued-WARRANTY_MARK")).toHaveCount(0);

  const card = new URL(page.url()).pathname;
  // The page and the server name the same request differently: /request/42 becomes /requests/42.
  const path = card.replace("request", "requests");
  const seal = { name: "Уплотнение штока", quantity: 1, unit: "шт" };
  // The work is handed in with the seal as a used part, which gives the dispatcher a second row to
  // claim.
  await handIn(await colleague("engineer2@service.example.com"), path, [seal]);

  const office = await phoneOf(browser, baseURL, "dispatcher@service.example.com");
  await office.goto(card);
  await press(office, "Выделить гарантийные работы из заявки");
  await shown(office, /^Отметка инженера\s· Зуев /);
  // The engineer ticked only the repair, so the dispatcher adds the seal by hand. This makes the
  // two rows that the factory decides on.
  await check(office, seal.name).click();
  await office.getByLabel("Отказавший узел").fill("Гидроцилиндр ковша");
  await office.getByRole("radio", { name: "Производственный дефект" }).click();
  await press(office, "Сохранить черновик рекламации");
  // An empty field for engine hours is caught on saving, with the permitted range in the message.
  await shown(office, "Укажите моточасы целым числом от 0 до 1 000 000");
  await office.getByLabel("Моточасы при отказе").fill("6431");
  await demo.fault({ method: "POST", path: "/requests/*/commercial-warranty", lostAnswer: true });
  await press(office, "Сохранить черновик рекламации");
  await expect(office.getByRole("button", { name: "Отправить производителю" })).toBeEnabled();
  // An unsaved change locks the sending again, so what goes to the factory is what was last saved.
  await office.getByLabel("Отказавший узел").fill("Гидроцилиндр ковша ГЦ-380");
  await expect(office.getByRole("button", { name: "Отправить производителю" })).toBeDisabled();
  await press(office, "Сохранить черновик рекламации");
  // The two faults differ: here the request does not arrive, and the user is told to repeat it. On
  // the next try it arrives and only the answer is lost, which must count as sent.
  await demo.fault({ method: "POST", path: "/manufacturer-claims/*/sent", lostRequest: true });
  await press(office, "Отправить производителю");
  await shown(office, "До сервера не дошло. Повторите");
  await demo.fault({ method: "POST", path: "/manufacturer-claims/*/sent", lostAnswer: true });
  await press(office, "Отправить производителю");
  await shown(office, "Ремонт гидравлики · Включается при формировании акта");

  const service = await colleague("admin@service.example.com");
  const { claim } = await service(`${path}/manufacturer-claim`, undefined, "GET");
  const factory = await phoneOf(browser, baseURL, "dispatcher@factory.example.com");
  await factory.goto(`/incoming-claims/${claim.id}`);
  await factory.getByRole("radio", { name: "Принять" }).first().click();
  await factory.getByLabel("Комментарий к позиции 1").fill("Дефект хромирования");
  await factory.getByRole("radio", { name: "Отклонить" }).last().click();
  await factory.getByLabel("Комментарий к позиции 2").fill("Расходный материал");
  await press(factory, "Сохранить решения");
  await shown(factory, "Принята · Дефект хромирования");

  // Closing forms the commercial act. The work is listed as due for inclusion before this call and
  // as included after it.
  await service(`${path}/close`);
  // Moves the open page past its next refresh, so that it picks up both the decision and the
  // closing without a reload.
  await office.clock.fastForward("00:31");
  await shown(office, "Принята · Дефект хромирования");
  await shown(office, "Отклонена · Расходный материал");
  await shown(office, "Акт при отправке · не оформлен");
  await shown(office, "Ремонт гидравлики · Строка вошла в коммерческий акт");
  await office.goto("/claims");
  await office.getByRole("radio", { name: "Все", exact: true }).click();
  await office.getByRole("link", { name: `Рекламация ${claim.number}` }).click();
  // Opened from the list of claims, the request has to bring the reminder into view by itself.
  await expect(office.getByText("Сверьте коммерческий акт перед расчётами")).toBeInViewport();
  await office.getByLabel("Комментарий к сверке").fill("Работа в акте, цилиндр за завод");
  await demo.fault({ method: "POST", path: "/requests/*/commercial-warranty/act-review", lostAnswer: true });
  await press(office, "Подтвердить сверку");
  await shown(office, /^Последняя сверка\s· .*\s· Работа в акте, цилиндр за завод$/);
  await expect(office.getByText("Сверьте коммерческий акт перед расчётами")).toHaveCount(0);
});

test("a mark that the server refuses is taken up again, and its rows are ticked anew", async ({ page }) => {
  await signIn(page, "engineer2@service.example.com");
  await page.getByText(REPAIR).first().click();
  const message = "Работы заявки изменились";
  // Must be in place before mark, whose last step sends the mark that is to be refused.
  await demo.fault({
    path: "/requests/*/commercial-warranty/field",
    method: "POST",
    code: "STALE_VERSION",
    message,
  });
  await mark(page);
  await press(page, "Восстановить черновик и сверить работы");
  // Only the ticks on works are dropped, because the refusal says that the works have changed. The
  // photo's tick and the written finding stay, so one tick is enough to save again.
  await expect(check(page, "Ремонт гидравлики")).not.toBeChecked();
  await expect(check(page, "Фото 1")).toBeChecked();
  await check(page, "Ремонт гидравлики").click();
  await press(page, "Сохранить отметку");
  await shown(page, /^Отметка сохранена для диспетчера\s· /);
  await expect(page.getByLabel("Что выявили и какую работу отметили")).toHaveValue(FOUND);
});
