/*
 * Pins down when repairHandover gives a summary and what its step says. Each case lays its own
 * fields over one base request, whose history comes from entry, and reads the result through
 * optional chaining, so a null summary shows up as undefined. The last test checks the counted
 * photos and the choice of engine hours.
 */
import { expect, test } from "vitest";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { repairHandover } from "./handoverRules";

const entry = (comment: string | null, createdAt = "2026-03-05T10:00:00Z") => ({
  kind: "TRANSITION",
  toStatus: "ASSIGNED",
  comment,
  createdAt,
});
const request = {
  assignedTo: { fullName: "Орлов Игорь" },
  photos: [{ kind: "PROBLEM" }, { kind: "WORK" }, { kind: "ARRIVAL_FRONT" }],
  partsWait: null,
  reportedEngineHours: 120,
  equipmentHoursAtWork: null,
} as unknown as RequestDetail;

// The marker has to be the whole first line of the comment: with "срочно" after it the comparison
// fails. Only the latest assignment counts, so a newer entry without a comment hides an earlier
// reassignment.
test.each<[string, object, string | undefined]>([
  [
    "a note",
    { history: [entry("Переназначение исполнителя\nСнять насос\nи фильтр")] },
    "Снять насос\nи фильтр",
  ],
  [
    "no note",
    { history: [entry("Переназначение исполнителя")] },
    "Посмотрите материалы заявки и согласуйте с диспетчером продолжение работ.",
  ],
  [
    "parts on their way",
    { history: [entry("Переназначение исполнителя")], partsWait: { quoteNumber: "ЗЦ-7" } },
    "Проверьте поставку запчастей и согласуйте продолжение работ.",
  ],
  ["another comment", { history: [entry("Переназначение исполнителя срочно")] }, undefined],
  ["a later first assignment", { history: [entry("Переназначение исполнителя"), entry(null)] }, undefined],
  ["nobody assigned", { history: [entry("Переназначение исполнителя")], assignedTo: null }, undefined],
])("a request handed over with %s", (_case, change, step) => {
  expect(repairHandover({ ...request, ...change } as RequestDetail)?.step).toBe(step);
});

test("counts the photos of the works and takes the customer's engine hours where no other are known", () => {
  const history = [entry("Переназначение исполнителя")];
  // PROBLEM is left out, so WORK and ARRIVAL_FRONT make 2. The null equipmentHoursAtWork lets the
  // stated 120 through.
  expect(repairHandover({ ...request, history } as RequestDetail)).toMatchObject({
    workPhotos: 2,
    hours: 120,
  });
});
