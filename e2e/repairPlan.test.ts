/*
 * Walks three roads over the request screen: two dispatchers who save a forecast of the same
 * repair, a pass that is made as a PDF, and a diagnosis with its confirmed cause. Each road signs
 * in, opens a request by its title and works through visible labels, while `demo.fault` and
 * `network` spoil one exchange at a time. A fault must be set before the press that is to meet it.
 * The first road keeps its two users in separate browser contexts, since one context would share a
 * session between them.
 */
import type { Page } from "@playwright/test";
import { answer, demo, expect, signIn, test } from "./road";

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const nextStep = (page: Page) => page.getByRole("textbox", { name: "Следующий шаг" });

test("two dispatchers change one forecast: the later one sees the other's before his goes out", async ({
  page,
  browser,
  baseURL,
}) => {
  const other = await browser.newContext({ baseURL });
  const colleague = await other.newPage();
  for (const [who, email] of [
    [page, "dispatcher@service.example.com"],
    [colleague, "admin@service.example.com"],
  ] as const) {
    await signIn(who, email);
    await who.getByText("Не поднимает стрелу крана").first().click();
    // Both forms are open before either is saved. Were the first dispatcher's form opened after
    // the colleague's save, it would start from the new forecast and there would be no conflict to
    // show.
    await button(who, "Обновить прогноз").click();
  }
  await nextStep(colleague).fill("Забрать распределитель со склада");
  await button(colleague, "Сохранить прогноз").click();
  await expect(button(colleague, "Обновить прогноз")).toBeVisible();
  await expect(colleague.getByRole("heading", { name: "Прогноз готовности ремонта" })).toBeInViewport();
  await other.close();

  await nextStep(page).fill("Поставить распределитель");
  await button(page, "Сохранить прогноз").click();
  await expect(page.getByText("Прогноз уже изменили. Проверьте новый и повторите")).toBeVisible();
  await expect(page.getByText("Поставщик · Забрать распределитель со склада")).toBeVisible();
  // The field is not filled again between the two presses, so this one also proves that the
  // refused save left his text in the form. The colleague's step is on the screen by then, and the
  // second save replaces it.
  await button(page, "Сохранить прогноз").click();
  await expect(page.getByText("Поставщик · Поставить распределитель")).toBeVisible();
});

test("a pass is asked for as a file, once there is a network", async ({ page, network }) => {
  await signIn(page, "dispatcher@service.example.com");
  await page.getByText("Течёт гидроцилиндр стрелы").first().click();
  // The read of the pass data fails first, which brings up «Повторить»; that press reads again and
  // gets through.
  await demo.fault({ path: "/pass-data", code: "NOT_FOUND" });
  await button(page, "Заявка на пропуск").click();
  await button(page, "Повторить").click();
  await page.getByRole("checkbox", { name: /Орлов/ }).click();
  // One checkbox pressed is not enough for the PDF. The press below, after the second checkbox,
  // waits until the button is enabled.
  await expect(button(page, "PDF")).toBeDisabled();
  await page.getByRole("checkbox", { name: /Зуев/ }).click();
  await network.cut();
  await button(page, "PDF").click();
  await expect(page.getByText("Заявка на пропуск не сформирована")).toBeVisible();
  await answer(page);
  await network.back();
  // The server has made one, and nobody has it.
  await demo.fault({ path: "/requests/*/pass-request", lostAnswer: true });
  // The wait is set before the press, or a quick answer would be missed. The pattern allows no
  // slash after the id: `/requests/7` matches, while `/requests/7/pass-request` does not, so this
  // is the phone reading the request again after the lost answer.
  const read = page.waitForResponse(/\/requests\/[^/]+$/);
  await button(page, "PDF").click();
  await answer(page);
  expect((await (await read).json()).passIssuedAt).not.toBeNull();
  await expect(page.getByText(/^Подать до/)).toBeVisible();
  const download = page.waitForEvent("download");
  await button(page, "PDF").click();
  expect((await download).suggestedFilename()).toBe("Пропуск_KV-1999.pdf");
  await expect(page.getByText(/^Заявка на пропуск выгружена/)).toBeVisible();
});

test("a diagnosis outlasts a colleague's change, and its cause is confirmed", async ({ page }) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByText("Греется двигатель бульдозера").first().click();
  await button(page, "Указать данные диагностики").click();
  await page.getByLabel("Узел").fill("Радиатор");
  await page.getByLabel("Код ошибки").fill("spn 110 / fmi 3");
  await demo.fault({ path: "/requests/*/diagnostics", stale: true });
  await button(page, "Сохранить диагностику").click();
  // The code was typed as «spn 110 / fmi 3» and is shown in capitals without its spaces, even
  // though the save first met a stale record.
  await expect(page.getByText("Код ошибки · SPN110/FMI3")).toBeVisible();
  // Nobody but himself has changed it since.
  await button(page, "Указать данные диагностики").click();
  await page.getByLabel("Симптом").fill(" Перегрев в гору ");
  await button(page, "Сохранить диагностику").click();
  await expect(page.getByText("Симптом · Перегрев в гору")).toBeVisible();

  await button(page, "Записать подтверждённую причину").click();
  await page.getByLabel("Что проверили").fill("Радиатор под давлением");
  // A bare «да» is refused as a cause. The other two fields are not filled again afterwards, so
  // the refusal has to leave them as they were.
  await page.getByLabel("Подтверждённая причина").fill("да");
  await page.getByLabel("Что помогло").fill("Промывка");
  await button(page, "Подтвердить причину").click();
  await expect(page.getByText("Укажите подтверждённую причину")).toBeVisible();
  await page.getByLabel("Подтверждённая причина").fill("Забиты соты");
  await button(page, "Подтвердить причину").click();
  await expect(page.getByText("Подтверждённая причина · Забиты соты")).toBeVisible();
});
