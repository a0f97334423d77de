/*
 * Checks the wording of the card's texts for a site with gaps, a late delivery, planned hours and
 * the act. The cases pass records cut down to the fields that the functions read, and the tables
 * name input and expected text side by side.
 */
import { expect, test } from "vitest";
import type { PartsWait } from "@/model/parts/partsWait";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { actButtonTitle, actCaption, lateDeliveryText, plannedHoursText, siteGap } from "./cardTexts";

const known = {
  site: { address: "Тверь, 1" },
  contactPhone: "+7 900",
  source: null,
  awaitingPrepayment: false,
};
/**
 * The spread is shallow, so site is replaced as a whole and known keeps its address.
 */
const bare = { ...known, site: { address: null }, contactPhone: null };

// Columns: the request, whether the viewer assigns, the expected text. The same bare site gives a
// warning to one who does not assign and null to one who does, as the text sends the reader to the
// dispatcher.
test.each([
  [known, false, null],
  [bare, false, "Адрес и телефон на объекте не указаны — уточните у диспетчера"],
  [{ ...bare, contactPhone: "+7 900" }, false, "Адрес объекта не указан — уточните у диспетчера"],
  [{ ...known, contactPhone: null }, false, "Телефон на объекте не указан — уточните у диспетчера"],
  [bare, true, null],
  // The contractor gets them with the customer's prepayment.
  [{ ...bare, source: {}, awaitingPrepayment: true }, false, null],
])("a site with %j lacks (assigns: %s) %s", (request, assign, expected) => {
  expect(siteGap({ request: request as unknown as RequestDetail, assign })).toBe(expected);
});

// Without expectedBy the arrow goes too, since the days are filtered before they are joined. An
// empty list of parts leaves no separator behind.
test.each([
  ["2026-10-20", ["Насос", "Рукав"], "2026-10-12 → 2026-10-20 · Насос, Рукав"],
  [null, [], "2026-10-12"],
])("a delivery by %s of %j after the repair", (expectedBy, parts, expected) => {
  const wait = { expectedBy, repairRisk: { plannedOn: "2026-10-12", parts } } as unknown as PartsWait;
  expect(lateDeliveryText(wait)).toBe(expected);
});

// 0 has to come out as a number of hours, not as a missing value.
test("planned hours are written with a comma", () => {
  expect([0, 1.5].map(plannedHoursText)).toEqual(["0 ч", "1,5 ч"]);
});

// An owner or one who assigns sends the act, and a client adds his name to the button and his
// phone to the caption. The last viewer is neither, so he opens the act and gets no caption.
test.each([
  [{ assign: true, client: { phone: "+7 900" } }, "Отправить акт клиенту", "почта; телефон клиента +7 900"],
  [{ owner: true, client: null }, "Отправить акт", "мессенджер, почта"],
  [{ client: { phone: "+7 900" } }, "Открыть акт", null],
])("with %j the act's button says %s", ({ client, ...viewer }, title, captionEnd) => {
  const request = { client, act: { number: "АКТ-7" } } as unknown as RequestDetail;
  const view = { owner: false, assign: false, ...viewer, request };
  expect(actButtonTitle(view)).toBe(title);
  // With no caption expected both sides are null. Any caption ends with an empty string, so an
  // unwanted one would give true against null and fail.
  expect(actCaption(view)?.endsWith(captionEnd ?? "") ?? null).toBe(captionEnd && true);
});
