import type { Page } from "@playwright/test";
import { colleague, demo, expect, reopen, signIn, takePhoto, test } from "./road";

test.describe.configure({ timeout: 180_000 });

const press = (page: Page, name: string) =>
  page.getByRole("button", { name, exact: true }).filter({ visible: true }).first().click();
const shown = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();

test("a factory asks for data, and receives a removed unit whose number is another one", async ({ page }) => {
  const fleet = await colleague("dispatcher@fleet.example.com");
  const [{ id }] = await fleet("/manufacturer-claims", {}, "GET");
  const own = `/manufacturer-claims/${id}`;
  await page.clock.install();
  await signIn(page, "dispatcher@factory.example.com");
  await press(page, "Входящие рекламации");
  await page.getByRole("link", { name: /305-Р · Карьер «Белый Лог»/ }).click();

  await press(page, "Запросить данные");
  await page.getByRole("checkbox", { name: "Фото шильдика" }).click();
  await demo.fault({ method: "POST", path: "/incoming-claims/*/decide", lostAnswer: true });
  await press(page, "Отправить запрос");
  await shown(page, "Ждём данные владельца");
  await fleet(`${own}/reply`, { text: "Фото шильдика приложено к отправке" });
  await page.clock.fastForward("00:31");
  await shown(page, "Данные получены. Следующий шаг за вашей организацией.");

  await press(page, "Принять снятый узел");
  await page.getByLabel("Номер при получении").fill("рп 1184");
  await expect(page.getByLabel("Комментарий")).toBeVisible();
  await page.getByLabel("Номер при получении").fill("РП-1148");
  await page.getByLabel("Состояние узла").fill("Скол на корпусе");
  await takePhoto(page, "Снять фото");
  await shown(page, "Удалить фото 1");
  await expect(page.getByRole("button", { name: "Сохранить приёмку" })).toBeDisabled();
  await page.getByLabel("Пояснение расхождения").fill("На шильдике другой номер");
  // The sender adds a photo of the box meanwhile: the first try is refused, the next one knows of it.
  const box = new FormData();
  for (const [name, value] of Object.entries({ shippedAt: "2026-12-20", carrier: "СДЭК" }))
    box.append(name, value);
  await fleet(`${own}/shipment`, box);
  await press(page, "Сохранить приёмку");
  await shown(page, /Отправку изменили/);
  await shown(page, /· СДЭК/);
  await demo.fault({ method: "POST", path: "/incoming-claims/*/shipment/received", lostAnswer: true });
  await press(page, "Сохранить приёмку");
  await shown(page, "Серийный номер требует сверки");
  await shown(page, "РП-1148");

  const { shipment } = (await fleet("/manufacturer-claims", {}, "GET"))[0];
  expect(shipment.inspection).toMatchObject({ mismatch: true, photoIds: [expect.anything()] });
  await fleet(`${own}/shipment/review`, { version: shipment.version, text: "В отправке переставлены цифры" });
  await reopen(page);
  await page.getByLabel("Обоснование решения").fill("Узел тот самый");
  await demo.fault({ method: "POST", path: "/incoming-claims/*/shipment/review", lostAnswer: true });
  await press(page, "Сохранить решение");
  await shown(page, "Ответственный за экспертизу");
});
