/*
 * Pins how the form's texts turn into the listing that is sent, starting from one set of opening
 * texts and overriding a field per case.
 */
import { expect, test } from "vitest";
import { firstTexts, publishBody } from "./publishRules";

const site = { id: "", name: "", address: "Красноярский край, г. Норильск, ул. Рудная, 3", pass: null };
const opened = firstTexts({ site, plannedAt: "2026-10-01T06:00:00.000Z" });

test("the form opens with the city and the planned start", () => {
  expect(publishBody(opened)).toEqual({
    mode: "OFFERS",
    price: null,
    city: "Норильск",
    wantedStartAt: "2026-10-01T06:00:00.000Z",
    offersHours: 24,
  });
});

// A null on the right means the typed text blocks sending: a word as the price, 31 February, or a
// one-letter city once trimmed. An emptied start is allowed and goes out as null.
test.each([
  [{ price: "12 500,50" }, { price: 12500.5 }],
  [{ price: "дорого" }, null],
  [{ wantedStartAt: "" }, { wantedStartAt: null }],
  [{ wantedStartAt: "1.2.2027" }, { wantedStartAt: "2027-02-01T15:00:00.000Z" }],
  [{ wantedStartAt: "31.02.2027 10:00" }, null],
  [{ city: " О " }, null],
  [{ priorityCompanyId: "s" }, { priorityCompanyId: "s" }],
])("typed %j", (typed, sent) => {
  const body = publishBody({ ...opened, ...typed });
  if (sent) expect(body).toMatchObject(sent);
  else expect(body).toBeNull();
});
