/*
 * Takes a fleet dispatcher through the list of decisions waiting for him, from setting a deadline
 * and a deputy to deciding on an estimate, extra work, finished works and spare parts. Two
 * decisions are first brought about by server calls, as the engineer and as the contractor. Each
 * entry leads to the card where the decision is taken, and going back must show the list without
 * it. The chosen filter has to survive that trip, so the order of the steps matters.
 */
import { answer, colleague, demo, expect, handIn, press, signIn, test } from "./road";

test("what waits for a decision gets a day and a deputy, and leads to the card where it is taken", async ({
  page,
}) => {
  const engineer = await colleague("engineer@fleet.example.com");
  const own = await engineer("/requests?pageSize=100", undefined, "GET");
  const brake = own.items.find(({ title }: { title: string }) => title === "Не держит стояночный тормоз");
  await engineer(`/requests/${brake.id}/arrive`);
  await handIn(engineer, `/requests/${brake.id}`);
  const asContractor = await colleague("dispatcher@service.example.com");
  const { items } = await asContractor("/requests?pageSize=100", undefined, "GET");
  const { id } = items.find(({ title }: { title: string }) => title === "Не держит давление гидросистема");
  // 4 hours at 2500 make 10 000, and 22 percent VAT brings it to 12 200. The list is later checked
  // for a sum that begins with 12.
  const lines = [{ kind: "WORK", name: "Замена насоса", hours: 4, rate: 2500 }];
  await asContractor(`/requests/${id}/estimates`, { lines, vatRate: 22 });

  await signIn(page, "dispatcher@fleet.example.com");
  // The fault strikes one load, so the retry succeeds without anything being reset.
  await demo.fault({ method: "GET", path: "/approvals", status: 400 });
  await press(page, "Ждёт моего решения");
  await expect(page.getByText("Не удалось загрузить. Проверьте связь")).toBeVisible();
  await press(page, "Повторить загрузку");
  await page.getByRole("radio", { name: "Смета" }).click();
  await expect(page.getByText(/Начало ремонта\s· 12/)).toBeVisible();

  await press(page, "Срок и замещение");
  // The digits make 31 February, a day that does not exist, and the form must say so instead of
  // shifting it into March.
  await page.getByLabel("Согласовать до").fill("20270231");
  await expect(page.getByText("Проверьте даты согласования и замещения")).toBeVisible();
  await page.getByLabel("Согласовать до").fill("20270228");
  // A look at other decisions takes nothing away that was typed; on an empty screen the filters stay small.
  await page.getByRole("radio", { name: "Редакции актов" }).click();
  await expect(page.getByText("В этой выборке решений нет")).toBeVisible();
  const filter = page.getByRole("radio", { name: "Смета" });
  expect((await filter.boundingBox())?.height).toBeLessThan(60);
  await filter.click();
  await press(page, "Выбрать замещающего");
  await press(page, "Воронина Елена Денисовна");
  await page.getByLabel("Начало замещения").fill("20270220");
  await page.getByLabel("Последний день замещения").fill("20270228");
  // The term is saved although the answer is lost, and the screen must still end up showing it.
  await demo.fault({ method: "PUT", path: "/approvals/*/*/schedule", lostAnswer: true });
  await press(page, "Сохранить срок");
  await expect(page.getByText("Согласовать до · 2027-02-28")).toBeVisible();
  await expect(page.getByText("Воронина Елена Денисовна · 2027-02-20 — 2027-02-28")).toBeVisible();

  await page.getByText(/^Смета\s· /).click();
  await press(page, "Согласовать");
  await answer(page);
  await expect(page.getByText(/Согласована/).first()).toBeVisible();
  await page.goBack();
  // The estimate filter is still on, and its one entry has been decided, so the list is empty
  // until all kinds are chosen.
  await expect(page.getByText("В этой выборке решений нет")).toBeVisible();

  await page.getByRole("radio", { name: "Все" }).click();
  await page.getByText(/^Допработы\s· /).click();
  await press(page, "Согласовать");
  await expect(page.getByText(/^Согласовано\s— /)).toBeVisible();
  await page.goBack();
  await page.getByText(/^Приёмка работ\s· /).click();
  await press(page, "Принять и закрыть");
  await press(page, "Закрыть и сформировать акт");
  await answer(page, "Закрыть");
  await answer(page, "Готово");
  await expect(page.getByText("Заявка закрыта и принята")).toBeVisible();
  await page.goBack();
  await expect(page.getByText(/^Приёмка работ\s· /)).toHaveCount(0);

  await page.getByText(/^Запчасти\s· /).click();
  await press(page, "Утвердить");
  await answer(page, "Утвердить");
  await answer(page);
  await expect(page.getByText("Не оплачено")).toBeVisible();
  await page.goBack();
  // With all kinds shown, an empty list means that the four decisions are gone and none came back.
  await expect(page.getByText("В этой выборке решений нет")).toBeVisible();
});
