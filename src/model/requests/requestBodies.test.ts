/*
 * Checks the bodies that create, change, assign and decline a request: what parsing stores, which
 * messages it gives and which values it refuses.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import { assignSchema, createRequestSchema, declineSchema, updateRequestSchema } from "./requestBodies";

/**
 * Adding 10 keeps the suffix at two digits, from 10 to 30, so each id has the same length. There
 * are 21 of them, one more than a request's work types may number.
 */
const ids = Array.from({ length: 21 }, (_, n) => `0b8f7c1e-52a4-4c0e-9f0b-6a1de1f2a0${n + 10}`);
const [ID] = ids;
const REQUEST = { title: " Шум ", description: "Шумит насос", type: "REPAIR", equipmentId: ID, siteId: ID };
/**
 * What parsing makes of REQUEST: a trimmed title and the default priority.
 */
const STORED = { ...REQUEST, title: "Шум", priority: "NORMAL" };

// An array lists the expected messages, and "same" means that the added fields come back
// unchanged, so null stays null. Repeated work types collapse to their first occurrence.
test.each<[object, unknown]>([
  [{}, STORED],
  [
    { clientId: null, plannedAt: null, plannedHours: null, reportedEngineHours: null, contactName: null },
    "same",
  ],
  [
    { contactName: " ", contactPhone: "" },
    { ...STORED, contactName: null, contactPhone: null },
  ],
  [{ contactPhone: " 8 (900) 000-00-01 " }, { ...STORED, contactPhone: "+7 900 000-00-01" }],
  [
    { reportedEngineHours: "1200", unknown: 1 },
    { ...STORED, reportedEngineHours: 1200 },
  ],
  [{ workTypeIds: [ids[1], ids[0], ids[1]] }, { ...STORED, workTypeIds: [ids[1], ids[0]] }],
  [
    {
      title: " Ш ",
      description: " ",
      equipmentId: "123",
      reportedEngineHours: -1,
      contactName: "я".repeat(201),
    },
    [
      "title: Заголовок слишком короткий",
      "description: Заполните описание",
      "equipmentId: Некорректный идентификатор",
      "reportedEngineHours: Моточасы не могут быть отрицательными",
      "contactName: Не более 200 символов",
    ],
  ],
  [{ title: "я".repeat(201) }, ["title: Не более 200 символов"]],
])("a new request with %j", (fields, expected) => {
  const result = outcome(createRequestSchema, { ...REQUEST, ...fields });
  expect(result).toStrictEqual(expected === "same" ? { ...STORED, ...fields } : expected);
});

// The default priority stands in for a missing value, not for null.
test.each([
  { priority: null },
  { reportedEngineHours: true },
  { reportedEngineHours: "12,5" },
  { workTypeIds: ids },
  { workTypeIds: null },
])("a new request with %j is refused", (fields) => {
  expect(createRequestSchema.safeParse({ ...REQUEST, ...fields }).success).toBe(false);
});

// The empty change proves that no default priority slips in, and machineDown is dropped because it
// belongs to creation alone.
test("a change carries what was sent and nothing more", () => {
  expect(outcome(updateRequestSchema, {})).toStrictEqual({});
  expect(
    outcome(updateRequestSchema, { plannedAt: "2026-05-01T10:00+03:00", machineDown: true }),
  ).toStrictEqual({
    plannedAt: "2026-05-01T10:00+03:00",
  });
});

test("a visit takes from 15 minutes to a day, in whole minutes", () => {
  // An undefined previousVersion would turn into null here, so the case without the key is written
  // out below.
  const visit = (endsAt: string, previousVersion: string | null | undefined = null) =>
    outcome(assignSchema, {
      engineerId: ID,
      visitWindow: { startsAt: "2026-05-01T10:00Z", endsAt, previousVersion },
    });
  const wrong = ["visitWindow: Выберите окно выезда продолжительностью от 15 минут до 24 часов"];
  for (const end of ["2026-05-01T10:15Z", "2026-05-02T10:00:00.000Z"]) {
    expect(visit(end)).toMatchObject({ visitWindow: { endsAt: end } });
  }
  // These last 14 minutes, 15.5 minutes, a day and one minute, and minus one hour.
  for (const end of ["2026-05-01T10:14Z", "2026-05-01T10:15:30Z", "2026-05-02T10:01Z", "2026-05-01T09:00Z"]) {
    expect(visit(end)).toEqual(wrong);
  }
  expect(
    assignSchema.safeParse({
      engineerId: ID,
      visitWindow: { startsAt: "2026-05-01T10:00Z", endsAt: "2026-05-01T10:15Z" },
    }).success,
  ).toBe(false);
});

// With its blanks the first reason has 11 characters, but only 9 count.
test("a reason is counted without the blanks around it", () => {
  expect(outcome(declineSchema, { declineReason: " 123456789 " })).toEqual([
    "declineReason: Укажите причину, не менее 10 символов",
  ]);
  expect(outcome(declineSchema, { declineReason: " 1234567890 " })).toEqual({ declineReason: "1234567890" });
});
