/*
 * Walks a deal document through its life in the register: put in a package, handed over, returned
 * with a note, handed over again, accepted. One signed-in user plays both sides. The first handoff
 * and the return each run with their answer lost, so the screen has to show the right state all
 * the same, and the request log at the end proves that no step was done twice.
 */
import { answer, demo, expect, press, signIn, test } from "./road";

test("documents are handed over, one is returned with a note, handed over again and accepted", async ({
  page,
}) => {
  const mark = async () => {
    await press(page, "Отметить передачу");
    await answer(page, "Отметить");
  };
  await signIn(page, "admin@service.example.com");
  await press(page, "Реестр документов");
  await page
    .getByRole("button", { name: /^Добавить в пакет/ })
    .first()
    .click();
  await demo.fault({ method: "POST", path: "/deal-register/handoff", lostAnswer: true });
  await mark();
  await expect(page.getByText("Отмечено документов · 1")).toBeVisible();

  await press(page, "Вернуть с замечанием");
  await page.getByLabel("Причина возврата").fill("Нет печати");
  await demo.fault({ method: "POST", path: "/deal-register/review", lostAnswer: true });
  await press(page, "Вернуть документ");
  await expect(page.getByText("Возвращено бухгалтерией")).toBeVisible();
  await expect(page.getByText("Нет печати")).toBeVisible();
  await expect(page.getByLabel("Причина возврата")).toHaveCount(0);

  await mark();
  await press(page, "Принять переданные документы");
  await expect(page.getByText("Принято бухгалтерией")).toBeVisible();
  // Four is one entry each for handoff, return, second handoff and acceptance. A step sent again
  // after its lost answer and carried out twice would make it five.
  const done = (await demo.log()).map(({ what }) => what);
  expect(done.filter((what) => what.startsWith("POST /deal-register"))).toHaveLength(4);
});
