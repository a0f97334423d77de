/*
 * Plays a dispatcher who finds an earlier repair much like the request just made and takes its
 * parts over. The new request is made through colleague calls, with the machine, site and client
 * of the old one, before the browser signs in and opens it.
 */
import { colleague, demo, expect, press, signIn, test } from "./road";

test("the parts of a similar repair are taken over into a request", async ({ page }) => {
  const call = await colleague("dispatcher@service.example.com");
  const { items } = await call("/requests?pageSize=100", undefined, "GET");
  const done = items.find(({ title }: { title: string }) => title === "Гидромотор хода не тянет");
  const { equipment, site, client } = await call(`/requests/${done.id}`, undefined, "GET");
  const title = "Гидромотор хода снова не тянет";
  const where = { equipmentId: equipment.id, siteId: site.id, clientId: client?.id };
  const { id } = await call("/requests", { ...where, title, description: title, type: "REPAIR" });

  await signIn(page, "dispatcher@service.example.com");
  await page.goto(`/request/${id}`);
  await press(page, /^Гидромотор хода не тянет/);
  await page.getByRole("radio", { name: "Помогло" }).click();
  await press(page, /^Взять запчасти/);
  // The answer to the saving is lost, yet the dialog must close and the hose must show. The fault
  // has to be set before the click that sends the parts.
  await demo.fault({ method: "PUT", path: "/requests/*/planned-parts", lostAnswer: true });
  const dialog = page.getByRole("alertdialog");
  await expect(dialog).toContainText("Рукав высокого давления — 2 шт");
  await dialog.getByRole("button", { name: "Добавить" }).click();
  await expect(page.getByText(/Рукав высокого давления/).nth(1)).toBeVisible();
  await expect(dialog).toHaveCount(0);
});
