/*
 * Plays through the office side of the app in a browser: own details and profile, a customer's
 * cards and links, an engineer's permit, the time zone. Each test signs in by itself and finds its
 * way by the Russian labels, so a changed label breaks the step that looks for it. Faults asked of
 * demo stand before the press whose request they are to meet. Results are checked on the screen,
 * and copied links are read from the clipboard.
 */
import { answer, demo, expect, press, signIn, test } from "./road";

test("who works alone fills in requisites and profile, and is done with the first steps", async ({
  page,
}) => {
  await signIn(page, "owner@solo.example.com");
  // A locator is looked up anew at each use, so this one serves for the click now and, after the
  // return at the end, for proving that the button is gone.
  const steps = page.getByRole("button", { name: /^Первые шаги/ });
  await steps.click();
  await page.getByRole("link", { name: /Заполните реквизиты/ }).click();
  await page.getByRole("radio", { name: "ИП" }).click();
  await page.getByLabel("ИНН").fill("500100732259");
  await page.getByLabel("Юридический адрес — в шапке акта").fill("Самара, Полевая, 5");
  await page.getByLabel("Телефон").fill("+7 900 555-44-33");
  // The last digit checks the other fourteen: 30450011600015 divided by 13 leaves 7, so a number
  // ending in 8 is refused, and the one ending in 7, filled in further down, is accepted.
  await page.getByLabel("ОГРНИП").fill("304500116000158");
  await press(page, "Сохранить");
  await expect(page.getByText("Не сходится контрольная цифра — проверьте номер по выписке")).toBeInViewport();
  await page.getByLabel("ОГРНИП").fill("304500116000157");
  await press(page, "Сохранить");
  await answer(page);

  await page.getByRole("link", { name: /Заполните профиль исполнителя/ }).click();
  for (const [label, tag] of [
    ["Марки техники", "Komatsu"],
    ["Виды техники", "Бульдозер"],
    ["Города выезда", "Самара"],
  ]) {
    await page.getByLabel(label!, { exact: true }).fill(tag!);
    // The last one goes out as it stands in the field.
    if (tag !== "Самара") await page.getByLabel(label!, { exact: true }).press("Enter");
  }
  await page.getByRole("radio", { name: "Показывать", exact: true }).click();
  await press(page, "Сохранить");
  await answer(page);
  // It has become a tag, and the next one does not take its place.
  await page.getByLabel("Города выезда", { exact: true }).fill("Клин");
  await press(page, "Сохранить");
  await answer(page);
  for (const city of ["Самара", "Клин"]) await expect(page.getByLabel(`Убрать «${city}»`)).toBeVisible();
  await expect(page.getByLabel("Города выезда", { exact: true })).toHaveValue("");
  await page.goBack();
  // Nothing is left to set up.
  await expect(steps).toHaveCount(0);
});

test("a service invites a customer, merges his two cards, and gives him a link that it withdraws", async ({
  page,
  context,
}) => {
  await context.grantPermissions(["clipboard-read", "clipboard-write"]);
  const copied = () => page.evaluate(() => navigator.clipboard.readText());
  await signIn(page, "dispatcher@service.example.com");
  await page.getByTestId("tab-clients").click();
  await press(page, "Новый клиент");
  await page.getByRole("radio", { name: "Организация" }).click();
  await page.getByLabel("Название организации").fill("Нерудпром (дубль)");
  await page.getByLabel("Телефон").fill("8 900 555 44 33");
  await page.getByLabel("КПП").fill("690001001");
  await page.getByLabel("ИНН").fill("6900000011");
  await press(page, "Сохранить клиента");
  const notice = page.getByText("Найдены действующие карточки с таким номером");
  // Two more presses follow the one above, and the notice has to come back into view each time.
  // Focus on another field and the scroll to the type of client lead away from it first, since a
  // notice that had merely stayed on screen would prove nothing. The strings only name the rounds.
  for (const _ of ["the first press", "the second one"]) {
    await expect(notice).toBeInViewport();
    await page.getByLabel("Адрес").focus();
    await page.getByRole("radio", { name: "Организация" }).scrollIntoViewIfNeeded();
    await press(page, "Сохранить клиента");
  }
  await expect(notice).toBeInViewport();
  await press(page, "Создать отдельную карточку");
  await press(page, "Сохранить клиента");
  await page.getByRole("button", { name: "Карточка клиента: ООО «Нерудпром Север»" }).click();

  await press(page, "Найти дубли карточки");
  await press(page, "Посмотреть перенос · Нерудпром (дубль)");
  // The answer to the merge is set to get lost, and the screen still has to end in the archive
  // notice instead of an error.
  await demo.fault({ method: "POST", path: "/catalog-dedup/clients/*/merge", lostAnswer: true });
  await press(page, "Объединить карточки");
  await answer(page, "Объединить");
  await expect(page.getByText("Дубль перенесён в архив. Эта карточка основная.")).toBeVisible();

  await press(page, "Поделиться приглашением");
  await expect.poll(copied).toMatch(/\/my-services#[0-9a-f]{48}$/);
  await press(page, "Ссылка для клиента");
  await expect(page.getByText("Ссылка выпущена — отправьте её клиенту")).toBeVisible();
  // One read is enough here, as the notice has already appeared. The invitation copied before ends
  // otherwise and cannot pass for this link.
  expect(await copied()).toMatch(/^ООО «Нерудпром Север»: .*\/k\/[0-9a-f]{48}$/);
  await demo.fault({ method: "DELETE", path: "/clients/*/portal-link", lostAnswer: true });
  await press(page, "Отозвать ссылку");
  await answer(page, "Отозвать");
  await expect(page.getByText("Ссылка отозвана — клиент её больше не откроет")).toBeVisible();
});

test("an engineer adds a permit, and the dispatcher sees it where a request asks for it", async ({
  page,
  browser,
  baseURL,
}) => {
  await signIn(page, "engineer@service.example.com");
  await page.getByTestId("tab-profile").click();
  await press(page, "Мой профиль инженера: стаж, марки, допуски");
  await press(page, "Добавить допуск");
  await page.getByLabel("Какой допуск", { exact: true }).fill("Стропальщик");
  await page.getByLabel("Какой допуск", { exact: true }).press("Enter");
  await press(page, "Сохранить");
  await answer(page);
  await expect(page.getByText("Стропальщик · бессрочно")).toBeVisible();

  // A context of its own keeps separate storage, so the dispatcher signs in while the engineer
  // stays signed in on the first page.
  const other = await (await browser.newContext({ baseURL })).newPage();
  await signIn(other, "dispatcher@service.example.com");
  await other.getByText("Порван рукав высокого давления").first().click();
  await other.getByRole("button", { name: "Назначить инженера" }).click();
  await other.getByLabel("Требования к допускам").fill("Стропальщик");
  await other.getByRole("button", { name: "Сохранить требования" }).click();
  const missing = other.getByRole("radio", { name: /Нет допуска «Стропальщик»/ });
  await expect(missing.filter({ hasText: "Синицын" })).toBeVisible();
  // The wait for the colleague without the permit comes first: before the list has loaded, a count
  // of zero would pass for everybody.
  await expect(missing.filter({ hasText: "Орлов" })).toHaveCount(0);
});

test("another time zone shows at once on the screens that stayed open", async ({ page }) => {
  await signIn(page, "admin@service.example.com");
  await page.getByTestId("tab-profile").click();
  const signedInAt = page.getByText(/^Вход .* активность/).last();
  const before = await signedInAt.textContent();
  await press(page, "Реквизиты для актов");
  await page.getByRole("radio", { name: /^Москва/ }).click();
  await page.getByRole("radio", { name: /^Камчатка/ }).click();
  await press(page, "Сохранить");
  await answer(page);
  await expect(signedInAt).toBeVisible();
  await expect(signedInAt).not.toHaveText(before ?? "");
});
