/*
 * Checks which problems keep a completion form from being sent, what request body a form becomes,
 * and how the server's remarks are worded. The cases share one valid form and one context and
 * spread a few changed fields over them, so an expected message comes from the change and not from
 * the base. Lists are compared whole, so their order counts as much as their texts.
 */
import { expect, test } from "vitest";
import {
  buildCompletePayload,
  type CompleteForm,
  type CompleteFormContext,
  validateCompleteForm,
  validationDetails,
} from "./completeRules";
import { emptyPart } from "./partRows";

/**
 * Valid as it stands, which the case "all there" relies on. The report is exactly 20 characters,
 * the least that passes: the 15 trimmed characters of "Заменён шланг.." are asked for 5 more.
 */
const form: CompleteForm = {
  report: "Заменён гидроцилиндр",
  hours: "4,5",
  equipmentHours: "",
  parts: [],
};
const context: CompleteFormContext = {
  serverPhotoCount: 1,
  queuedPhotoCount: 0,
  currentEngineHours: 1250,
  missingPhotos: [],
};
const row = (fields: object) => ({ ...emptyPart("p"), ...fields });
/**
 * Has a failed unit but no cause, so it is still incomplete. The padded serial and the blank batch
 * show trimming: " 12 " is sent as "12" and " " as null.
 */
const claim = {
  failedUnit: "Насос",
  failureCause: "",
  failedPartSerial: " 12 ",
  failedPartBatch: " ",
  failedPartNumber: "",
};
/**
 * Eight strokes after the starting point, enough to count as a signature, while the single stroke
 * of "M1 1 L1 1" is turned down as a dot.
 */
const path = `M1 1${" L2 2".repeat(8)}`;

// Limits are tried on both sides: 24 hours pass and 24,5 don't, and a reading of 1249 is below the
// context's 1250. Of two faulty rows the first alone is reported, and a row without name and
// article is skipped even when its quantity is empty.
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
    { claim: { ...claim, failedUnit: " " } },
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
  const photos = { ...context, serverPhotoCount: 0, missingPhotos: ["Нет фото нового узла"] };
  // Both queued photos are reported although the work photo is missing as well: one remark doesn't
  // hide another, and the form's own fields come after the photos.
  expect(validateCompleteForm({ ...form, hours: "" }, { ...photos, queuedPhotoCount: 2 })).toEqual([
    "Ещё не отправлено снимков: 2",
    "Нужна хотя бы одна фотография работ",
    "Нет фото нового узла",
    "Укажите затраченное время",
  ]);
  // Four rows with names of 201 characters would give four remarks, but the list stops at three.
  // Once the hours are missing too, these remarks give way to the one about the hours.
  const long = { ...form, parts: Array(4).fill(row({ name: "я".repeat(201) })) };
  expect(validateCompleteForm(long, context)).toHaveLength(3);
  expect(validateCompleteForm({ ...long, hours: "" }, context)).toEqual(["Укажите затраченное время"]);
});

test("the body holds what was entered, trimmed, and leaves out what was not", () => {
  const bare = {
    engineerReport: "Заменён гидроцилиндр",
    failedUnit: null,
    failureCause: null,
    engineerHours: 4.5,
    equipmentHoursAtWork: null,
    parts: [],
  };
  const signed = { signerName: "Ки", path };
  const failure = { failedUnit: " ", failureCause: "NORMAL_WEAR" };
  // Half-filled pieces are dropped rather than sent: a two-letter signer despite a drawn path, an
  // empty list of works, a claim without a cause, and a failure cause whose unit is blank.
  // `toEqual` treats a key that is undefined like one that is absent, so either would pass here.
  expect(buildCompletePayload({ ...form, signature: signed, workTypeIds: [], claim, failure })).toEqual(bare);
  // The first row is untouched and disappears. A planned row keeps its `plannedPartId` but loses
  // the warehouse and the lot; the last row has no planned part and keeps both. A failure with a
  // unit but no cause still sends the unit, with null as its cause.
  expect(
    buildCompletePayload({
      ...form,
      equipmentHours: "1300",
      signature: { signerName: " Ким ", path },
      workTypeIds: ["w"],
      claim: { ...claim, failureCause: "UNDETERMINED" },
      failure: { failedUnit: " Насос ", failureCause: "" },
      parts: [
        row({}),
        row({ name: " Насос ", quantity: "1,5", plannedPartId: "r", warehouseId: "w", lotId: "l" }),
        row({ name: "Фильтр", article: " 1R ", partId: "p" }),
        row({ name: "Фильтр", partId: "p", warehouseId: "w", lotId: "l" }),
      ],
    }),
  ).toEqual({
    ...bare,
    failedUnit: "Насос",
    equipmentHoursAtWork: 1300,
    workTypeIds: ["w"],
    customerSignature: { signerName: "Ким", path },
    claim: {
      failedUnit: "Насос",
      failureCause: "UNDETERMINED",
      failedPartSerial: "12",
      failedPartBatch: null,
      failedPartNumber: null,
    },
    parts: [
      { plannedPartId: "r", name: "Насос", article: null, quantity: 1.5, unit: "шт" },
      { name: "Фильтр", article: "1R", quantity: 1, unit: "шт", partId: "p" },
      { name: "Фильтр", article: null, quantity: 1, unit: "шт", partId: "p", warehouseId: "w", lotId: "l" },
    ],
  });
});

test("the server's remarks name their field once", () => {
  // The part of the field before the first dot picks the label, so "parts.0.name" gives
  // "Запчасти". A message that already opens with its label, in whatever case, gets no second one,
  // and entries without a message are skipped.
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
  expect(validationDetails({ failed: [] })).toEqual([]);
});
