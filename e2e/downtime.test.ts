/*
 * Stops a machine, puts it back to work and sets a later check on another one, all as the
 * dispatcher, then looks at what the operator is told. Opening and closing the downtime both lose
 * their answer, and the log must still hold one entry for each.
 */
import { demo, expect, signIn, test } from "./road";

test("a machine stops and works again, each told once, and its operator is asked later", async ({
  page,
  browser,
}) => {
  // The last match is taken, so a caption repeated further up the page does not get the click.
  const press = (name: string) => page.getByRole("button", { name, exact: true }).last().click();
  await signIn(page, "dispatcher@fleet.example.com");
  const openMachine = async (number: string) => {
    await page.goto("/equipment");
    await page.getByText(new RegExp(number)).first().click();
  };
  await openMachine("БЛ-1000");
  await press("Машина стоит");
  await page.getByLabel("Что случилось").fill("Течь гидравлики");
  await demo.fault({ method: "POST", path: "/equipment/*/downtime", lostAnswer: true });
  await press("Открыть простой");
  await expect(page.getByText("Стоит 1 сутки")).toBeVisible();
  await expect(page.getByLabel("Что случилось")).toHaveCount(0);

  await demo.fault({ method: "POST", path: "/downtimes/*/close", lostAnswer: true });
  await press("Снова в работе");
  const dialog = page.getByRole("alertdialog");
  // The confirming button has the same caption as the one that opened the dialog, so it is looked
  // up inside the dialog.
  await dialog.getByRole("button", { name: "Снова в работе" }).click();
  await expect(dialog).toContainText("Простой: 1 сутки");
  // Without a name this click works only while the dialog has a single button.
  await dialog.getByRole("button").click();
  await expect(page.getByText("Машина в работе")).toBeVisible();

  await openMachine("БЛ-301");
  await press("Назначить контроль после ремонта");
  await page.getByRole("radio", { name: "Моточасы от текущего показания" }).click();
  await page.getByLabel("Интервал контроля").fill("250");
  await press("Сохранить контроль");
  await expect(page.getByText(/^Контроль после ремонта\s· при \d+ моточасах/)).toBeVisible();
  // A page made from the browser gets a context of its own, so the operator's sign-in leaves the
  // dispatcher's alone.
  const operator = await browser.newPage();
  await signIn(operator, "operator@fleet.example.com");
  await expect(operator.getByText(/^Контроль после ремонта назначен на \d+ моточасов/)).toBeVisible();
  // The scheduled notice is awaited first, so this zero is read from a loaded screen: the check is
  // announced but not yet asked for.
  await expect(operator.getByText("Проверка после ремонта")).toHaveCount(0);
  await operator.close();

  // One replacement is enough, as these paths carry a single id.
  const done = (await demo.log()).map(({ what }) => what.replace(/[0-9a-f-]{30,}/, "…"));
  expect(done.filter((what) => /downtime/.test(what))).toEqual([
    "POST /equipment/…/downtime",
    "POST /downtimes/…/close",
    "PUT /downtimes/…/repair-check-schedule",
  ]);
});
