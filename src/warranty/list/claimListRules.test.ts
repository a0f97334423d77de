/*
 * Checks what a claim's row says in the ordinary lists and in the list of returns, and the text of
 * one compensation. The same claim is overdue with its answer and in time with its return, so the
 * two views have to differ.
 */
import { expect, test } from "vitest";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { claimLines, claimState, compensationRowText } from "./claimListRules";

/**
 * Holds no more than these cases need, hence the cast. There are no `events`, which `claimLines`
 * reads for a WITHDRAWN claim, so a case with that status must add them.
 */
const claim = {
  status: "SENT",
  overdue: true,
  deadlineAt: "2026-10-09T20:59:59Z",
  sentAt: "2026-10-02T09:00:00Z",
  manufacturer: { name: "Горан" },
  fields: {
    equipment: { inventoryNumber: "Э-14", manufacturer: "Горан", model: "ЭГ-380" },
    failedUnit: null,
  },
  compensations: [],
  compensationTotal: 0,
  shipment: { returnProgress: { stage: "SHIP", dueOn: null, overdue: false, reminded: false } },
} as unknown as ManufacturerClaim;

/**
 * Leaves out the empty places of lines that don't apply, and the tones.
 */
const textsOf = (shown: ManufacturerClaim, ofReturns = false) =>
  claimLines(shown, ofReturns).flatMap((line) => (line ? [typeof line === "string" ? line : line.text] : []));

test("the list of returns tells of the unit, any other of the answer", () => {
  expect(claimState(claim, false)).toMatchObject({ text: "Отправлена, ждём ответа", isLate: true });
  expect(claimState(claim, true)).toMatchObject({ text: "Ждёт отправки заводом", isLate: false });
  const known = ["Э-14 · Горан ЭГ-380", "Горан · отправлена 02.10.2026"];
  expect(textsOf(claim)).toEqual([...known, "срок истёк 09.10.2026"]);
  expect(textsOf(claim, true)).toEqual(known);
  // The deadline is still set and past; the status alone removes its line.
  expect(textsOf({ ...claim, status: "INFO_REQUESTED" })).toEqual(known);
});

test("a compensation tells what is left of it and until when", () => {
  const row = { id: "1", requestId: "1", claimNumber: "1-Р", description: "Работы", kind: "LABOR" } as const;
  expect(compensationRowText({ ...row, remaining: 4, dueOn: "2026-10-09", overdue: true })).toBe(
    "Осталось 4 нормо-ч. Срок 09.10.2026. Просрочено",
  );
  // A null remainder is left out, while 0 would be told as a number.
  expect(compensationRowText({ ...row, remaining: null, dueOn: null, overdue: false })).toBe("");
});
