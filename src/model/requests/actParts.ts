import { z } from "zod";
import { day, uuid } from "../server/fields";

const scopeText = z.string().trim().max(600).default("");

/** What the price of an exchange offer covers. */
export const offerScopeSchema = z.strictObject({
  diagnostics: scopeText,
  travel: scopeText,
  work: scopeText,
  parts: scopeText,
});
export type OfferScope = z.infer<typeof offerScopeSchema>;

/** In the order in which forms ask and summaries show. */
export const OFFER_SCOPE_LABELS: Readonly<Record<keyof OfferScope, string>> = {
  diagnostics: "Диагностика",
  travel: "Выезд",
  work: "Работы",
  parts: "Запчасти",
};

/** Marks a part of the request as included in the exchange price, or takes the mark away. */
export const includedActPartSchema = z.strictObject({ partId: uuid, included: z.boolean() });
export type IncludedActPart = z.infer<typeof includedActPartSchema>;

// A revision proposes new sums for rows of a deal's act; the customer approves or refuses it.

const rowKey = z.string().min(1).max(60);
const amount = z.number().min(0).max(100_000_000).multipleOf(0.01);
const reason = z.string().trim().min(5).max(1000);

/** A row of the current act. */
export const actRevisionRow = z.object({ key: rowKey, label: z.string().min(1).max(300), amount });
export type ActRevisionRow = z.infer<typeof actRevisionRow>;

export const actRevisionLine = z.strictObject({
  /** A row that the proposal adds has none. */
  key: rowKey.optional(),
  label: z.string().trim().min(1).max(300),
  before: amount,
  after: amount,
  added: z.literal(true).optional(),
});

const lineProposalSchema = z
  .strictObject({ reason, lines: z.array(actRevisionLine).min(1).max(30) })
  .refine(({ lines }) => lines.some(({ before, after }) => before !== after), {
    path: ["lines"],
    error: "Измените сумму хотя бы одной строки",
  });

const keyedProposalSchema = z.strictObject({
  reason,
  /** Goes back unchanged from the act's basis that the proposal was made on. */
  revisionId: uuid.nullable(),
  /** The customer is asked to answer by then. */
  dueOn: day.optional(),
  /** The version of the agreed positions that the proposal took into account. */
  sourceVersion: z
    .string()
    .regex(/^[0-9a-f]{64}$/)
    .optional(),
  lines: z
    .array(z.strictObject({ key: rowKey, after: amount }))
    .min(1)
    .max(30),
});

export const actRevisionProposalSchema = z.union([keyedProposalSchema, lineProposalSchema]);
export type ActRevisionProposal = z.infer<typeof actRevisionProposalSchema>;

export const actRevisionDecisionSchema = z
  .strictObject({ approve: z.boolean(), note: z.string().trim().max(1000).default("") })
  .refine(({ approve, note }) => approve || note.length >= 3, {
    path: ["note"],
    error: "Укажите причину отказа",
  });
export type ActRevisionDecision = z.infer<typeof actRevisionDecisionSchema>;

interface ActBasis {
  rows?: ActRevisionRow[];
  /** Rows as the agreed positions have them now. */
  sourceChanges?: ActRevisionRow[];
}

/** The rows to edit: those of the act, then those that the act does not hold yet, from 0. */
export function actRevisionDraftRows({ rows = [], sourceChanges = [] }: ActBasis = {}): ActRevisionRow[] {
  const known = new Set(rows.map(({ key }) => key));
  const missing = sourceChanges.filter(({ key }) => !known.has(key));
  return [...rows, ...missing.map((row) => ({ ...row, amount: 0 }))];
}
