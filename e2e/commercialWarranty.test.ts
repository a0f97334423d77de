import type { Page } from "@playwright/test";
import { colleague, demo, expect, handIn, phoneOf, signIn, takePhoto, test } from "./road";

test.describe.configure({ timeout: 240_000 });

const REPAIR = "Опускается ковш экскаватора";
const FOUND = "Задир на штоке под уплотнением, похоже на брак хромирования.";

const press = (page: Page, name: string) =>
  page.getByRole("button", { name, exact: true }).filter({ visible: true }).first().click();
const check = (page: Page, name: string | RegExp) =>
  page.getByRole("checkbox", { name }).filter({ visible: true });

test("works that an engineer marks without a network become a claim, which is set against the act", async ({
  page,
  network,
  browser,
  baseURL,
}) => {
  await signIn(page, "engineer2@service.example.com");
  await page.getByText(REPAIR).first().click();
  await expect(page.getByRole("button", { name: "Отметить работы для рекламации" })).toBeVisible();
  await page.waitForLoadState("networkidle");
  await network.cut();
  await takePhoto(page, "Снять");
  await press(page, "Отметить работы для рекламации");
  await check(page, /Ремонт гидравлики$/)
    .last()
    .click();
  await check(page, "Фото 1").click();
  await page.getByLabel("Что выявили и какую работу отметили").fill(FOUND);
  await press(page, "Сохранить отметку");
  await expect(page.getByText("Отметка в очереди. Уйдёт после загрузки фото.")).toBeVisible();

  // The copy for the next start is written two seconds after a change at the latest.
  await page.waitForTimeout(2500);
  await page.reload();
  await expect(page.getByTestId("queued-WARRANTY_MARK")).toBeVisible();
  await press(page, "Отметить работы для рекламации");
  await expect(page.getByText("Отметка в очереди. Уйдёт после загрузки фото.")).toBeVisible();
  await demo.fault({ method: "POST", path: "/requests/*/commercial-warranty/field", lostAnswer: true });
  await network.back();
  await expect(page.getByText(/^Отметка сохранена для диспетчера · /)).toBeVisible({ timeout: 60_000 });
  await expect(check(page, "☑ Фото 1")).toBeChecked();
  const sent = async () =>
    (await demo.log()).map(({ what }) => what.split("/").pop()).filter((what) => /photos|field/.test(what!));
  await expect.poll(sent, { timeout: 30_000 }).toEqual(["photos", "field", "field"]);
  await expect(page.getByTestId("queued-WARRANTY_MARK")).toHaveCount(0);

  const path = new URL(page.url()).pathname;
  await handIn(await colleague("engineer2@service.example.com"), path.replace("request", "requests"));

  const office = await phoneOf(browser, baseURL, "dispatcher@service.example.com");
  await office.goto(path);
  await press(office, "Выделить гарантийные работы из заявки");
  await expect(office.getByText(/^Отметка инженера · Зуев /)).toBeVisible();
  await office.getByLabel("Отказавший узел").fill("Гидроцилиндр ковша");
  await office.getByRole("radio", { name: "Производственный дефект" }).click();
  await press(office, "Сохранить черновик рекламации");
  await expect(office.getByText("Укажите моточасы целым числом от 0 до 1 000 000")).toBeVisible();
  await office.getByLabel("Моточасы при отказе").fill("6431");
  await demo.fault({ method: "POST", path: "/requests/*/commercial-warranty", lostAnswer: true });
  await press(office, "Сохранить черновик рекламации");
  await demo.fault({ method: "POST", path: "/manufacturer-claims/*/sent", lostAnswer: true });
  await press(office, "Отправить производителю");
  await expect(office.getByText(/^Гарантийные работы по заявке /)).toBeVisible();
  await expect(office.getByText("Ремонт гидравлики · Включается при формировании акта")).toBeVisible();

  const service = await colleague("admin@service.example.com");
  await service(`${path.replace("request", "requests")}/close`);
  await office.clock.fastForward("00:31");
  await expect(office.getByText("Акт при отправке · не оформлен")).toBeVisible();
  await expect(office.getByText("Ремонт гидравлики · Строка вошла в коммерческий акт")).toBeVisible();
  await office.getByLabel("Комментарий к сверке").fill("Работа в акте, ждём завод");
  await demo.fault({ method: "POST", path: "/requests/*/commercial-warranty/act-review", lostAnswer: true });
  await press(office, "Подтвердить сверку");
  await expect(office.getByText(/^Последняя сверка · .* · Работа в акте, ждём завод$/)).toBeVisible();
  await expect(office.getByText("Сверьте коммерческий акт перед расчётами")).toHaveCount(0);
});
