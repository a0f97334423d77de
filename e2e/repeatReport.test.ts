/*
 * Walks a fleet dispatcher through the report on repeated repairs: an inquiry is assigned, closed
 * with a decision, and followed by a check whose result is written down. All of it happens on one
 * page, where each saved step brings up the button for the next.
 */
import { demo, expect, signIn, test } from "./road";

test("a repair that did not hold gets somebody who finds out why", async ({ page }) => {
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  await signIn(page, "dispatcher@fleet.example.com");
  await press("Отчёт по повторным ремонтам");
  await expect(page.getByText("Повторных ремонтов · 1")).toBeVisible();
  await press("Назначить разбор");
  await page.getByRole("radio", { name: /Барсуков/ }).click();
  await page.getByLabel("Срок разбора").fill("01.02.2027");
  await page.getByLabel("Что нужно разобрать").fill("Почему машину снова уводит");
  // The task is saved but its answer is lost, and the row must still show who has it and until
  // when.
  await demo.fault({ method: "PUT", path: "/requests/repeat-report/*/task", lostAnswer: true });
  await press("Сохранить разбор");
  // `\s` also matches a no-break space, and `.*` takes the rest of the name after «Барсуков».
  await expect(page.getByText(/^Разбор\s· Барсуков.*\s· до 01\.02\.2027$/)).toBeVisible();
  await press("Завершить разбор");
  await page.getByLabel("Итоговое решение").fill("Менять гидромотор вместе с тормозом");
  await press("Сохранить разбор");
  await expect(page.getByText("Решение · Менять гидромотор вместе с тормозом")).toBeVisible();
  await press("Назначить проверку результата");
  await page.getByLabel("Срок проверки").fill("01.03.2027");
  await page.getByLabel("Что проверить").fill("Идёт ли машина прямо");
  await press("Сохранить проверку");
  await press("Записать результат проверки");
  await page.getByRole("radio", { name: "Решение помогло" }).click();
  await page.getByLabel("Что показала проверка").fill("Идёт прямо");
  // The same button saved the assignment of the check above; here it saves the result.
  await press("Сохранить проверку");
  await expect(page.getByText("Идёт прямо", { exact: true })).toBeVisible();
});
