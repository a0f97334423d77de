/*
 * Checks the texts and the part plan of similar cases on one sample repair. The sample mixes a
 * part listed once, one listed twice and one outside the catalog, so each test meets all three.
 * The plan tests also set an open part against an issued one.
 */
import { expect, test } from "vitest";
import type { RequestPart } from "@/model/requests/requestDetail";
import {
  caseFacts,
  caseTitle,
  isPlanned,
  nothingToTake,
  planWith,
  type SimilarCase,
  takeQuestion,
} from "./similarRules";

const part = (partId: string | null, name: string, quantity = 1) => ({
  partId,
  name,
  article: null,
  quantity,
  unit: "шт",
});
/**
 * The cast is needed because fields that these tests don't read, such as id and matched, are left
 * out. The time is half an hour before midnight UTC, so a shift to an eastern zone would show as
 * 11 March.
 */
const known = {
  title: "Течь",
  failedUnit: null,
  diagnosticCode: "E12",
  doneAt: "2026-03-10T23:30:00Z",
  sameMachine: false,
  sameModel: false,
  equipment: { inventoryNumber: "БЛ-1", model: "СГ-45" },
  engineerHours: null,
  parts: [part("a", "Рукав"), part("b", "Насос"), part("b", "Насос", 2), part(null, "Хомут")],
} as unknown as SimilarCase;

test("a case tells what failed, when and on which machine", () => {
  expect(caseTitle(known)).toBe("Течь · Код E12");
  expect(caseFacts(known)).toBe("10.03.2026 · БЛ-1, СГ-45 (другая модель)");
  expect(caseFacts({ ...known, sameMachine: true })).toBe("10.03.2026 · эта машина");
});

test("a case's parts join the plan once each; what is planned stays as it is", () => {
  const planned = { partId: "a", source: "STOCK", warehouseId: "w", quantity: 5, issuedAt: null };
  // Part "b" was issued already, so the case's "b" is planned anew, with 1 + 2 = 3 pieces and no
  // warehouse.
  const issued = { ...planned, partId: "b", issuedAt: "2026-03-10T09:00:00Z" };
  const parts = [planned, { ...issued, quantity: 3 }] as RequestPart[];
  const plan = planWith(known, parts);
  expect(plan).toEqual([
    { partId: "a", warehouseId: "w", quantity: 5 },
    { partId: "b", warehouseId: null, quantity: 3 },
  ]);
  // The issued "b" has the same quantity of 3, yet it doesn't count; only an open line does.
  expect(isPlanned(parts, plan)).toBe(false);
  const added = { ...planned, partId: "b", source: null, warehouseId: null, quantity: 3 };
  expect(isPlanned([...parts, added] as RequestPart[], plan)).toBe(true);
});

test("parts outside the catalog are named", () => {
  expect(takeQuestion(known).text).toBe(
    "Рукав — 1 шт\nНасос — 3 шт\n\nСклад — в веб-кабинете.\n\nНет в справочнике: Хомут — запрос цен в веб-кабинете.",
  );
  expect(nothingToTake(known)).toBeNull();
  // With the clamp alone nothing is in the catalog, and the reason starts with its name.
  expect(nothingToTake({ ...known, parts: [part(null, "Хомут")] })).toMatch(/^Хомут — запросите цены/);
});
