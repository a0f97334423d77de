/*
 * Takes a dispatcher's questions to the operator and back: asked, answered with a photo, returned
 * once, answered again and accepted. Each side has a browser context of its own, so their sessions
 * stay apart. The dispatcher's page learns of answers when its clock is moved on, the operator's
 * when it is reloaded. The second test only checks that a freshly asked question is in sight.
 */
import type { Page } from "@playwright/test";
import { demo, expect, signIn, test } from "./road";

/**
 * Without first or last, a click on an ambiguous name fails; callers choose where two buttons
 * share one.
 */
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

test("a question is asked with a photo, answered on the card, returned once and closed", async ({
  page,
  browser,
  baseURL,
}) => {
  await page.clock.install();
  await signIn(page, "dispatcher@fleet.example.com");
  await page.getByText("Стук в заднем мосту").first().click();
  await button(page, "Задать вопрос").click();
  await button(page, "Подставить вопросы по типу заявки").click();
  await button(page, "Убрать вопрос").first().click();
  // The same line twice removes two questions, because the next one moves up to first place. The
  // one filled in below is then number 1.
  await button(page, "Убрать вопрос").first().click();
  await page.getByLabel("Вопрос шаблона 1").fill("Снимите место стука");
  // A day that does not exist keeps the button disabled.
  await page.getByLabel("Ответ до").fill("31.02.2027");
  await expect(button(page, "Отправить вопросы")).toBeDisabled();
  await page.getByLabel("Ответ до").fill("01.03.2027");
  await demo.fault({ method: "POST", path: "/requests/*/clarifications", lostAnswer: true });
  await button(page, "Отправить вопросы").click();
  await expect(page.getByText("Нужно фото")).toHaveCount(1);
  await expect(page.getByLabel("Вопрос шаблона 1")).toHaveCount(0);
  // Only a date was typed, yet the deadline carries an hour. The 0 in the pattern is the first
  // digit of 01.
  await expect(page.getByText(/^Ответ до 0/)).toContainText("18:00");
  const address = new URL(page.url()).pathname;

  const operator = await (await browser.newContext({ baseURL })).newPage();
  await signIn(operator, "operator@fleet.example.com");
  await operator.goto(address);
  const answer = async (text: string) => {
    await button(operator, "Ответить").click();
    await operator.getByLabel("Ответ на вопрос").fill(text);
    // The text alone is not enough, as this question asks for a photo.
    await expect(button(operator, "Отправить ответ")).toBeDisabled();
    // The wait starts before the click; the chooser's event could otherwise pass unnoticed.
    const chooser = operator.waitForEvent("filechooser");
    await operator.getByTestId("picked-photos-library").click();
    await (await chooser).setFiles("assets/icon.png");
    await demo.fault({ method: "PATCH", path: "/requests/*/clarifications/*/answer", lostAnswer: true });
    await button(operator, "Отправить ответ").click();
    await expect(operator.getByLabel("Ответ на вопрос")).toHaveCount(0);
    await expect(operator.getByRole("img", { name: "Фото к ответу" })).toBeVisible();
  };
  await answer("Стучит слева");

  // Thirty-one seconds are enough for the page to read the thread again, without waiting for them
  // in real time.
  await page.clock.fastForward("00:31");
  await expect(page.getByText("Стучит слева")).toBeVisible();
  await button(page, "Нужно уточнить").click();
  await page.getByLabel("Что нужно уточнить").fill("Снимите ближе");
  // The thread is read anew while the remark is being written.
  await page.clock.fastForward("00:31");
  await demo.fault({ method: "POST", path: "/requests/*/clarifications/*/return", lostAnswer: true });
  // The remark has to survive the refresh that came while it was being written: it is sent without
  // being typed again.
  await button(page, "Вернуть на уточнение").click();
  await expect(page.getByText("Замечание диспетчера: Снимите ближе")).toBeVisible();

  // The clock moved above belongs to the dispatcher's context, so the operator's page is reloaded
  // to get the remark.
  await operator.reload();
  await answer("Снял ближе");
  await page.clock.fastForward("00:31");
  await demo.fault({ method: "POST", path: "/requests/*/clarifications/*/review", lostAnswer: true });
  await button(page, "Принять ответ").click();
  await expect(page.getByText("Все уточнения приняты. Можно назначать инженера.")).toBeVisible();
});

test("who asks near the top of the screen sees his question", async ({ page }) => {
  await signIn(page, "dispatcher@fleet.example.com");
  await page.getByText("Стук в заднем мосту").first().click();
  for (const question of ["Когда стучит", "Давно ли стучит"]) {
    await button(page, "Задать вопрос").evaluate((found) => found.scrollIntoView({ block: "start" }));
    await button(page, "Задать вопрос").click();
    await page.getByLabel("Вопрос заказчику").fill(question);
    // The open form's own button has the same name as the one that opened it, and comes last.
    await button(page, "Задать вопрос")
      .last()
      .evaluate((found) => found.scrollIntoView({ block: "start" }));
    await button(page, "Задать вопрос").last().click();
    await expect(page.getByText(question)).toBeInViewport();
  }
});
