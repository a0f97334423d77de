/*
 * Tests how a bulletin names its machines, by model or by a full range of serial numbers, and the
 * limits of an inspection plan. Both tests compare messages, so a refusal for another reason
 * doesn't pass unnoticed.
 */
import { expect, test } from "vitest";
import { newUuid } from "../server/ids";
import { campaignInspectionPlanSchema, serviceCampaignSchema } from "./campaignBodies";

const bulletin = { title: "Тормоза", brand: "Горан", instructions: "Осмотрите трубки" };
const NO_MACHINES = "Укажите модель или полный числовой диапазон заводских номеров";

// The case with 21 zeros runs from 10^21 down to 10^21 − 1. As floating point both would be equal
// and the range would pass; only BigInt sees that it is reversed.
test.each([
  [{ model: "СГ-45" }, true],
  [{}, false],
  [{ serialFrom: "100" }, false],
  [{ serialTo: "100" }, false],
  [{ model: "СГ-45", serialFrom: "100" }, false],
  [{ serialFrom: " 0099 ", serialTo: "100" }, true],
  [{ serialFrom: "7", serialTo: "7" }, true],
  [{ serialFrom: `1${"0".repeat(21)}`, serialTo: "9".repeat(21) }, false],
  [{ serialFrom: "8".repeat(24), serialTo: "9".repeat(24) }, true],
  [{ serialFrom: "1", serialTo: "9".repeat(25) }, false],
  [{ serialFrom: "-1", serialTo: "5" }, false],
])("a bulletin for %o", (machines, isAccepted) => {
  const { error } = serviceCampaignSchema.safeParse({ ...bulletin, ...machines });
  // A malformed serial also raises an issue of its own field, so the list need only contain the
  // common message.
  expect(error?.issues.map(({ message }) => message) ?? []).toEqual(
    isAccepted ? [] : expect.arrayContaining([NO_MACHINES]),
  );
});

test("a plan names up to 100 machines once each, and something to plan", () => {
  const ids = Array.from({ length: 101 }, newUuid);
  const messages = (plan: object) =>
    campaignInspectionPlanSchema.safeParse(plan).error?.issues.map(({ message }) => message);
  const dueOn = "2027-03-01";
  // Without the first id exactly 100 remain, the most a plan takes.
  expect(messages({ equipmentIds: ids.slice(1), dueOn })).toBeUndefined();
  expect(messages({ equipmentIds: ids, dueOn })).toHaveLength(1);
  expect(messages({ equipmentIds: [], dueOn })).toHaveLength(1);
  expect(messages({ equipmentIds: [ids[0], ids[0]], dueOn })).toEqual(["Машина повторяется"]);
  expect(messages({ equipmentIds: [ids[0]] })).toEqual(["Укажите ответственного или новый срок"]);
});
