/*
 * Takes a request in the browser from a choice between two offers for parts to its payment,
 * cancelling one approval and losing the server's answer to the other, which must still end as
 * approved.
 */
import { demo, expect, findRequest, signIn, test } from "./road";

test("a fleet takes the offer that its contractor advises, and pays", async ({ page }) => {
  await signIn(page, "manager@fleet.example.com");
  await findRequest(page, "Не держит давление гидросистема");
  await expect(page.getByText("ИП Ершов П. С. · советует подрядчик")).toBeVisible();
  // `place` counts equal buttons from zero: 0 is the advised offer, 1 the one with the analog.
  const press = (name: string, place = 0) =>
    page.getByRole("button", { name, exact: true }).nth(place).click();
  const dialog = page.getByRole("alertdialog");

  // The other offer has an analog, which has to be agreed to.
  await press("Утвердить", 1);
  await expect(dialog).toContainText("НШ-71 → НШ-71М · Т-25Б, кроме машин с реверсом");
  await dialog.getByRole("button", { name: "Отмена" }).click();

  await demo.fault({ method: "POST", path: "/customer-part-quotes/*/approve", lostAnswer: true });
  await press("Утвердить");
  await expect(dialog).toContainText(/ИП Ершов П. С.\s· /);
  await dialog.getByRole("button", { name: "Утвердить" }).click();
  await expect(dialog).toContainText("Поставщик выставит вам счёт, подрядчик получит запчасти");
  await dialog.getByRole("button").click();
  await expect(page.getByText("Не оплачено")).toBeVisible();
  // Approving one offer settles the choice, so the other can no longer be approved either.
  await expect(page.getByRole("button", { name: "Утвердить" })).toHaveCount(0);
  await press("Оплачено");
  await expect(page.getByText(/^Оплачено .*поставщик ещё не подтвердил$/)).toBeVisible();
});
