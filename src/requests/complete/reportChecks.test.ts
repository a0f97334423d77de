/*
 * Checks the reasons for which a report can't be handed in yet and the wording of the server's
 * remarks. Each case in the table changes a few fields of one valid form and expects the full list
 * of problems in order. The form's own checks run first; the schema of the request body has its
 * say once they find nothing.
 */
import { expect, test } from "vitest";
import type { CompleteForm } from "./buildCompletePayload";
import { emptyPart } from "./partRows";
import { type CompleteFormContext, validateCompleteForm, validationDetails } from "./reportChecks";

const form: CompleteForm = {
  report: "Заменён гидроцилиндр",
  hours: "4,5",
  equipmentHours: "",
  parts: [],
};
/**
 * One work photo and none queued, so the photo checks stay silent unless a test overrides these
 * counts.
 */
const context: CompleteFormContext = {
  workPhotoCount: 1,
  queuedPhotoCount: 0,
  currentEngineHours: 1250,
  missingPhotos: [],
};
const row = (fields: object) => ({ ...emptyPart("p"), ...fields });
/**
 * The unit is a space, not an empty text, to show that it is trimmed before it is checked. Unit
 * and cause are reported separately.
 */
const claim = {
  failedUnit: " ",
  failureCause: "",
  failedPartSerial: "",
  failedPartBatch: "",
  failedPartNumber: "",
};
const path = `M1 1${" L2 2".repeat(8)}`;

// The dot is the one case here that passes the form's own checks, having both a name and a path.
// Its remark comes from the body's schema and gets the label "Подпись" in front. "два" can't be
// read as a number and counts as 0 hours, hence the request to enter the time.
test.each<[string, Partial<CompleteForm>, string[]]>([
  ["all there", {}, []],
  ["a short report", { report: " Заменён шланг.. " }, ["Опишите работы: ещё 5 символов"]],
  ["a full day", { hours: "24" }, []],
  ["too many hours", { hours: "24,5" }, ["Не более 24 часов на один выезд"]],
  ["no readable hours", { hours: "два" }, ["Укажите затраченное время"]],
  ["half an engine hour", { equipmentHours: "1300,5" }, ["Моточасы указываются целым числом"]],
  ["negative engine hours", { equipmentHours: "-3" }, ["Моточасы указываются целым числом"]],
  [
    "engine hours of the past",
    { equipmentHours: "1249" },
    ["Моточасы не могут быть меньше 1250 — проверьте показание"],
  ],
  [
    "an empty claim",
    { claim },
    ["Рекламация: укажите отказавший узел", "Рекламация: укажите причину отказа"],
  ],
  ["a signer", { signature: { signerName: "Ким", path: null } }, ["Подпись: заказчик ещё не расписался"]],
  ["a signature of nobody", { signature: { signerName: "Ки", path } }, ["Подпись: укажите ФИО подписавшего"]],
  ["an untouched row", { parts: [row({ quantity: "" })] }, []],
  [
    "two faulty rows",
    { parts: [row({ article: "1R" }), row({ name: "Насос", quantity: "0" })] },
    ["У запчасти не указано наименование"],
  ],
  [
    "a row without a quantity",
    { parts: [row({ name: " Насос ", quantity: "0" })] },
    ["Укажите количество для «Насос»"],
  ],
  [
    "a dot for a signature",
    { signature: { signerName: "Ким В.", path: "M1 1 L1 1" } },
    ["Подпись: Распишитесь полностью, а не точкой"],
  ],
])("%s", (_, fields, problems) => {
  expect(validateCompleteForm({ ...form, ...fields }, context)).toEqual(problems);
});

test("photos come first, and what only the server's check finds comes when nothing else is wrong", () => {
  const photos = { ...context, workPhotoCount: 0, missingPhotos: ["Нет фото нового узла"] };
  // The count of queued photos and the lack of a work photo are separate checks, so both appear.
  // The required photos follow in the words the context gives, and then the form's fields.
  expect(validateCompleteForm({ ...form, hours: "" }, { ...photos, queuedPhotoCount: 2 })).toEqual([
    "Ещё не отправлено снимков: 2",
    "Нужна хотя бы одна фотография работ",
    "Нет фото нового узла",
    "Укажите затраченное время",
  ]);
  // Each of the four names breaks the schema's limit, but `limitProblems` cuts its list to three.
  // With empty hours the first round already has a problem, so the schema isn't asked at all.
  const long = { ...form, parts: Array(4).fill(row({ name: "я".repeat(201) })) };
  expect(validateCompleteForm(long, context)).toHaveLength(3);
  expect(validateCompleteForm({ ...long, hours: "" }, context)).toEqual(["Укажите затраченное время"]);
});

test("the server's remarks name their field once", () => {
  // Labels are looked up by the text before the first dot. "other" has none, so its message stays
  // bare, as does the one without a field; the entry without a message and the null yield nothing.
  expect(
    validationDetails([
      { field: "parts.0.name", message: "Укажите наименование" },
      { field: "engineerReport", message: "отчёт слишком короткий" },
      { field: "other", message: "Ошибка" },
      { message: "Ошибка" },
      { field: "parts" },
      null,
    ]),
  ).toEqual(["Запчасти: Укажите наименование", "отчёт слишком короткий", "Ошибка", "Ошибка"]);
  // Details that are not an array give an empty list instead of an error.
  expect(validationDetails({ failed: [] })).toEqual([]);
});
