/*
 * Checks the claim's texts with fixed inputs: the letter, the recipient's rows, the list of what a
 * draft lacks, the filer's next step, corrections in an answer, and the reminder and totals for
 * compensations. Several cases share the fixtures fields and claim, whose nulls bring out the
 * fallbacks; the table tests lay small changes over a base. Expected strings hold non-breaking
 * spaces between thousands, so a plain space there would fail.
 */
import { expect, test } from "vitest";
import { setDisplayTimeZone } from "@/model/time/timeZones";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { claimMail, mailAddress } from "./claimMail";
import {
  claimCompensationTotalsText,
  claimFulfilmentDraft,
  claimOwnerNextStep,
  claimRecipientRows,
  claimReplyChanges,
  claimSendIssues,
  deadlineDay,
} from "./claimTexts";

test("both sides read the same day of an answer", () => {
  setDisplayTimeZone("Asia/Yekaterinburg");
  // The first instant is 23:59:59.999 in Moscow, an end of day, so it keeps the Moscow date
  // although Yekaterinburg already has 2 January. The second is 23:30 in Moscow, no end of day, so
  // the display zone decides: 01:30 on 2 January.
  expect(["2027-01-01T20:59:59.999Z", "2027-01-01T20:30:00Z"].map(deadlineDay)).toEqual([
    "01.01.2027",
    "02.01.2027",
  ]);
  // The display zone outlives a test, so it is reset for the cases below.
  setDisplayTimeZone();
});

const fields = {
  equipment: {
    manufacturer: "Ладвик",
    model: "ФП-60",
    kind: "Погрузчик",
    inventoryNumber: "П-21",
    serialNumber: null,
    commissionedAt: "2025-03-01",
    warrantyUntil: null,
  },
  failedAt: "2026-10-01",
  engineHours: 12500,
  failedUnit: null,
  failedPartNumber: null,
  failedPartSerial: null,
  failedPartBatch: null,
  failureCause: null,
};
/**
 * ownerName and companyName differ, which brings in the "подаёт" part of the owner's row, and
 * 1499.5 rounds up to 1500 roubles.
 */
const claim = {
  number: "17-Р",
  ownerName: "Карьер",
  owner: { companyName: "Ковш" },
  demand: "COMPENSATION",
  demandAmount: 1499.5,
  description: "Насос не держит давление",
  fields,
} as const;

test("the letter names what is missing", () => {
  const { subject, body } = claimMail(claim, "https://kalvor.example/m/1");
  expect(subject).toBe("Рекламация 17-Р: Ладвик ФП-60, отказ");
  // The slice skips the greeting and the blank line after it.
  expect(body.split("\n").slice(2, 6)).toEqual([
    "Направляем рекламацию 17-Р от Карьер.",
    "Машина: Ладвик ФП-60, зав. № —, 12500 мото·ч.",
    "Отказавший узел: —, деталь № уточните, партия уточните.",
    "Требование: возмещение затрат.",
  ]);
  expect(body.endsWith("в одном месте: https://kalvor.example/m/1")).toBe(true);
  expect(mailAddress(null, { subject: "№ 1", body: "a\nb" })).toBe(
    "mailto:?subject=%E2%84%96%201&body=a%0Ab",
  );
});

test("the recipient reads the claim in rows", () => {
  const rows = Object.fromEntries(claimRecipientRows(claim));
  expect(rows).toMatchObject({
    "Владелец техники": "Карьер (подаёт Ковш)",
    "Ввод в эксплуатацию": "01.03.2025",
    "Гарантия до": "—",
    Наработка: "12\u00A0500 мото·ч",
    Требование: "Возмещение затрат: 1\u00A0500 ₽",
  });
});

test("a draft without anything lists it all", () => {
  const draft = {
    description: " ",
    photoIds: [],
    demand: "COMPENSATION",
    demandAmount: 0,
    inKalvor: false,
    manufacturerEmail: null,
  } as const;
  // Seven of the eight checks fail: 0 engine hours count as given, while a demanded amount of 0
  // and a description of one space count as missing.
  expect(claimSendIssues({ ...fields, engineHours: 0 }, draft)).toEqual([
    "Нет серийного номера машины",
    "Не указан отказавший узел",
    "Не указана причина отказа",
    "Нет описания отказа",
    "Не выбрано ни одного фото",
    "Не указана сумма возмещения",
    "Нет e-mail производителя",
  ]);
});

/**
 * 20:59:59Z is 23:59:59 in Moscow, so the day reads 09.10.2026 in any display zone.
 */
const waiting: Parameters<typeof claimOwnerNextStep>[0] = {
  status: "SENT",
  overdue: false,
  deadlineAt: "2026-10-09T20:59:59Z",
  assessment: false,
  demand: "REPLACEMENT",
  manufacturer: { name: "Горан", email: null, inKalvor: true },
};

test.each([
  [{}, "Ответ производителя — до 09.10.2026"],
  [{ deadlineAt: null }, "Ждём ответ производителя"],
  [{ overdue: true }, "Срок ответа истёк 09.10.2026 — напомните производителю"],
  [{ assessment: true }, "Ждём ответ от «Горан» до 09.10.2026"],
  [{ demand: "ASSESSMENT", overdue: true }, "Срок ответа истёк 09.10.2026 — напомните получателю"],
  [{ status: "INFO_REQUESTED" }, "Следующий шаг за вашей организацией. Ответьте на запрос данных."],
  [{ status: "ACCEPTED" }, null],
] as const)("the filer of a claim with %j reads %s", (change, expected) => {
  expect(claimOwnerNextStep({ ...waiting, ...change })).toBe(expected);
});

const corrected = (after: string): ManufacturerClaim["events"][number] => ({
  id: after,
  kind: "INFO_PROVIDED",
  text: null,
  createdAt: "",
  document: null,
  materials: { files: [], fields: [{ key: "engineHours", before: null, after }] },
});

test.each([
  [{ engineHours: " 00125" }, []],
  [{ engineHours: "126" }, [{ key: "engineHours", before: "125", after: "126" }]],
  [{ engineHours: "125ч" }, [{ key: "engineHours", before: "125", after: "125ч" }]],
  [{ serialNumber: " А-1 " }, [{ key: "serialNumber", before: null, after: "А-1" }]],
  [{ serialNumber: " " }, []],
])("an answer with %j changes %j", (typed, changes) => {
  // The later correction wins, so typed hours are compared with 125, not with 99 or the claim's
  // 12500. " 00125" is trimmed and read as 125, hence no change; "125ч" is not all digits and
  // stays as text.
  expect(claimReplyChanges({ fields, events: [corrected("99"), corrected("125")] }, typed)).toEqual(changes);
});

test("the maker is asked for a new day for what is overdue", () => {
  const fulfilment = { dueOn: "2026-10-01", overdue: true, remaining: 1500 };
  const compensations = [
    { kind: "MONEY", description: "Затраты", received: null, fulfilment },
    { kind: "PART", description: "Насос", received: null, fulfilment: { ...fulfilment, remaining: null } },
    { kind: "PART", description: "Кольцо", received: null, fulfilment: null },
  ] as Parameters<typeof claimFulfilmentDraft>[0]["compensations"];
  // The slice drops the heading, the greeting and the blank lines after them. The ring has no
  // fulfilment and is left out; the pump has no remaining amount and so awaits delivery.
  expect(claimFulfilmentDraft({ number: "17-Р", compensations }).split("\n").slice(4)).toEqual([
    "• Затраты · срок 01.10.2026 · осталось 1\u00A0500 ₽",
    "• Насос · срок 01.10.2026 · ожидаем поставку",
  ]);
});

test("the totals name only what there is", () => {
  const total = { kind: "LABOR", agreed: 8, received: 2, overdue: 0 } as const;
  const text = "Согласовано 8 нормо-ч · получено 2 нормо-ч · просрочено 0 нормо-ч";
  expect(claimCompensationTotalsText({ ...total, unknown: 0, inTransit: 0 })).toBe(text);
  // An overdue of 0 still shows because it is formatted with its unit first, while a zero or
  // absent unknown is dropped.
  expect(claimCompensationTotalsText({ ...total, unknown: 1, confirmed: 2 })).toBe(
    `${text} · без количества 1 · сверено 2 нормо-ч`,
  );
});
