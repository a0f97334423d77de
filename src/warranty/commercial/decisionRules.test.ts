/*
 * Checks the rules for the factory's decisions on claim rows: how a row reads, whether it can
 * still be decided, which drafts go out and how a lost save is recognised. The cases share one
 * list of decisions and look rows up in it by id.
 */
import { expect, test } from "vitest";
import type { CommercialRowDecision } from "@/model/warranty/commercialWarranty";
import { decidedRows, decisionText, hasDecisions, isUndecided, withoutDecided } from "./decisionRules";

/**
 * No entry for "oil" on purpose: it stands for a row without a decision. The empty note of "pump"
 * shows that the label then comes without a separator.
 */
const decisions: CommercialRowDecision[] = [
  { rowId: "seal", status: "ACCEPTED", note: "Дефект уплотнения" },
  { rowId: "hose", status: "INFO_REQUESTED", note: "Нужно фото" },
  { rowId: "pump", status: "INFO_PROVIDED", note: "" },
];

test.each([
  ["seal", "Принята · Дефект уплотнения", false],
  ["hose", "Ждём ответ сервиса · Нужно фото", false],
  ["pump", "Ответ получен", true],
  ["oil", "Ожидает решения", true],
])("the row %s reads «%s» and can be decided: %s", (rowId, text, open) => {
  expect([decisionText(decisions, rowId), isUndecided(decisions, rowId)]).toEqual([text, open]);
});

test("drafts go out with a comment each, but for rows that a colleague has decided", () => {
  const draft = (rowId: string, note: string, decision = "REJECTED") => ({ rowId, decision, note });
  const good = draft("pump", " Износ ");
  // "seal" is already accepted and "oil" has no decision chosen, so their empty notes don't hold
  // "pump" back. Its note keeps the spaces around it.
  expect(decidedRows([draft("seal", ""), good, draft("oil", "", "")], decisions)).toEqual([good]);
  // One comment that is too short stops the whole batch, even though "pump" alone could go.
  expect(decidedRows([good, draft("oil", " да ")], decisions)).toBeNull();
  // With nothing left to send the result is null, not an empty list.
  expect(decidedRows([draft("seal", "Износ")], decisions)).toBeNull();
  // Asked by the colleague and answered, the row must not bring the old draft back.
  expect(withoutDecided([draft("hose", "Износ"), good], decisions)).toEqual([draft("hose", "", ""), good]);
});

test("a save without an answer is known by its comments", () => {
  const sent = (note: string) => [{ rowId: "seal", decision: "ACCEPTED" as const, note }];
  expect(hasDecisions(decisions, sent("Дефект уплотнения "))).toBe(true);
  // The status agrees but the comment doesn't, so this acceptance counts as someone else's.
  expect(hasDecisions(decisions, sent("Принимаем"))).toBe(false);
});
