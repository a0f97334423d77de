/*
 * Checks the rules that turn a claim's state into buttons and texts: next steps, whereabouts of
 * the part, worth of a compensation, lines of the history. The inputs are small literals shared
 * between the cases, and the expected texts are compared whole, so a changed separator or word
 * fails here.
 */
import { expect, test } from "vitest";
import type { ClaimShipment } from "@/model/warranty/claimRecords";
import { claimSteps, compensationText, eventLines, partState } from "./claimRules";

const sent = { carrier: "СДЭК", trackNumber: "77", receivedAt: null } as ClaimShipment;
/**
 * Without a track number, so that the case below proves the carrier can stand alone.
 */
const received = { ...sent, trackNumber: null, receivedAt: "2026-10-03T10:00:00Z" };
const platform = { name: "Горан", email: null, inKalvor: true };
const outside = { ...platform, inKalvor: false };

// Order counts, as the buttons are drawn in it. "received" appears only for an outside maker with
// a shipment still under way, even after WITHDRAWN; the platform's maker with the same shipment
// does not get it.
test.each([
  ["DRAFT", outside, null, ["withdraw"]],
  ["SENT", outside, null, ["answer", "ship", "withdraw"]],
  ["SENT", platform, sent, ["ship", "withdraw"]],
  ["INFO_REQUESTED", outside, sent, ["reply", "ship", "received", "withdraw"]],
  ["ACCEPTED", platform, sent, ["ship"]],
  ["REJECTED", outside, received, []],
  ["WITHDRAWN", outside, sent, ["received"]],
] as const)(
  "a claim that is %s offers its filer the next steps (%#)",
  (status, manufacturer, shipment, kinds) => {
    expect(claimSteps({ status, manufacturer, shipment }).map(({ kind }) => kind)).toEqual(kinds);
  },
);

// A shipment outweighs the request for it: the third case has both and tells only of the transit.
test.each([
  [null, false, null],
  [null, true, "производитель просит прислать"],
  [sent, true, "в пути · СДЭК 77"],
  [received, false, "получена 03.10.2026 · СДЭК"],
])("where the part is (%#)", (shipment, partRequested, expected) => {
  expect(partState({ shipment, partRequested })).toBe(expected);
});

test("a compensation names its worth and its warehouse", () => {
  const part = { id: "1", kind: "PART", description: "Насос", hours: null, rate: null, quantity: 1 } as const;
  const none = { amount: null, received: null, fulfilment: null };
  expect(compensationText({ ...part, ...none })).toBe("Замена детали — Насос");
  const stocked = { warehouse: { id: "1", name: "Главный" }, part: { article: "1", unit: "шт" } };
  // 999.5 is rounded to 1 000, with a no-break space between the thousands and another before the
  // rouble sign.
  expect(compensationText({ ...part, ...none, amount: 999.5, received: stocked })).toBe(
    "Замена детали — Насос · 1\u00A0000 ₽ · на складе «Главный»",
  );
});

test("an answer in the history tells what it put right and added", () => {
  const event = {
    id: "1",
    kind: "INFO_PROVIDED",
    text: "",
    createdAt: "2026-10-03T10:00:00Z",
    document: null,
    commercialRowId: "row",
    materials: { files: ["a.pdf", "b.jpg"], fields: [{ key: "serialNumber", before: null, after: "А-1" }] },
  } as const;
  // The arrays are copied because `as const` made them readonly. The work's row id equals
  // `commercialRowId`, which is how the line finds its title.
  const lines = eventLines(
    { ...event, materials: { files: [...event.materials.files], fields: [...event.materials.fields] } },
    { rows: [{ id: "row", title: "Замена насоса" }] },
  );
  // `filter` drops the empty places that `eventLines` may leave. 10:00 UTC is expected as 13:00,
  // three hours ahead, and a null `before` as a dash.
  expect(lines.filter(Boolean)).toEqual([
    "Ответ на запрос данных",
    { text: "03.10.2026, 13:00", kind: "caption" },
    "Позиция · Замена насоса",
    "Заводской номер · — → А-1",
    "Добавлены материалы · a.pdf, b.jpg",
  ]);
});
