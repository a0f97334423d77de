/*
 * Takes warranty claims through the browser from the draft to the factory's decision, with direct
 * calls standing in for the people on the other side. The tests look at the preview before
 * sending, a request for more data, drafts that are reopened, and a letter entered by hand. Since
 * the page does not learn of the factory's moves by itself here, it is reopened or loaded anew
 * after them. Some calls lose their answer, and the claim must still end up in the state that the
 * server holds.
 */
import { answer, colleague, demo, expect, press, reopen, signIn, test } from "./road";

test.describe.configure({ timeout: 180_000 });

test("a fleet looks at its claim with the factory's eyes, and sends it once", async ({ page }) => {
  await signIn(page, "dispatcher@fleet.example.com");
  await press(page, "+ Новая заявка");
  await page.getByRole("radio", { name: /БЛ-201/ }).click();
  await page.getByRole("radio", { name: /южный борт/ }).click();
  await press(page, "Дальше");
  await page.getByLabel("Опишите неисправность или работы").fill("Стрела опускается сама");
  await page.getByRole("radio", { name: "Рекламация" }).click();
  // Saving for the preview sends nothing to the factory: the claim that it would see is still
  // marked as a draft.
  await press(page, "Сохранить для предпросмотра");

  await press(page, "Что видит производитель");
  await expect(page.getByText("Завод «Горан» · Черновик")).toBeVisible();
  // Missing photos are pointed out but do not hold the claim back, as it is sent without one.
  await expect(page.getByText("Фото неисправности пока не загружены.")).toBeVisible();
  await demo.fault({ method: "POST", path: "/requests/*/manufacturer-claim/route", lostAnswer: true });
  await press(page, "Проверить получателя и отправить");
  await answer(page);
  await expect(page.getByText(/^Ждём ответ от «Завод «Горан»» до/)).toBeVisible();
});

test("a repair under warranty closes once the factory has asked, heard and accepted", async ({ page }) => {
  const factory = await colleague("dispatcher@factory.example.com");
  const service = await colleague("admin@service.example.com");
  // Before the sign-in, so that the app starts with the test's clock in place.
  await page.clock.install();
  await signIn(page, "dispatcher@service.example.com");
  await page.getByRole("button", { name: /^Приёмка работ · / }).click();
  await page.getByRole("link", { name: /Гудит гидронасос экскаватора/ }).click();
  // The request cannot be closed yet. The claim has to be made, sent and accepted first, which
  // sets the order of everything below.
  await expect(page.getByText("Гарантийную заявку закрывают после рекламации производителю")).toBeVisible();
  await press(page, "Подать рекламацию");
  // The last two digits are changed to 40 further down, when the factory asks for the serial
  // number.
  await page.getByLabel("Серийный номер машины").fill("ГР-380-2204");
  await press(page, "Сохранить");
  await answer(page);

  await demo.fault({ method: "POST", path: "/manufacturer-claims/*/sent", lostAnswer: true });
  await press(page, "Отправить производителю");
  await answer(page);
  await expect(page.getByText(/^Ответ производителя\s— до /)).toBeVisible();

  const claims: { id: string; fields: { failedUnit: string } }[] = await service(
    "/manufacturer-claims",
    {},
    "GET",
  );
  // The form was given only a serial number, so the failed unit must have been filled in by the
  // app for this search to succeed.
  const { id } = claims.find(({ fields }) => fields.failedUnit === "Гидронасос")!;
  const decide = (decision: object) => factory(`/incoming-claims/${id}/decide`, decision);
  // The text is empty because the requested item itself says what is missing.
  await decide({ decision: "INFO_REQUESTED", text: "", requestedItems: ["SERIAL"] });
  await reopen(page);
  await press(page, "Ответить на запрос");
  await page.getByLabel("Уточнённый заводской номер").fill("ГР-380-2240");
  await page.getByLabel("Ответ и запрошенные данные").fill("Номер с шильдика на раме");
  // The reply arrives, though neither its answer nor a first look at the claim comes back.
  await demo.fault({ method: "POST", path: "/manufacturer-claims/*/reply", lostAnswer: true });
  // Two faults together: the reply's answer is lost, and the read that could settle the matter
  // fails as well. Only then does the app have to admit that it does not know.
  await demo.fault({ method: "GET", path: "/requests/*/manufacturer-claim", lostRequest: true });
  await press(page, "Сохранить");
  await expect(
    page.getByText("Дошло ли, пока неизвестно. Не закрывайте приложение: оно скажет, если нужно повторить"),
  ).toBeVisible();
  // Dismisses the notice of the unknown outcome. The next one carries the new deadline, which
  // shows that the reply was found on the server.
  await answer(page);
  await expect(page.getByText(/^Срок ответа\s— до /)).toBeVisible();
  await answer(page);
  // The claim keeps both numbers side by side, so the correction does not wipe out what was first
  // sent.
  await expect(page.getByText("Заводской номер · ГР-380-2204 → ГР-380-2240")).toBeVisible();

  const compensations = [{ kind: "MONEY", description: "Насос и работы", amount: 96_000 }];
  await decide({ decision: "ACCEPTED", text: "Заводской дефект распределителя", compensations });
  await reopen(page);
  await expect(page.getByText("Принята производителем")).toBeVisible();
  await press(page, "Принять и закрыть");
  // Zero is accepted as a price, and the act can be formed with it.
  await page.getByLabel("Цена за ед., ₽").fill("0");
  await press(page, "Закрыть и сформировать акт");
  await answer(page, "Закрыть");
  await answer(page, "Готово");
  await expect(page.getByText("Заявка закрыта и принята")).toBeVisible();
});

test("a draft comes back as it was saved, and a removed unit can go to the factory while its claim stands", async ({
  page,
}) => {
  await page.clock.install();
  await signIn(page, "dispatcher@service.example.com");
  await page.getByRole("button", { name: /^Приёмка работ · / }).click();
  await page.getByRole("link", { name: /Гудит гидронасос экскаватора/ }).click();
  await press(page, "Подать рекламацию");
  await page.getByLabel("Серийный номер машины").fill("ГР-380-2204");
  await page.getByLabel("Номер детали").fill("ГН-310-М");
  await press(page, "Сохранить");
  await answer(page);
  await press(page, "Изменить");
  await expect(page.getByLabel("Серийный номер машины")).toHaveValue("ГР-380-2204");
  await expect(page.getByLabel("Номер детали")).toHaveValue("ГН-310-М");
  await press(page, "Назад");
  // Waits until the form's address is gone, so that the checks below look at the request and not
  // at the form.
  await expect(page).not.toHaveURL(/claim/);

  // A locator is looked up anew at each use, so this one serves three moments: absent for a draft,
  // present once the claim is sent, absent again after the withdrawal.
  const giveBack = page.getByRole("button", { name: "Оформить возврат заводу" });
  await expect(giveBack).toHaveCount(0);
  await press(page, "Отправить производителю");
  await answer(page);
  await expect(giveBack).toBeVisible();
  await press(page, "Отозвать");
  await page.getByLabel("Причина").fill("Насос работал без масла");
  await press(page, "Отозвать");
  await answer(page);
  await expect(giveBack).toHaveCount(0);
});

test("a factory's questions about two works each get an answer of their own", async ({ page }) => {
  const service = await colleague("dispatcher@service.example.com");
  const factory = await colleague("dispatcher@factory.example.com");
  const claims: { id: string; number: string; requestId: string }[] = await service(
    "/manufacturer-claims",
    undefined,
    "GET",
  );
  const { id, requestId } = claims.find(({ number }) => number === "307-Р")!;
  const { commercialWork, commercialDecisionVersion } = await factory(
    `/incoming-claims/${id}`,
    undefined,
    "GET",
  );
  const notes = ["Пришлите фото уплотнения", "Назовите партию"];
  // One call asks about both rows: the first note goes to row 0, the second to row 1. The claim
  // must therefore have at least two rows, and the version ties the call to the state just read.
  await factory(`/incoming-claims/${id}/commercial-rows`, {
    version: commercialDecisionVersion,
    rows: notes.map((note, index) => ({
      rowId: commercialWork.rows[index].id,
      decision: "INFO_REQUESTED",
      note,
    })),
  });

  await signIn(page, "dispatcher@service.example.com");
  const reply = async (question: string, told: string | RegExp) => {
    // Both rounds open the same address. Which question the form puts depends on what is still
    // unanswered, so the replies must follow the order of the notes.
    await page.goto(`/request/${requestId}/claim-action?kind=reply`);
    await expect(page.getByText(question, { exact: true })).toBeVisible();
    await page.getByLabel("Ответ и запрошенные данные").fill(`Ответ: ${question}`);
    await press(page, "Сохранить");
    await expect(page.getByRole("alertdialog")).toContainText(told);
    await answer(page);
  };
  // One question remains after this reply, so no deadline is given yet; the second reply brings
  // it.
  await reply(notes[0]!, "Есть другие открытые вопросы");
  await reply(notes[1]!, /Срок ответа\s— до/);
});

test("what the server misses in a maker's letter comes into sight", async ({ page }) => {
  const service = await colleague("dispatcher@service.example.com");
  const claims: { number: string; requestId: string }[] = await service("/manufacturer-claims", {}, "GET");
  const { requestId } = claims.find(({ number }) => number === "302-Р")!;
  // A small screen matters here: on a tall one the field could be in sight without any scrolling.
  await page.setViewportSize({ width: 360, height: 640 });
  await signIn(page, "dispatcher@service.example.com");
  await page.goto(`/request/${requestId}/claim-action?kind=answer`);
  await page.getByLabel("Решение и обоснование из письма").fill("Признан производственный дефект");
  await press(page, "Сохранить");
  // An element below the fold already counts as visible, so the check asks for the viewport
  // instead.
  await expect(page.getByLabel("Что компенсируют")).toBeInViewport();
});
