/*
 * Checks the rules behind a received claim: its row in the different lists, the line about the
 * last question, the comparison of serial numbers, and what makes a receipt complete and
 * recognisable. The fixtures hold just the fields these rules read and are cast to the full
 * records, so a rule that begins to read another field needs it added here.
 */
import { describe, expect, test } from "vitest";
import type { ClaimShipment, ManufacturerClaim } from "@/model/warranty/claimRecords";
import { hasReceipt, isOtherSerial, questionLine, receiptOf } from "./incomingCardRules";
import { incomingRow } from "./incomingListRules";

const claim = {
  number: "7-Р",
  owner: { companyName: "Ковш" },
  fields: { equipment: { manufacturer: "Горан", model: "ЭГ-380" } },
  status: "INFO_REQUESTED",
  deadlineAt: "2026-10-09T12:00:00Z",
  overdue: true,
  shipment: null,
} as ManufacturerClaim;

const expertise = { assigneeName: "Лапина О. И.", dueOn: "2026-10-12" };
const examined = { inspection: { expertise }, returnProgress: null } as ClaimShipment;
const progress = { stage: "SHIP", dueOn: "2026-10-01", overdue: true, reminded: false } as const;

describe("a claim in the list", () => {
  // Each case gives the tab, the changes to the claim above, the lines expected after the two head
  // lines, and whether the row is late. The claim is overdue by default, yet a return without
  // progress is not late, while an OVERDUE examination is late even with overdue set to false:
  // each list has its own measure.
  test.each<[Parameters<typeof incomingRow>[1], Partial<ManufacturerClaim>, string[], boolean]>([
    ["OPEN", {}, ["Ждём данные владельца", "Ответ до 09.10.2026"], true],
    ["ALL", { status: "SENT", deadlineAt: null, overdue: false }, ["Отправлена, ждём ответа"], false],
    ["RETURN", {}, ["Ждём данные владельца"], false],
    [
      "RETURN",
      { shipment: { returnProgress: progress } as ClaimShipment },
      ["Ждёт отправки заводом · Просрочено с 01.10.2026"],
      true,
    ],
    ["EXPERTISE", { status: "SENT" }, ["Отправлена, ждём ответа"], false],
    [
      "EXPERTISE",
      { shipment: examined, expertiseState: "SOON" },
      ["Срок подходит", "Лапина О. И. · до 12.10.2026"],
      false,
    ],
    [
      "EXPERTISE",
      { shipment: examined, expertiseState: "OVERDUE", overdue: false },
      ["Просрочена", "Лапина О. И. · до 12.10.2026"],
      true,
    ],
  ])("on %s with %j", (tab, change, state, isLate) => {
    const row = incomingRow({ ...claim, ...change }, tab);
    // A line may be a string, an object with a text, or empty, as with a null deadline. The empty
    // ones are dropped and the objects reduced to their text, so tones are not compared here.
    const texts = row.lines.flatMap((line) => (line ? [typeof line === "string" ? line : line.text] : []));
    expect(texts).toEqual(["7-Р · Ковш", "Горан ЭГ-380", ...state]);
    expect(row.isLate).toBe(isLate);
  });
});

test("the next step is the recipient's once his last question is answered", () => {
  const event = (kind: string, text: string | null = null) => ({ kind, text });
  const said = (status: string, ...events: object[]) =>
    questionLine({ status, events } as Parameters<typeof questionLine>[0]);
  const asked = event("INFO_REQUESTED", "Нужен номер");
  const answered = event("INFO_PROVIDED");
  // The shipment's answer comes later than the owner's data but is neither a question nor an
  // answer to one, so the search from the end passes over it.
  expect(said("SENT", asked, answered, event("SHIPMENT_RESPONSE"))).toMatch(/^Данные получены/);
  expect(said("INFO_REQUESTED", asked, answered, asked)).toBe("Нужен номер");
  // Both a claim that was never asked about and one decided after the answer give an empty line.
  expect([said("SENT"), said("ACCEPTED", asked, answered)].filter(Boolean)).toEqual([]);
});

describe("the receipt of a removed unit", () => {
  const unit = { name: "Редуктор", serial: "рп 04-17" };
  // Case, spaces and hyphens do not make another number, but two swapped digits do. So does an
  // empty field, because the sender did give a number.
  test.each([
    ["РП0417", false],
    [" рп-0417 ", false],
    ["РП-0471", true],
    ["", true],
  ])("sent as «рп 04-17», found as %j: another number %s", (typed, isOther) => {
    expect(isOtherSerial(unit, typed)).toBe(isOther);
    // A sent number made of a hyphen and spaces has an empty key, so nothing typed can differ from
    // it.
    expect(isOtherSerial({ ...unit, serial: " - " }, typed)).toBe(false);
  });

  // The note here is a single space. It is enough while the numbers agree and counts as missing
  // once they differ; what was typed comes back untrimmed.
  test("needs its condition, and a note when the number differs; a plain part needs nothing", () => {
    const typed = { serial: "РП-0417", condition: "Скол", note: " " };
    expect(receiptOf(unit, typed)).toEqual(typed);
    expect(receiptOf(unit, { ...typed, condition: " " })).toBeNull();
    expect(receiptOf(unit, { ...typed, serial: "1" })).toBeNull();
    expect(receiptOf(unit, { ...typed, serial: "1", note: "Перебит" })).toMatchObject({ serial: "1" });
    expect(receiptOf(null, typed)).toEqual({ note: " " });
  });

  test("is not taken for a colleague's", () => {
    const receivedAt = "2026-10-09T12:00:00Z";
    const shipment = {
      receivedAt,
      receivedNote: null,
      inspection: { serial: "1", condition: "Скол" },
    } as ClaimShipment;
    // The stored note is null and the typed one empty, which count as equal, and the space after
    // the typed condition is trimmed before comparing.
    expect(hasReceipt({ shipment }, { serial: "1", condition: "Скол ", note: "" })).toBe(true);
    expect(hasReceipt({ shipment }, { serial: "1", condition: "Цел", note: "" })).toBe(false);
    expect(hasReceipt({ shipment }, { serial: "2", condition: "Скол", note: "" })).toBe(false);
    // Without a date of arrival there is no receipt yet, even though the notes agree.
    expect(hasReceipt({ shipment: { ...shipment, receivedAt: null } }, { note: "" })).toBe(false);
  });
});
