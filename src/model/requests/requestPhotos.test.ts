/*
 * Pins the texts that the photo rules produce and the exact points at which they change. The
 * tables cover the photos still missing before completion, the rounding of the time between an
 * arrival photo and the arrival mark, and the joining of a preset to a typed return reason.
 */
import { expect, test } from "vitest";
import type { RequestType } from "./requestCodes";
import {
  ARRIVAL_SIDES,
  appendReturnReason,
  beforeArrivalNote,
  missingRequiredPhotos,
  RETURN_REASON_PRESETS,
} from "./requestPhotos";

const NO_SIDES = "Нет фото машины до начала работ: спереди, справа, сзади, слева";
const NO_FAILED = "Нет фото неисправного узла";
const NO_NEW = "Нет фото нового узла";

// Sides are named in walking order, whatever order the photos came in. Part photos are asked for
// only under warranty with at least one part, so the two parts of a repair add nothing.
test.each<[string[], RequestType, number, string[]]>([
  [[], "WARRANTY", 1, [NO_SIDES, NO_FAILED, NO_NEW]],
  [["PROBLEM", "PART_FAILED"], "WARRANTY", 2, [NO_SIDES, NO_NEW]],
  [["ARRIVAL_BACK", "WORK"], "REPAIR", 2, ["Нет фото машины до начала работ: спереди, справа, слева"]],
  [[...ARRIVAL_SIDES], "REPAIR", 3, []],
  [[...ARRIVAL_SIDES], "WARRANTY", 0, []],
])("missing photos: %j of %s with %d parts", (kinds, type, parts, missing) => {
  expect(missingRequiredPhotos(kinds, type, parts)).toEqual(missing);
});

// Ten minutes exactly is still tolerated. The lead is rounded to minutes before the unit is
// chosen: 59:30 becomes 60 minutes and so reads as 1 hour.
test.each([
  ["00:10:00", null],
  ["00:10:01", "10 мин"],
  ["00:59:29", "59 мин"],
  ["00:59:30", "1 ч"],
  ["01:30:00", "2 ч"],
])("photo taken %s before arrival", (lead, amount) => {
  const note = beforeArrivalNote("2026-05-01T00:00:00Z", `2026-05-01T${lead}Z`);
  expect(note).toBe(amount && `снято до прибытия, на ${amount} раньше`);
});

// Hours last until 2880 minutes: 47.5 hours are 2850 minutes and round to 48 hours, while 60 hours
// are 2.5 days and round to 3.
test.each([
  ["2026-05-02T23:30:00Z", "48 ч"],
  ["2026-05-03T00:00:00.000Z", "2 дн."],
  ["2026-05-03T12:00:00Z", "3 дн."],
])("photo taken days before the arrival at %s", (arrivedAt, amount) => {
  expect(beforeArrivalNote("2026-05-01T00:00:00Z", arrivedAt)).toContain(`на ${amount} раньше`);
});

test("no note without an arrival or on a later photo", () => {
  expect(beforeArrivalNote("2026-05-01T00:00:00Z", undefined)).toBeNull();
  expect(beforeArrivalNote("2026-05-01T00:00:00Z", "2026-04-01T00:00:00Z")).toBeNull();
});

test.each([
  ["  ", RETURN_REASON_PRESETS[0]],
  [` ${RETURN_REASON_PRESETS[0]} `, RETURN_REASON_PRESETS[0]],
  ["Нет подписи заказчика", "Нет подписи заказчика; Нет фото узла после замены"],
])("return reason %j with the first preset", (current, expected) => {
  expect(appendReturnReason(current, RETURN_REASON_PRESETS[0])).toBe(expected);
});
