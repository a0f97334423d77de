/*
 * Plays deals between a customer and a contractor to the end, with both sides signed in at once in
 * separate sessions. Whatever one side does is checked on the other's screen after a reopen, so
 * the order of the steps is the story and none can be moved. Steps that would bore a reader of the
 * screen, such as the engineer's arrival, go straight to the server through `colleague`. Lost
 * answers are armed just before the press they should hit, and the log then shows whether the
 * press counted once.
 */
import type { Page } from "@playwright/test";
import {
  answer,
  colleague,
  demo,
  expect,
  findRequest,
  handIn,
  phoneOf,
  reopen,
  shown,
  signIn,
  test,
} from "./road";

// The limit holds for each test here; both drive several sessions through a long chain of steps
// that wait on one another.
test.describe.configure({ timeout: 240_000 });

const RUNNING = "Не держит давление гидросистема";
const WANTED = "Трещина в раме кузова";

/**
 * Playwright refuses to click when a locator matches more than one element, so copies of a caption
 * that are not visible are dropped first.
 */
const button = (page: Page, name: string) =>
  page.getByRole("button", { name, exact: true }).filter({ visible: true });

/** Where the company has the running deal. */
async function dealOf(email: string): Promise<string> {
  // The search runs under the given account, so each side finds the deal through its own list. The
  // first hit is taken; with no hit, reading its id throws and the test stops here.
  const office = await colleague(email);
  const { items } = await office(`/requests?search=${encodeURIComponent(RUNNING)}`, undefined, "GET");
  return `/request/${items[0].id}`;
}

test("a deal gets another price, is accepted, its act is corrected, and the work is reviewed", async ({
  page: customer,
  browser,
  baseURL,
}) => {
  const contractor = await phoneOf(browser, baseURL, "dispatcher@service.example.com");
  const own = await dealOf("dispatcher@service.example.com");
  // `phoneOf` hands back a page that is already signed in, so it can go straight to the deal.
  await contractor.goto(own);
  await button(contractor, "Изменить сумму или срок").click();
  await contractor.getByLabel("Сумма, ₽").fill("96 000");
  await contractor.getByLabel("Что изменилось").fill("Износ насоса, нужна замена");
  await demo.fault({ method: "POST", path: "/requests/*/contract-changes", lostAnswer: true });
  await button(contractor, "Отправить заказчику").click();
  await answer(contractor);
  await shown(contractor, "Ждёт решения заказчика");

  // The clock is installed before the app loads, because timers the page has started earlier would
  // not obey it.
  await customer.clock.install();
  await signIn(customer, "dispatcher@fleet.example.com");
  await customer.goto(await dealOf("dispatcher@fleet.example.com"));
  await demo.fault({ method: "POST", path: "/requests/*/contract-changes/*/accept", lostAnswer: true });
  await button(customer, "Согласовать").click();
  await answer(customer, "Согласовать");
  await answer(customer);
  await shown(customer, "Договорились на 96 000 ₽");

  const engineer = await colleague("engineer2@service.example.com");
  // Turns the address of the screen into that of the server: /request/<id> becomes /requests/<id>.
  const works = own.replace("request", "requests");
  // Arrival comes before the report is handed in, and both come before the contractor reopens the
  // deal to close it.
  await engineer(`${works}/arrive`);
  await handIn(engineer, works, [{ name: "Насос", quantity: 1, unit: "шт" }]);

  await reopen(contractor);
  await button(contractor, "Принять и закрыть").click();
  await button(contractor, "Входит в сделку").click();
  await shown(contractor, "Входит в цену биржи");
  await button(contractor, "Закрыть и сформировать акт").click();
  await answer(contractor, "Закрыть");
  await answer(contractor, "Готово");

  await reopen(customer);
  // Two faults wait on the same route, a stale one and a lost answer. The customer confirms once,
  // and the acceptance still has to end in "Работы приняты".
  await demo.fault({ method: "POST", path: "/requests/*/close", stale: true });
  await demo.fault({ method: "POST", path: "/requests/*/close", lostAnswer: true });
  await button(customer, "Принять работы").click();
  await answer(customer, "Принять");
  await shown(customer, "Работы приняты");
  await answer(customer);

  await reopen(contractor);
  await button(contractor, "Предложить исправление").click();
  await contractor.getByLabel("Причина исправления").fill("Насос подешевел");
  // Typed with a space and a single decimal digit on purpose: the total below must read it as 91
  // 500,50.
  await contractor.getByLabel("Новая сумма: Работы по заявке").fill("91 500,5");
  await shown(contractor, "Итого · 96 000 ₽ → 91 500,50 ₽");
  await demo.fault({ method: "POST", path: "/requests/*/repair-record/act-revisions", lostAnswer: true });
  await button(contractor, "Отправить редакцию заказчику").click();
  await expect(button(contractor, "Напомнить заказчику")).toBeVisible();

  await reopen(customer);
  await button(customer, "Подтвердить редакцию").click();
  await shown(customer, /^№\s1\s· Действующая редакция/);
  // The payout follows the corrected sum, not the agreed 96 000: 91 500,50 less 85 095,46 is 6
  // 405,04, which is 7 percent of the new sum rounded to the kopeck.
  await shown(customer, "К выплате, 85 095,46 ₽");
  await button(customer, "Оставить отзыв").click();
  await customer.getByRole("radio", { name: "4 из 5" }).click();
  await customer.getByLabel("Комментарий, необязательно").fill("Ждали насос");
  await demo.fault({ method: "POST", path: "/requests/*/review", lostAnswer: true });
  // The same caption opened the form above and now sends it.
  await button(customer, "Оставить отзыв").click();
  await answer(customer);

  await reopen(contractor);
  await shown(contractor, "Ждали насос");
  await button(contractor, "Ответить").click();
  await contractor.getByLabel("Ответ на отзыв").fill("Теперь держим насосы на складе");
  await button(contractor, "Ответить").click();
  await answer(contractor);
  await reopen(customer);
  await shown(customer, "Ответ исполнителя: Теперь держим насосы на складе");
  // Ids differ from run to run, so each is replaced by a star before the comparison.
  const done = (await demo.log()).map(({ what }) => what.replace(/[0-9a-f-]{36}/g, "*"));
  // The list is exact in content and order, so a review or correction recorded twice would fail
  // it. The reply is caught by the word "review" in its path; arrival and closing are filtered
  // out.
  expect(done.filter((what) => /contract-changes|act-revisions|review/.test(what))).toEqual([
    "POST /requests/*/contract-changes",
    "POST /requests/*/contract-changes/*/accept",
    "POST /requests/*/repair-record/act-revisions",
    "POST /requests/*/repair-record/act-revisions/*/decide",
    "POST /requests/*/review",
    "POST /requests/*/review/reply",
  ]);
});

test("a request goes to the contractor of one agreement, whom nobody else can outbid", async ({
  page,
  browser,
  baseURL,
}) => {
  await page.clock.install();
  await signIn(page, "dispatcher@fleet.example.com");
  await findRequest(page, WANTED);
  await button(page, "Отправить подрядчику").click();
  await page.getByRole("radio", { name: /^ИП Ершов/ }).click();
  await demo.fault({ method: "POST", path: "/agreements/*/send", lostAnswer: true });
  await button(page, "Отправить").click();
  // The new state must stand on the screen behind the dialog before the dialog is answered.
  await shown(page, /^Заявку видит только этот подрядчик/);
  await answer(page);

  const contractor = await phoneOf(browser, baseURL, "owner@solo.example.com");
  await button(contractor, "Биржа заявок").click();
  await contractor.getByText(WANTED).click();
  await contractor.getByLabel("Цена работ, ₽").fill("41 000");
  await contractor.getByLabel(/^Когда начнёте/).fill("12.01.2027 10:00");
  await contractor.getByLabel("Сколько займёт, ч").fill("6");
  await button(contractor, "Откликнуться").click();
  await answer(contractor);

  const other = await phoneOf(browser, baseURL, "dispatcher@service.example.com");
  await button(other, "Биржа заявок").click();
  // Another request is awaited first. Without it, the count of zero below would pass on a list
  // that has not loaded yet.
  await shown(other, "Замена уплотнений бортового редуктора");
  await expect(other.getByText(WANTED)).toHaveCount(0);

  await reopen(page);
  await button(page, "Выбрать").click();
  await answer(page, "Выбрать");
  await answer(page);
  await shown(page, "Договорились на 41 000 ₽");
});
