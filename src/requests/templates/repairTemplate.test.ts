/*
 * Checks how the typed texts of a template become the body that is saved, and that the user is
 * told something exactly when saving is impossible. The cases start from one valid template and
 * change a field or two, so a failure points at the changed field.
 */
import { expect, test } from "vitest";
import {
  checklistError,
  hoursError,
  type RepairTemplate,
  templateBody,
  templateLacks,
  upperError,
} from "./repairTemplate";

const proposal = { name: "Замена башмаков", hours: 2.5, models: ["Т16"], isActive: true };
/**
 * Valid on purpose but untidy: a decimal comma, a blank line, spaces around a step and one step
 * written twice.
 */
const typed: RepairTemplate = {
  name: "Замена башмаков",
  hours: "2,5",
  checklist: "Снять\n\n Затянуть \nСнять",
  kinds: {},
  tolerances: {},
};
const torque = { unit: "Н·м", min: "5", max: "7,5" };

// Of the three kinds only "Затянуть" yields a control step: "Снять" has an empty kind, and
// "Осмотреть" is not in the checklist. `models` and `isActive` come through from the proposal.
test("the corrected template keeps what the form does not show", () => {
  const kinds = { Затянуть: "BOTH", Снять: "", Осмотреть: "PHOTO" } as const;
  expect(templateBody(proposal, { ...typed, kinds, tolerances: { Затянуть: torque } })).toEqual({
    ...proposal,
    hours: 2.5,
    checklist: ["Снять", "Затянуть", "Снять"],
    controlSteps: [{ step: "Затянуть", kind: "BOTH", tolerance: { unit: "Н·м", min: 5, max: 7.5 } }],
  });
});

const steps = (count: number, text = "шаг") =>
  Array.from({ length: count }, (_, n) => `${text} ${n}`).join("\n");
/**
 * "Снять" is in the default checklist, so giving it this kind makes its tolerance count.
 */
const measured = { kinds: { Снять: "MEASUREMENT" } } as const;

test.each<[string, Partial<RepairTemplate>, boolean]>([
  ["no hours", { hours: " " }, false],
  ["the most hours", { hours: "1000" }, true],
  ["too many hours", { hours: "1000,5" }, false],
  ["30 steps and a blank line", { checklist: `${steps(30)}\n\n` }, true],
  ["31 steps", { checklist: steps(31) }, false],
  ["a step of 301 letters", { checklist: "ш".repeat(301) }, false],
  ["a tolerance without bounds", { ...measured, tolerances: { Снять: { ...torque, min: "" } } }, false],
  ["bounds in the wrong order", { ...measured, tolerances: { Снять: { ...torque, min: "9" } } }, false],
  [
    "a tolerance typed before the step became a photo",
    { kinds: { Снять: "PHOTO" }, tolerances: { Снять: { ...torque, min: "" } } },
    true,
  ],
])("%s: can it be saved, and is it told why not", (_what, change, expected) => {
  // The merge is shallow: a row that sets `tolerances` or `kinds` replaces the whole record.
  const template = { ...typed, ...change };
  expect(templateBody(proposal, template) !== null).toBe(expected);
  const told = [
    ...templateLacks(template),
    hoursError(template.hours),
    checklistError(template.checklist),
    ...Object.values(template.tolerances).map((tolerance) => tolerance && upperError(tolerance)),
  ];
  // Gathers what the form can say and ties it to the result: a message with a savable body fails,
  // and so does a null body without a message.
  expect(told.some(Boolean)).toBe(!expected);
});
