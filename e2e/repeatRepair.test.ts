/*
 * Takes one warranty claim from the service's first answer to its last finished work, with the
 * service and the customer on separate phones. The two take turns: one side changes the claim,
 * then the other reopens its page to see the change and answers it. Lost answers are set on four
 * writes' paths at most one at a time, and the screen must still arrive at the saved state. Each
 * stage leans on the one before, so the steps cannot be reordered.
 */
import type { Page } from "@playwright/test";
import { demo, expect, findRequest, press, reopen, signIn, test } from "./road";

const REPEATED = "Снова отстаёт правая гусеница";

async function openInbox(page: Page) {
  // `reopen` moves the page's clock on by 31 seconds before it reloads, so both phones install a
  // clock before they sign in. Without that jump the page could show what it had read before the
  // other side's change.
  await reopen(page);
  await press(page, "Гарантийные обращения");
  await expect(page.getByRole("heading", { name: new RegExp(REPEATED) })).toBeVisible();
}

test("a repair that did not hold goes from the service's answer to the last work under warranty", async ({
  page: service,
  browser,
  baseURL,
}) => {
  test.setTimeout(180_000);
  await service.clock.install();
  await signIn(service, "dispatcher@service.example.com");
  await openInbox(service);
  await press(service, "Принять и указать срок");
  await service.getByLabel("Срок ответа").fill("31.12.2099");
  // The server does its work but the phone gets no answer. The accepted state has to appear all
  // the same, with no second press.
  await demo.fault({ method: "PUT", path: "/requests/warranty-inbox/*/response", lostAnswer: true });
  await press(service, "Сохранить ответ");
  await expect(service.getByText("Сервис взял обращение в работу")).toBeVisible();
  await press(service, "Вернуть файл");
  await service.getByLabel("Причина возврата файла").fill("Не видно шильдика");
  await press(service, "Подтвердить возврат файла");
  await expect(service.getByText("Нужна замена · Не видно шильдика")).toBeVisible();

  const customer = await (await browser.newContext({ baseURL })).newPage();
  await customer.clock.install();
  await signIn(customer, "dispatcher@fleet.example.com");
  // The request is found through the search, because a long list holds just the rows near the
  // screen.
  await findRequest(customer, REPEATED);
  await press(customer, "Заменить файл");
  const chooser = customer.waitForEvent("filechooser");
  await press(customer, "Приложить фото, видео или PDF");
  await (await chooser).setFiles("assets/icon.png");
  await expect(customer.getByText("icon.png")).toBeVisible();
  await demo.fault({ method: "POST", path: "/requests/warranty-inbox/*/materials", lostAnswer: true });
  await press(customer, "Передать материалы");
  await expect(customer.getByText(/^Замена получена/)).toBeVisible();

  await openInbox(service);
  // The phone's own copy still offers to accept the file that was returned.
  await expect(service.getByText("icon.png")).toBeVisible();
  await press(service, "Принять файл");
  await expect(service.getByText("Принят", { exact: true })).toBeVisible();
  await press(service, "Подготовить заключение");
  // Each line of this field becomes a work of its own. The two lines here are the two that
  // «Выполнено 0 из 2» counts later.
  await service.getByLabel("Работы по гарантии").fill("Заменить гидромотор\nПроверить ход");
  await service.getByLabel("Обоснование решения").fill("Заводской дефект распределителя");
  await press(service, "Отправить заключение");
  await expect(service.getByText("Ждёт подтверждения заказчика · версия 1")).toBeVisible();

  await reopen(customer);
  await demo.fault({ method: "PUT", path: "/requests/*/repeat-warranty/conclusion", lostAnswer: true });
  await press(customer, "Согласовать заключение");
  await expect(customer.getByText("Дата гарантийных работ ещё не предложена")).toBeVisible();

  await openInbox(service);
  await press(service, "Запланировать работы");
  // The plan begins with the works of the agreed conclusion; nobody types them again.
  await expect(service.getByLabel("Гарантийные работы, по одной в строке")).toHaveValue(/Проверить ход/);
  await service.getByLabel("Предложенная дата работ").fill("11.01.2027");
  await press(service, "Подобрать свободные окна");
  // The dots are escaped and the end is left open, as the button's name goes on after the date. Of
  // several free windows `press` takes the first visible one.
  await press(service, /^Выбрать · 11\.01\.2027/);
  await press(service, "Предложить выбранные окна");
  await expect(service.getByText("Выполнено 0 из 2")).toBeVisible();

  await reopen(customer);
  await press(customer, /^Подтвердить 11\.01\.2027/);
  await expect(customer.getByText(/^Согласованное окно\s· /)).toBeVisible();

  await openInbox(service);
  // `entries` counts from 0, so the first round expects «Выполнено 1 из 2» and the second
  // «Выполнено 2 из 2». Waiting for the count keeps the next round from pressing the button of a
  // work that is just being saved.
  for (const [done, result] of ["Гидромотор заменён", "Ход ровный"].entries()) {
    await press(service, /^Отметить выполнение/);
    await service.getByLabel("Результат гарантийной работы").fill(result);
    await press(service, "Подтвердить выполнение");
    await expect(service.getByText(`Выполнено ${done + 1} из 2`)).toBeVisible();
  }
  // Once both works are done, the plan can no longer be changed.
  await expect(service.getByRole("button", { name: "Уточнить план работ" })).toHaveCount(0);
});
