/*
 * Checks the way from a template to the text form of a trial and back to a draft. One content
 * object makes the round trip, then a hand-filled form shows what is cleaned up, and a table of
 * bad forms shows which message is thrown.
 */
import { expect, test } from "vitest";
import {
  emptyPilotPart,
  emptyPilotStep,
  type PilotForm,
  pilotFormFrom,
  pilotTemplateDraft,
} from "./templatePilots";

/**
 * The null article becomes an empty text in the form and has to come back as null.
 */
const filter = { partId: null, article: null, name: "Фильтр", unit: "шт", quantity: 1.5 };
/**
 * Only the second step has control, so the first one shows what a step without a match turns into.
 */
const content = {
  hours: 1.5,
  checklist: ["Снять", "Поставить"],
  controlSteps: [{ step: "Поставить", kind: "BOTH" as const, tolerance: { unit: "мм", min: -0.5, max: 1 } }],
  parts: [filter],
};

test("an untouched form gives the template back", () => {
  const form = pilotFormFrom(content);
  expect(form.steps[0]).toEqual({ ...emptyPilotStep(), name: "Снять" });
  expect(pilotTemplateDraft(form)).toEqual(content);
  // Control steps and parts may be absent and count as empty lists.
  expect(pilotFormFrom({ hours: 2, checklist: [] })).toEqual({ hours: "2", steps: [], parts: [] });
});

test("blank steps go, texts are trimmed, a photo step has no tolerance", () => {
  // A unit without bounds is an unreadable tolerance. It does no harm below: one step that carries
  // it has a blank name and is dropped, the other is a photo step, whose tolerance is not read.
  const tolerance = { unit: "мм", min: "", max: "" };
  const draft = pilotTemplateDraft({
    hours: " 1,5 ",
    steps: [
      { ...emptyPilotStep(), name: " ", kind: "BOTH", tolerance },
      { ...emptyPilotStep(), name: " Снять ", kind: "PHOTO", tolerance },
      { ...emptyPilotStep(), name: "Смазать", kind: "MEASUREMENT" },
    ],
    parts: [{ ...emptyPilotPart(), partId: "id", article: " F-1 " }],
  });
  // Strict equality also proves that the steps have no tolerance key, not even an undefined one.
  // The part passes without a name because it has a partId.
  expect(draft).toStrictEqual({
    hours: 1.5,
    checklist: ["Снять", "Смазать"],
    controlSteps: [
      { step: "Снять", kind: "PHOTO" },
      { step: "Смазать", kind: "MEASUREMENT" },
    ],
    parts: [{ partId: "id", name: "", article: "F-1", unit: "шт", quantity: 1 }],
  });
});

const HOURS = "Укажите положительный норматив в часах";
const TOLERANCE = "Укажите единицу и границы допуска для шага «Зазор»";
const PARTS = "Укажите наименование и количество каждой запчасти";
const badStep = { name: " Зазор ", kind: "BOTH" as const, tolerance: { unit: "мм", min: "", max: "" } };
const namedPart = { ...emptyPilotPart(), name: "Фильтр" };

// The first row has all three faults and reports the hours; the fourth has two and reports the
// tolerance before the parts.
test.each<[string, Partial<PilotForm>]>([
  [HOURS, { hours: "0", steps: [badStep], parts: [emptyPilotPart()] }],
  [HOURS, { hours: "-1" }],
  [HOURS, { hours: "час" }],
  [TOLERANCE, { steps: [badStep], parts: [emptyPilotPart()] }],
  [PARTS, { parts: [emptyPilotPart()] }],
  [PARTS, { parts: [namedPart, { ...namedPart, quantity: "0" }] }],
])("%s", (message, change) => {
  // The base form is valid with its lists empty, so the error can come only from the change.
  expect(() => pilotTemplateDraft({ hours: "1", steps: [], parts: [], ...change })).toThrow(message);
});
