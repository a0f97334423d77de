import { expect, signIn, test } from "./road";

const DISPATCHER = "dispatcher@service.example.com";

test("a dispatcher finds the stopped machine's request and sends the engineer whom the server suggests", async ({
  page,
}) => {
  await signIn(page, DISPATCHER);
  await page.getByTestId("home-search").click();
  await page.getByLabel("Что найти").fill("э-1");
  await page.getByRole("link", { name: /Порван рукав высокого давления/ }).click();

  await page.getByRole("button", { name: "Назначить инженера" }).click();
  const best = page.getByRole("radio", { name: /Орлов/ });
  await expect(best).toContainText("подходит лучше · Аттестован Горан");

  // The site has begun to ask for a permit that he lacks. He goes all the same.
  await page.getByLabel("Требования к допускам").fill("Стропальщик");
  const assign = page.getByRole("button", { name: "Назначить", exact: true });
  await best.click();
  await expect(assign).toBeDisabled();
  await page.getByRole("button", { name: "Сохранить требования" }).click();
  await expect(best).toContainText("⚠ Нет допуска «Стропальщик»");

  await page.getByLabel(/^Плановый срок/).fill("31.12.2099 25:00");
  await expect(page.getByText("Формат: 31.12.2027 или 31.12.2027 10:00")).toBeVisible();
  await page.getByLabel(/^Плановый срок/).fill("31.12.2099 10:00");
  await assign.click();
  await expect(page.getByText(/назначена: Орлов Игорь Викторович получит уведомление/)).toBeVisible();
  await page.getByRole("button", { name: "OK" }).click();
  await expect(page.getByText("31.12.2099, 10:00").first()).toBeVisible();
});

test("a view of his own greets a dispatcher after a restart", async ({ page }) => {
  await signIn(page, DISPATCHER);
  await page.getByRole("button", { name: "Подборки заявок" }).click();
  await page.getByLabel("Название").fill("Новые краны");
  await page.getByLabel("Номер или текст заявки").fill("К-07");
  await page.getByRole("checkbox", { name: "Черновик" }).click();
  await page.getByRole("button", { name: "Сохранить подборку" }).click();
  await page.getByRole("button", { name: "Закрепить подборку" }).click();
  await expect(page.getByRole("button", { name: "Открепить подборку" })).toBeVisible();

  await page.goto("/");
  await expect(page.getByRole("heading", { name: "Новые краны" })).toBeVisible();
  await expect(page.getByText("Проверить тормоз лебёдки")).toBeVisible();
  await expect(page.getByText("Порван рукав высокого давления")).toBeHidden();
  await page.getByRole("button", { name: "Показать обычный список" }).click();
  await expect(page.getByText("Порван рукав высокого давления")).toBeVisible();
});
