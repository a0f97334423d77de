/*
 * Holds the rules for showing, proposing and recognising revisions of an act, apart from any
 * component. Typed texts are read by `typedLines`, on which the total, the body and the list of
 * lacks all rest, so they agree on which sums can be sent. `revisionBody` yields a proposal or
 * null. After a step, `isProposedSo` and `showsStep` tell from the revisions themselves whether it
 * took effect.
 */
import { hasKept } from "@/core/taken";
import { toKopecks, toRubles } from "@/model/money/money";
import { formatRub } from "@/model/money/roubles";
import {
  type ActRevisionDecision,
  type ActRevisionProposal,
  type ActRevisionRow,
  actRevisionDraftRows,
} from "@/model/requests/actParts";
import { numberError, readNumber, withComma } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";
import type { ActRevision, ActRevisionBasis } from "./revisionRecords";
import { ACT_REVISION_STATUS_LABELS } from "./revisionStatuses";

const moved = (before: number, after: number) => `${formatRub(before)} → ${formatRub(after)}`;

const changeLines = (changes: readonly { label: string; before: number; after: number }[]) =>
  changes.map(({ label, before, after }) => dots(label, moved(before, after)));

/** The first approved revision of the list is the act's present one. */
export function revisionHead(revision: ActRevision, all: readonly ActRevision[]): Line[] {
  const { id, seq, status, beforeTotal, afterTotal, reason, dueOn, remindedAt } = revision;
  // Relies on the order of the list: with several approved revisions, the first is the present one
  // and the others keep the plain label.
  const isCurrent = all.find((known) => known.status === "APPROVED")?.id === id;
  const state = isCurrent ? "Действующая редакция" : ACT_REVISION_STATUS_LABELS[status];
  // An absent day or reminder leaves a null entry, and the heading stays first.
  return [
    { text: dots(`№ ${seq}`, state, moved(beforeTotal, afterTotal)), kind: "heading" },
    reason,
    dueOn && { text: `Ответ до ${formatIsoDate(dueOn)}`, kind: "secondary" },
    remindedAt && { text: `Последнее напоминание ${formatDate(remindedAt)}`, kind: "secondary" },
  ];
}

/** What the revision changes, and what has changed under it. */
export function revisionLines({ lines, changedSources = [] }: ActRevision): Line[] {
  return [
    ...changeLines(lines),
    changedSources.length > 0 && {
      text: "После отправки редакции изменились согласованные позиции",
      tone: "warn",
    },
    ...changeLines(changedSources),
  ];
}

// The form of a new revision keeps its sums beside its other texts.

export const sumField = (key: string) => `sum ${key}`;

/**
 * Lines without a key are dropped, since a field is named by its key. A line of `work` with 900.5
 * becomes "900,5" under `sumField("work")`. The answer day starts empty whatever the old revision
 * had.
 */
export const revisionTexts = (from: ActRevision | null): Typed<string> => ({
  reason: from?.reason ?? "",
  dueOn: "",
  ...Object.fromEntries(
    (from?.lines ?? []).flatMap(({ key, after }) => (key ? [[sumField(key), withComma(after)]] : [])),
  ),
});

/** The sums that were agreed since the act was issued, as typed texts. */
export const agreedSums = ({ sourceChanges }: ActRevisionBasis): Typed<string> =>
  Object.fromEntries(sourceChanges.map(({ key, amount }) => [sumField(key), withComma(amount)]));

/**
 * An empty day is fine, as it is optional. Just the form is checked: "2026-13-45" passes,
 * "04.10.2026" doesn't.
 */
export const dueError = (text: string): string | undefined =>
  !text || /^\d{4}-\d{2}-\d{2}$/.test(text) ? undefined : "Введите дату в формате ГГГГ-ММ-ДД";

const MAX_LINES = 30;
/**
 * In roubles and inclusive: 100 000 000 passes, 100 000 000,01 doesn't. The field's error and
 * `typedLines` share it.
 */
const MAX_SUM = 100_000_000;

export const sumError = (text?: string) => numberError(text, { most: MAX_SUM });

/** The rows whose sum was typed anew; null while they can't be sent. */
function typedLines(rows: readonly ActRevisionRow[], typed: Typed<string>) {
  const lines = rows.flatMap(({ key, amount }) => {
    // An empty field reads as the row's own amount, so an untouched row counts as unchanged.
    const after = readNumber(typed[sumField(key)] ?? "", { empty: amount });
    // An unreadable text becomes NaN, which fails the range check below and so holds back the
    // whole proposal. Dropping the row instead would send the other sums without it.
    return after === amount ? [] : [{ key, after: after ?? Number.NaN }];
  });
  const areValid = lines.every(({ after }) => after >= 0 && after <= MAX_SUM);
  // Null covers three cases: nothing changed, more than 30 changed rows, or a sum that is
  // unreadable or out of range.
  return lines.length > 0 && lines.length <= MAX_LINES && areValid ? lines : null;
}

/** Итого · 52 000 ₽ → 58 000 ₽ */
export function totalText(basis: ActRevisionBasis, typed: Typed<string>): string {
  const rows = actRevisionDraftRows(basis);
  // With a malformed day or unusable sums no change is counted, and the total reads the same on
  // both sides of the arrow.
  const lines = dueError(typed.dueOn ?? "") ? null : typedLines(rows, typed);
  const sums = Object.fromEntries((lines ?? []).map(({ key, after }) => [key, after]));
  // Adds in kopecks, so that sums such as 1 000,10 don't gather floating-point errors.
  const total = (sumOf: (row: ActRevisionRow) => number) =>
    toRubles(rows.reduce((sum, row) => sum + toKopecks(sumOf(row)), 0));
  // `??` matters for a row struck out with 0: the typed 0 counts, where `||` would bring the old
  // amount back.
  return `Итого · ${moved(
    total(({ amount }) => amount),
    total(({ key, amount }) => sums[key] ?? amount),
  )}`;
}

const MIN_REASON = 5;

export function revisionBody(basis: ActRevisionBasis, typed: Typed<string>): KeyedProposal | null {
  const { reason = "", dueOn = "" } = typed;
  const lines = typedLines(actRevisionDraftRows(basis), typed);
  if (!lines || dueError(dueOn) || tooShort(reason, MIN_REASON)) return null;
  const { revisionId, sourceVersion } = basis;
  // An empty day is left out of the body altogether. The revision id and version go back as the
  // basis gave them.
  return { reason, revisionId, sourceVersion, lines, ...(dueOn && { dueOn }) };
}

/**
 * Names what is still to be typed. A malformed day isn't named here, as its own field shows that
 * error.
 */
export const revisionLacks = (basis: ActRevisionBasis, typed: Typed<string>) => [
  tooShort(typed.reason, MIN_REASON, "причина исправления"),
  !typedLines(actRevisionDraftRows(basis), typed) && "новая сумма",
];

type KeyedProposal = Extract<ActRevisionProposal, { revisionId: unknown }>;

/**
 * `name` tells the steps apart. A proposal has no id, because its revision doesn't exist yet.
 */
export type RevisionStep =
  | { name: "propose"; body: KeyedProposal }
  | { name: "decide"; id: string; body: ActRevisionDecision }
  | { name: "remind"; id: string; body: object }
  | { name: "withdraw"; id: string; body: object };

/** Whether a revision is the one that was proposed. */
export const isProposedSo = (
  revision: ActRevision,
  { lines, revisionId: _, sourceVersion: __, ...texts }: KeyedProposal,
): boolean =>
  hasKept(revision, texts) &&
  revision.lines.length === lines.length &&
  lines.every(({ key, after }) => revision.lines.some((line) => line.key === key && line.after === after));

/** Whether the list shows a step that it did not show at the press. */
export function showsStep(
  step: Exclude<RevisionStep, { name: "propose" }>,
  now: readonly ActRevision[],
  before: readonly ActRevision[],
): boolean {
  const revision = now.find(({ id }) => id === step.id);
  const known = before.find(({ id }) => id === step.id);
  // Compared with the earlier value, since a revision may already have been reminded once.
  if (step.name === "remind") return revision?.remindedAt !== known?.remindedAt;
  // An unchanged status means the step hasn't shown, and so does a revision found in neither list.
  if (revision?.status === known?.status) return false;
  if (step.name === "withdraw") return revision?.status === "WITHDRAWN";
  const { approve, note = "" } = step.body;
  // A refusal must also carry the same note, trimmed. A null note equals an empty one.
  return approve
    ? revision?.status === "APPROVED"
    : revision?.status === "REJECTED" && (revision.decisionNote ?? "") === note.trim();
}
