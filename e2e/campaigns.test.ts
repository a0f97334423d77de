/*
 * Follows a factory's bulletin from its publication to the end of the campaign, with the fleet
 * checking its machine in between. Two browsers play factory and fleet, while repairs are moved
 * along through direct calls. The fleet's result is written offline, survives a reload and goes
 * out once the network is back, so the order of cutting, reloading and reconnecting matters. The
 * second test covers a result that the server refuses, and a correction written while the list is
 * still slow to load.
 */
import type { Page } from "@playwright/test";
import {
  answer,
  colleague,
  demo,
  expect,
  handIn,
  kept,
  phoneOf,
  reopen,
  signIn,
  takePhoto,
  test,
} from "./road";

/**
 * Takes the first match, because the same name can stand on the screen more than once. The exact
 * name keeps longer names that contain it out.
 */
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).first();
const RESULT = "/service-campaigns/*/machines/*/result";

test("a factory's bulletin reaches a fleet, which checks its machine without a network and has it repaired", async ({
  page,
  network,
  browser,
  baseURL,
}) => {
  const factory = await phoneOf(browser, baseURL, "dispatcher@factory.example.com");
  await button(factory, "Сервисные кампании").click();
  await button(factory, "Новый бюллетень").click();
  await factory.getByLabel("Название бюллетеня").fill("Шланги поворота");
  await factory.getByLabel("Марка").fill("Горан");
  await factory.getByLabel("Инструкция для проверки").fill("Осмотрите шланги у гидромотора поворота");
  // With a serial bound and no model the bulletin cannot be published. The bound is emptied again
  // before the model is filled in.
  await factory.getByLabel("Заводской номер от").fill("500");
  await expect(button(factory, "Опубликовать")).toBeDisabled();
  await factory.getByLabel("Заводской номер от").fill("");
  await factory.getByLabel("Модель").fill("ЭГ-380");
  await demo.fault({ method: "POST", path: "/service-campaigns", lostAnswer: true });
  await button(factory, "Опубликовать").click();
  // A count of one, not mere visibility: a publication repeated after the lost answer would put a
  // second bulletin in the list.
  await expect(factory.getByText("Шланги поворота")).toHaveCount(1);

  // Installed before the app loads, so that its timers run on the clock that the loop below moves
  // by hand.
  await page.clock.install();
  await signIn(page, "dispatcher@fleet.example.com");
  await button(page, "Сервисные кампании").click();
  await expect(page.getByText("Шланги поворота")).toBeVisible();
  // Must come before the cut: after the offline reload the campaign can only come from what the
  // device has stored.
  await kept(page, "Шланги поворота");
  await network.cut();
  await button(page, "Записать результат проверки").click();
  await page.getByRole("radio", { name: "Нужен ремонт" }).click();
  await page.getByLabel("Замер с единицей измерения").fill("3 мм");
  await takePhoto(page, "Из галереи");
  await button(page, "Сохранить результат").click();
  await expect(page.getByText("Результат ждёт отправки")).toBeVisible();
  // While one result waits to be sent, a second one for the machine cannot be started.
  await expect(button(page, "Записать результат проверки")).toBeDisabled();

  // The phone's battery is empty, and the app starts anew.
  await page.reload();
  await expect(page.getByText("Результат ждёт отправки")).toBeVisible();
  // Laid while the page is still offline, so that the first attempt after the reconnection meets
  // it.
  await demo.fault({ method: "PUT", path: RESULT, lostAnswer: true });
  await network.back();
  // In steps that leave a call the time to be answered.
  await expect(async () => {
    // Five seconds pass on the page's clock, while the two expectations wait up to one real second
    // each. If either fails, toPass runs another round.
    await page.clock.runFor(5000);
    await expect(page.getByText("Замер · 3 мм")).toBeVisible({ timeout: 1000 });
    await expect(page.getByText("Результат ждёт отправки")).toHaveCount(0, { timeout: 1000 });
  }).toPass();
  // One entry in the log even though the answer was lost: the result may not be counted twice.
  expect((await demo.log()).filter(({ what }) => what.endsWith("/result"))).toHaveLength(1);

  await button(page, "Выбрать существующий ремонт").click();
  await page.getByRole("radio", { name: /Замена уплотнений бортового редуктора/ }).click();
  await demo.fault({ method: "PUT", path: "/service-campaigns/*/machines/*/repair", lostAnswer: true });
  await button(page, "Связать ремонт").click();
  // The pattern is anchored at both ends, so the linked repair has to be a draft still. That is
  // why closeRepair comes next.
  const repair = page.getByRole("link", { name: /^Заявка на ремонт · .* · Черновик$/ });
  await expect(repair).toBeVisible();

  await closeRepair("Замена уплотнений бортового редуктора");
  await reopen(page);
  // Confirming the repair goes to the same path as the first check, hence the same pattern. The
  // measurement of 3 мм has to outlive it.
  await demo.fault({ method: "PUT", path: RESULT, lostAnswer: true });
  await button(page, "Подтвердить устранение дефекта").click();
  await expect(page.getByText("Исправлено").first()).toBeVisible();
  await expect(page.getByText("Замер · 3 мм")).toBeVisible();

  await button(factory, "Завершить кампанию").click();
  await expect(factory.getByRole("alertdialog")).toContainText("Открыть кампанию снова нельзя.");
  // Ending a campaign cannot be undone, so both ways out of the question are tried: first the one
  // that leaves it running.
  await answer(factory, "Оставить");
  await expect(factory.getByText("Кампания завершена")).toHaveCount(0);
  await button(factory, "Завершить кампанию").click();
  await answer(factory, "Завершить");
  await expect(factory.getByText("Кампания завершена")).toBeVisible();
});

/** The fleet's mechanic does a repair, and its dispatcher closes it. */
async function closeRepair(title: string): Promise<void> {
  const dispatcher = await colleague("dispatcher@fleet.example.com");
  // The first hit is taken, so the title has to lead the search to the intended repair.
  const { items } = await dispatcher(`/requests?search=${encodeURIComponent(title)}`, undefined, "GET");
  const path = `/requests/${items[0].id}`;
  const mechanic = await colleague("engineer@fleet.example.com");
  // The assignment needs the mechanic's id, which his own session supplies.
  const { id: engineerId } = await mechanic("/auth/me", undefined, "GET");
  await dispatcher(`${path}/assign`, { engineerId });
  // Each call is awaited before the next, since a request has to be accepted before the arrival
  // and handed in before it is closed.
  for (const step of ["accept", "arrive"]) await mechanic(`${path}/${step}`);
  await handIn(mechanic, path);
  await dispatcher(`${path}/close`);
}

test("a refused result stays until it is written anew", async ({ page }) => {
  await signIn(page, "dispatcher@fleet.example.com");
  await button(page, "Сервисные кампании").click();
  await demo.fault({
    method: "PUT",
    path: RESULT,
    code: "INVALID_TRANSITION",
    message: "Кампанию уже проверяют",
  });
  await button(page, "Записать результат проверки").click();
  await page.getByLabel("Комментарий").fill("Затянули заново");
  await button(page, "Сохранить результат").click();
  await expect(page.getByText("Результат не отправлен · Кампанию уже проверяют")).toBeVisible();
  await button(page, "Записать результат проверки").click();
  // The refused comment is back in the form, so only the outcome has to be chosen anew.
  await expect(page.getByLabel("Комментарий")).toHaveValue("Затянули заново");
  await page.getByRole("radio", { name: "Исправлено" }).click();
  // What the server has taken shows, however long the list takes.
  await demo.fault({ method: "GET", path: "/service-campaigns", delayMs: 30_000 });
  await button(page, "Сохранить результат").click();
  await expect(page.getByText("Исправлено", { exact: true })).toBeVisible();
  await expect(page.getByText(/^Результат не отправлен\s· /)).toHaveCount(0);

  // Whoever corrects it before the list was read anew corrects his own.
  await button(page, "Записать результат проверки").click();
  await page.getByLabel("Комментарий").fill("Затянули заново, краска цела");
  await button(page, "Сохранить результат").click();
  // The browser lets one read of the list wait for the other.
  await expect(page.getByText("Затянули заново, краска цела")).toBeVisible({ timeout: 40_000 });
  await expect(page.getByText("Результат ждёт отправки")).toHaveCount(0);
  await expect(page.getByText(/^Результат не отправлен\s· /)).toHaveCount(0);
  // Three presses but two entries: the refused attempt leaves none in the log.
  expect((await demo.log()).filter(({ what }) => what.endsWith("/result"))).toHaveLength(2);
});
