import type { CommercialRowDecisionInput } from "@/model/warranty/commercialBodies";
import {
  COMMERCIAL_ROW_DECISION_LABELS,
  type CommercialRowDecision,
} from "@/model/warranty/commercialWarranty";
import { tooShort } from "@/ui/tooShort";

/** What the factory is about to say to a row; without a decision there is no draft. */
export interface DecisionDraft {
  rowId: string;
  decision: string;
  note: string;
}
export const NO_DRAFT = { decision: "", note: "" };

export const DECISION_CHOICES = [
  { value: NO_DRAFT.decision, label: "Без нового решения" },
  { value: "ACCEPTED", label: "Принять" },
  { value: "REJECTED", label: "Отклонить" },
  { value: "INFO_REQUESTED", label: "Запросить данные" },
];

type Decisions = readonly CommercialRowDecision[];
const decisionOn = (decisions: Decisions, id: string) => decisions.find(({ rowId }) => rowId === id);

export function decisionText(decisions: Decisions, rowId: string): string {
  const decision = decisionOn(decisions, rowId);
  if (!decision) return "Ожидает решения";
  return [COMMERCIAL_ROW_DECISION_LABELS[decision.status], decision.note].filter(Boolean).join(" · ");
}

/** A row is decided once, and again when the service has answered what the factory asked. */
export function isUndecided(decisions: Decisions, rowId: string): boolean {
  const decision = decisionOn(decisions, rowId);
  return !decision || decision.status === "INFO_PROVIDED";
}

/** The drafts that go out. What a colleague has decided meanwhile is left to him. */
export const openDrafts = (drafts: readonly DecisionDraft[], decisions: Decisions) =>
  drafts.filter(({ rowId, decision }) => decision !== "" && isUndecided(decisions, rowId));

/** A decided row keeps no draft: once the service has answered, the factory thinks anew. */
export const withoutDecided = <Draft extends DecisionDraft>(drafts: readonly Draft[], decisions: Decisions) =>
  drafts.map((draft) => (isUndecided(decisions, draft.rowId) ? draft : { ...draft, ...NO_DRAFT }));

type DecidedRows = CommercialRowDecisionInput["rows"];

export function decidedRows(drafts: readonly DecisionDraft[], decisions: Decisions): DecidedRows | null {
  const rows = openDrafts(drafts, decisions);
  if (rows.length === 0 || rows.some(({ note }) => tooShort(note))) return null;
  return rows.map(({ rowId, decision, note }) => ({ rowId, decision, note })) as DecidedRows;
}

/** The claim shows these decisions, and not a colleague's. */
export const hasDecisions = (decisions: Decisions, rows: DecidedRows): boolean =>
  rows.every(({ rowId, decision, note }) => {
    const shown = decisionOn(decisions, rowId);
    return shown?.status === decision && shown.note === note.trim();
  });
