/*
 * Takes one repair from a listing on the exchange to the payout and checks that customer and
 * contractor read the same sums. Much of the way is covered by direct calls through colleague,
 * while prices, the act and the totals are checked on two open pages. The steps build on each
 * other: the accepted offer gives the contractor a request of his own, an addition raises the
 * price, both sides close, and a correction takes the addition back.
 */
import type { Page } from "@playwright/test";
import { answer, colleague, expect, handIn, phoneOf, press, shown, signIn, test } from "./road";

const TITLE = "Трещина в раме кузова";

/** Opens a screen and finds all these texts there. */
async function reads(page: Page, path: string, ...texts: (string | RegExp)[]): Promise<void> {
  // What was read less than half a minute ago would not be read again.
  await page.clock.fastForward("00:31");
  await page.goto(path);
  for (const text of texts) await shown(page, text);
}

test("from the listing to the payout, both sides read the same sums", async ({
  page: customer,
  browser,
  baseURL,
}) => {
  test.setTimeout(240_000);
  const fleet = await colleague("admin@fleet.example.com");
  const service = await colleague("admin@service.example.com");
  const engineer = await colleague("engineer@service.example.com");
  // A read has to name GET, with undefined in the place of the body; calls that change something
  // leave the method out.
  const { items } = await fleet(`/requests?search=${encodeURIComponent(TITLE)}`, undefined, "GET");
  const theirs = `/requests/${items[0].id}`;
  await fleet(`${theirs}/listing`, { mode: "OFFERS", city: "Красноярск" });
  const listings = await service("/exchange/listings?scope=open", undefined, "GET");
  const listing = listings.items.find(({ title }: { title: string }) => title === TITLE);
  const startAt = new Date(Date.now() + 3_600_000).toISOString();
  await service(`/exchange/listings/${listing.id}/offer`, { price: 50_000, startAt, durationHours: 6 });

  await customer.clock.install();
  await signIn(customer, "admin@fleet.example.com");
  const contractor = await phoneOf(browser, baseURL, "admin@service.example.com");
  const payout = "Комиссия КАЛВОР 7 % — к выплате 46 500,00 ₽ из 50 000,00 ₽ после приёмки работ";
  await contractor.goto(`/exchange/${listing.id}`);
  await press(contractor, "Изменить");
  await shown(contractor, payout);

  const [offer] = await fleet(`${theirs}/offers`, undefined, "GET");
  await fleet(`${theirs}/offers/${offer.id}/accept`);
  const { myOffer } = await service(`/exchange/listings/${listing.id}`, undefined, "GET");
  // The works are one, but each side has its own request: theirs belongs to the customer, this one
  // to the contractor.
  const works = `/requests/${myOffer.contractorRequest.id}`;
  const { id: engineerId } = await engineer("/auth/me", undefined, "GET");
  await service(`${works}/assign`, { engineerId });
  await engineer(`${works}/accept`);
  await engineer(`${works}/arrive`);
  const lines = [{ kind: "WORK", name: "Усиление рамы", hours: 1, rate: null }];
  const signer = { signerName: "Лобанов Пётр Сергеевич", signerPosition: "Механик" };
  const signature = { agree: true, ...signer, path: "M0 0 L9 9", signedAt: startAt };
  const found = { key: "addition-1", reason: "Вторая трещина", lines, clientCreatedAt: startAt, signature };
  const { id: additionId } = await engineer(`${works}/additions`, found);
  await handIn(engineer, works);

  const [theirCard, ownCard] = [theirs, works].map((path) => path.replace("requests", "request")) as [
    string,
    string,
  ];
  // The customer has signed for works that nobody had priced. Two of the office do so at once.
  await reads(contractor, `${ownCard}/close`, "Дополнение № 1 · цены не проставлены");
  await press(contractor, "Закрыть и сформировать акт");
  await expect(contractor.getByRole("alertdialog")).toContainText("Без цены: дополнение № 1.");
  await answer(contractor, "Проверить ещё");
  await contractor.getByText("Открыть согласование").click();
  await press(contractor, "Проставить цены");
  await contractor.getByLabel("Усиление рамы").fill("3000");
  // A colleague sets 2000 while the open form still holds 3000. The save has to be refused, or the
  // later price would silently replace the one already set.
  await service(`/additions/${additionId}/prices`, { lines: [{ rate: "2000" }] });
  await press(contractor, "Сохранить цены");
  await expect(contractor.getByRole("alertdialog")).toContainText("Дополнение изменилось. Проверьте цены");
  await answer(contractor);
  // One hour at 2 000 ₽ adds 2 440 ₽ to the act, so 50 000 + 2 440 = 52 440 ₽. Had the 3 000 ₽ got
  // through, the sum would be higher.
  await reads(customer, theirCard, "Договорились на 52 440 ₽", "при приёмке работ");
  await reads(contractor, ownCard, "договорились на 52 440 ₽");
  const act = ["Цена с биржи", "50 000 ₽", "Согласованные доплаты", "2 440 ₽", "Итого по акту", "52 440 ₽"];
  await reads(contractor, `${ownCard}/close`, ...act);
  await service(`${works}/close`);
  await fleet(`${theirs}/close`);

  const numbers = await Promise.all(
    [[customer, theirCard] as const, [contractor, ownCard] as const].map(async ([page, card]) => {
      // The commission of 7 % is taken from the whole sum, addition included: 52 440 × 0.93 = 48
      // 769.20 ₽.
      await reads(page, card, "52 440 ₽", "К выплате, 48 769,20 ₽", /^Акт А-/);
      return page
        .getByText(/^KLV-С-/)
        .filter({ visible: true })
        .textContent();
    }),
  );
  // Each side reads the number beginning with KLV-С on its own page; one deal may have one number
  // only.
  expect(numbers[0]).toBe(numbers[1]);

  // A correction takes the addition back.
  const revisions = `${works}/repair-record/act-revisions`;
  // sourceVersion and revisionId are read first and sent back with the correction, which ties it
  // to the state it was made from.
  const { sourceVersion, revisionId } = await service(`${revisions}/basis`, undefined, "GET");
  const change = { reason: "Усилили бесплатно", sourceVersion, revisionId };
  const [{ id: revision }] = await service(revisions, { ...change, lines: [{ key: additionId, after: 0 }] });
  await fleet(`${theirs}/repair-record/act-revisions/${revision}/decide`, { approve: true, note: "" });
  // With the addition at 0 the act falls back to 50 000 ₽, and 7 % less makes 46 500 ₽. Both sides
  // are read after the customer's approval.
  for (const [page, card] of [
    [customer, theirCard],
    [contractor, ownCard],
  ] as const)
    await reads(page, card, "52 440 ₽ → 50 000 ₽", "К выплате, 46 500 ₽");
  await reads(customer, "/deal-register", /^Акт А-/);
});
