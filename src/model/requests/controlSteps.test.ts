/*
 * Follows control steps from the template form to the engineer's results. The first tests cover
 * what the schemas accept and which messages they give. The next ones expand work types into
 * steps, look up drafts by controlKey and build results, so the key's exact text matters to both
 * sides. The last test turns a checklist with its maps of kinds and typed tolerances into steps
 * and back into drafts.
 */
import { expect, test } from "vitest";
import {
  type ControlDraft,
  type ControlStep,
  controlKey,
  controlResultsFrom,
  controlResultsSchema,
  controlStepsSchema,
  controlsForChecklist,
  incompleteTolerance,
  missingControlMaterial,
  requestControlSteps,
  toleranceDrafts,
} from "./controlSteps";

const ID = "11111111-1111-4111-8111-111111111111";
const range = (min: number, max: number) => ({ unit: "мм", min, max });

// Equal bounds are a valid range. In the last case the second name differs only by a trailing
// space, which is trimmed before names are compared.
test.each([
  [[{ step: " Зазор ", kind: "BOTH", tolerance: range(1, 1) }], []],
  [
    [{ step: "Зазор", kind: "BOTH", tolerance: range(5, 3) }],
    ["0.tolerance.min Нижняя граница выше верхней"],
  ],
  [
    [
      { step: "Зазор", kind: "PHOTO", tolerance: range(1, 2) },
      { step: "Зазор ", kind: "PHOTO" },
    ],
    ["0.tolerance Допуск применяется к замеру", " Контрольный шаг повторяется"],
  ],
])("control steps %j", (steps, issues) => {
  // An issue of the whole list has an empty path, so its expected line starts with a space.
  const found = controlStepsSchema.safeParse(steps).error?.issues ?? [];
  expect(found.map(({ path, message }) => `${path.join(".")} ${message}`)).toEqual(issues);
});

test("a completion takes 600 control results", () => {
  // The limit is 20 * WORK_TYPE_STEPS_MAX, so changing that constant moves it too.
  const results = (count: number) => Array.from({ length: count }, () => ({ workTypeId: ID, step: "Зазор" }));
  expect(controlResultsSchema.safeParse(results(600)).success).toBe(true);
  expect(controlResultsSchema.safeParse(results(601)).success).toBe(false);
  expect(controlResultsSchema.safeParse([{ workTypeId: ID, step: "Зазор", reason: " нет " }]).success).toBe(
    true,
  );
  expect(controlResultsSchema.safeParse([{ workTypeId: ID, step: "Зазор", reason: "ой" }]).success).toBe(
    false,
  );
});

test("the key of a control step keeps the form that saved drafts have", () => {
  expect(controlKey({ workTypeId: "id", step: 'Зазор "А"' })).toBe('["id","Зазор \\"А\\""]');
});

test("results carry only what was filled in", () => {
  const steps = requestControlSteps([
    { id: "a" },
    {
      id: "b",
      controlSteps: [
        { step: "Зазор", kind: "BOTH" },
        { step: "Шум", kind: "PHOTO" },
      ],
    },
  ]);
  // Only one step has a draft. The other still gets a result, with just its work type and step.
  const drafts = {
    '["b","Зазор"]': { measurement: " 1,5 ", measurementBefore: " ", photoId: ID, reason: "" },
  };
  expect(controlResultsFrom(steps, drafts)).toStrictEqual([
    { workTypeId: "b", step: "Зазор", measurement: "1,5", photoId: ID },
    { workTypeId: "b", step: "Шум" },
  ]);
});

test.each<[ControlStep["kind"], ControlDraft | undefined, boolean]>([
  ["BOTH", { measurement: "1" }, true],
  ["BOTH", { measurement: "1", photoId: ID }, false],
  ["PHOTO", { photoId: ID }, false],
  ["PHOTO", { measurement: "1" }, true],
  ["MEASUREMENT", { measurement: " ", photoId: ID }, true],
  ["MEASUREMENT", undefined, true],
])("%s with %j lacks something: %s", (kind, result, missing) => {
  expect(missingControlMaterial({ kind }, result)).toBe(missing);
});

test("a checklist gets one control step for each text with a kind", () => {
  // "Мойка" has an empty kind and "Покраска" has none at all; neither becomes a control step.
  const kinds = { Зазор: "MEASUREMENT", Шум: "PHOTO", Люфт: "BOTH", Мойка: "" } as const;
  const read = { unit: "мм", min: "0,5", max: "1" };
  const unread = { unit: "", min: "1", max: "" };
  const steps = ["Зазор", "Мойка", "Шум", "Зазор", "Люфт", "Покраска"];
  const controls: ControlStep[] = [
    { step: "Зазор", kind: "MEASUREMENT", tolerance: range(0.5, 1) },
    { step: "Шум", kind: "PHOTO" },
    { step: "Люфт", kind: "BOTH" },
  ];
  // A photo step drops its tolerance even when it is readable, and "Люфт" stays a step although
  // its tolerance can't be read.
  expect(controlsForChecklist(steps, kinds, { Зазор: read, Шум: read, Люфт: unread })).toStrictEqual(
    controls,
  );
  expect(toleranceDrafts(controls)).toEqual({ Зазор: { unit: "мм", min: "0.5", max: "1" } });
  // Unreadable tolerances of photo steps and of steps without a kind don't block saving.
  expect(incompleteTolerance(steps, kinds, { Зазор: read, Шум: unread, Мойка: unread })).toBe(false);
  expect(incompleteTolerance(steps, kinds, { Люфт: unread })).toBe(true);
});
