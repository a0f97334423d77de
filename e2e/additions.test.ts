import type { Page } from "@playwright/test";
import { demo, expect, sign, signIn, test } from "./road";

test.describe.configure({ timeout: 180_000 });

const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).click();
const answer = (page: Page, button: string) =>
  page.getByRole("alertdialog").getByRole("button", { name: button, exact: true }).click();

const additionCalls = async () =>
  (await demo.log()).map(({ what }) => what.split("/").at(-1)).filter((step) => /additions|sign/.test(step!));

test("a work found without a network is signed on the glass, and arrives once with the signature", async ({
  page,
  context,
  network,
}) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByText("Греется двигатель бульдозера").first().click();
  await press(page, "Составить дополнение");
  await expect(page.getByLabel("Что вскрылось")).toBeVisible();

  await network.cut();
  await page.getByLabel("Что вскрылось").fill("Течёт рукав отвала, машина встанет");
  await press(page, "+ Работа");
  await press(page, "Из типовых работ");
  await page.getByRole("button", { name: /Ремонт гидравлики/ }).click();
  await expect(page.getByLabel("Часы")).toHaveValue("6");
  await press(page, "+ Запчасть");
  await press(page, "Найти в справочнике");
  await page.getByLabel("Поиск запчасти в справочнике").fill("рукав");
  await page.getByRole("button", { name: /Рукав высокого давления/ }).click();
  await expect(page.getByText("Из справочника · РВД-16-900")).toBeVisible();
  await press(page, "Подписать у заказчика");

  await page.getByLabel("ФИО представителя заказчика").fill("Лобанов Пётр Сергеевич");
  await page.getByLabel("Должность").fill("Механик");
  await sign(page);
  // He thinks better of it, and then of that: each answer takes a signature of its own.
  await press(page, "Не согласен");
  await press(page, "Назад");
  await expect(page.getByRole("button", { name: "Согласен — подписать" })).toBeDisabled();
  await sign(page);
  await press(page, "Согласен — подписать");
  await answer(page, "Понятно");
  await expect(page.getByText("Дополнение — ждёт связи, уйдёт само")).toBeVisible();
  await page.close({ runBeforeUnload: true });

  await demo.fault({ method: "POST", path: "/requests/*/additions", lostAnswer: true });
  const next = await context.newPage();
  const sent = next.waitForRequest(/\/additions$/);
  await network.back();
  await next.goto("/");
  const { signature, lines } = (await sent).postDataJSON();
  expect(signature).toMatchObject({ agree: true, signerPosition: "Механик" });
  expect(signature.path).toMatch(/^M[\d.]+ /);
  expect(lines).toMatchObject([
    { kind: "WORK", hours: 6, rate: null },
    { kind: "PART", article: "РВД-16-900", quantity: 1, price: null },
  ]);
  await next.getByText("Греется двигатель бульдозера").first().click();
  await expect(
    next.getByText("Согласовано — подписал Лобанов Пётр Сергеевич, Механик", { exact: true }),
  ).toBeVisible();
  expect(await additionCalls()).toEqual(["additions"]);
});

test("parts are asked for without a network, with a photo of the plate, and the dispatcher issues them", async ({
  page,
  browser,
  baseURL,
  network,
}) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByText("Греется двигатель бульдозера").first().click();
  await press(page, "Нужны запчасти");
  await network.cut();
  await press(page, "Отправить диспетчеру");
  await expect(page.getByText("Добавьте хотя бы одну позицию")).toBeVisible();
  await page.getByLabel("Наименование").fill("Термостат");
  await page.getByLabel("Количество").fill("2");
  const chooser = page.waitForEvent("filechooser");
  await press(page, "Из галереи");
  await (await chooser).setFiles("assets/icon.png");
  await expect(page.getByText("необязательно · 1 из 3")).toBeVisible();
  await press(page, "Отправить диспетчеру");
  await answer(page, "Понятно");
  await expect(page.getByText("Запрос диспетчеру ждёт связи — уйдёт сам")).toBeVisible();
  await network.back();
  await expect(page.getByRole("button", { name: "Фото 1 к запросу запчастей" })).toBeVisible({
    timeout: 60_000,
  });

  const office = await (await browser.newContext({ baseURL })).newPage();
  await signIn(office, "dispatcher@service.example.com");
  await office.getByText("Греется двигатель бульдозера").first().click();
  await expect(office.getByText("Термостат — 2 шт")).toBeVisible();
  await press(office, "Выдано / заказано");
  await expect(office.getByText(/^Выдано или заказано · Орлов/)).toBeVisible();
});
