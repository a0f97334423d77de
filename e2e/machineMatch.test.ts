/*
 * Plays both sides of a warranty question: a service asks a factory which machine it has repaired,
 * and the factory replies from a page of its own. Both calls lose their answers, so each side must
 * learn from the record that its step was done. The service's page is then left behind on purpose,
 * to show that a step based on an old state is refused. At the end the claim form stays closed to
 * saving while the serial number is unknown.
 */
import type { Page } from "@playwright/test";
import { demo, expect, phoneOf, signIn, test } from "./road";

test.describe.configure({ timeout: 180_000 });

/**
 * Takes the first visible match, so hidden buttons of the same name are passed over. The exact
 * option matters for strings only, a pattern matches as it is written.
 */
const press = (page: Page, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true }).filter({ visible: true }).first().click();
const shown = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();

test("a service asks the factory which machine it has repaired", async ({ page, browser, baseURL }) => {
  await page.clock.install();
  await signIn(page, "dispatcher@service.example.com");
  await press(page, "Рекламации");
  await shown(page, "Горан · Заводской номер не указан");
  await press(page, "Разобрать совпадение");
  const ask = page.getByRole("button", { name: "Запросить проверку у завода" });
  await page.getByRole("radio", { name: "Белова Анна Сергеевна" }).click();
  await page.getByLabel("Что нужно сверить").fill("Номер на табличке: МГ-35-0417");
  // A person and a question are not enough: the request to the factory can be sent only once a
  // photo is chosen as well.
  await expect(ask).toBeDisabled();
  await page.getByRole("radio", { name: "Фото 2" }).click();
  await demo.fault({ method: "POST", path: "/commercial-warranty/attention/*", lostAnswer: true });
  await ask.click();
  await shown(page, "Ждём подтверждения от завода");
  await shown(page, "Ответственный · Белова Анна Сергеевна");

  const factory = await phoneOf(browser, baseURL, "dispatcher@factory.example.com");
  await press(factory, "Входящие рекламации");
  await shown(factory, /· Горан\s· заводской номер уточняется/);
  await press(factory, "Фото заводской таблички");
  await expect(factory.getByRole("img", { name: "Фото на весь экран" })).toBeVisible();
  await press(factory, "Закрыть");
  await factory.getByLabel("Ответ на проверку техники").fill("Наша машина, 2022 год");
  await demo.fault({ method: "POST", path: "/commercial-warranty/attention/*", lostAnswer: true });
  await press(factory, "Ответить сервису");
  await shown(factory, "Ответ · Наша машина, 2022 год");

  // The service's screen is older than the answer, which its next step would take away.
  await page.getByLabel("Что нужно сверить").fill("Номер двигателя");
  // The step is refused, and the same screen then shows the factory's answer, so the user can
  // decide again with it in view.
  await press(page, "Назначить разбор");
  await shown(page, "Разбор изменился. Проверьте его ещё раз");
  await shown(page, "Ответ завода · Наша машина, 2022 год");

  // Until the machine is known, the form for the claim says so where it is sent from, too.
  await press(page, /^KV-/);
  await press(page, "Выделить гарантийные работы из заявки");
  await expect(page.getByText("Укажите заводской номер машины").filter({ visible: true })).toHaveCount(2);
  await expect(page.getByRole("button", { name: "Сохранить черновик рекламации" })).toBeDisabled();
});
