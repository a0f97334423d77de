/*
 * Ranks past repairs by likeness to a request. Each candidate is first compared with the target,
 * which either rejects it or gives it a score and the words that matched; the ranking then prefers
 * the same model, sorts and cuts the list. Names are compared in normalized form, and an empty
 * name is never taken for a match of units or models.
 */
import { normalizeDiagnosticCode } from "@/model/requests/diagnostics";
import type { Instant } from "@/model/time/timeZones";
import { type KeywordMap, keywords, normalName } from "./keywords";

// Which repairs concern the same trouble. The server applies these rules; the card shows their results.

export { normalName as failedUnitKey };

type MaybeText = string | null | undefined;

export const sameFailedUnit = (a: MaybeText, b: MaybeText): boolean =>
  normalName(a) !== "" && normalName(a) === normalName(b);

interface Model {
  manufacturer: string | null;
  model: string | null;
}

/**
 * Two missing manufacturers count as equal, two missing models do not.
 */
export const sameModel = (a: Model, b: Model): boolean =>
  normalName(a.manufacturer) === normalName(b.manufacturer) && sameFailedUnit(a.model, b.model);

/** The request whose like are looked for. */
export interface SimilarTarget extends Model {
  id: string;
  equipmentId: string;
  kind: string | null;
  title: string;
  description: string;
  failedUnit: string | null;
  diagnosticSymptom: string | null;
  diagnosticCode: string | null;
  equipmentHours: number | null;
}

export interface SimilarCandidate extends SimilarTarget {
  engineerReport: string | null;
  doneAt: Instant;
}

export interface SimilarMatch {
  candidate: SimilarCandidate;
  /** The code first, then the words. */
  matched: string[];
  sameMachine: boolean;
  /**
   * Also true for the same machine, even if no model is given.
   */
  sameModel: boolean;
}

/**
 * For 1000 hours, 700 to 1300 count as close.
 */
const HOURS_SHARE = 0.3;

/**
 * The engineer's report is left out, since words found only there weigh less.
 */
const wordsOf = ({ title, description, failedUnit, diagnosticSymptom }: SimilarTarget): KeywordMap =>
  keywords([title, description, failedUnit ?? "", diagnosticSymptom ?? ""].join(" "));

const time = (instant: Instant) => new Date(instant).getTime();

function compare(target: SimilarTarget, candidate: SimilarCandidate) {
  const sameMachine = target.equipmentId === candidate.equipmentId;
  const isModel = sameMachine || sameModel(target, candidate);
  // Puts the kind in place of the model, so the manufacturer must agree here as well.
  const isKind = sameModel({ ...target, model: target.kind }, { ...candidate, model: candidate.kind });
  if (target.id === candidate.id || !(isModel || isKind)) return null;

  const { diagnosticCode: code, equipmentHours: hours } = target;
  const sameCode =
    !!code &&
    !!candidate.diagnosticCode &&
    normalizeDiagnosticCode(code) === normalizeDiagnosticCode(candidate.diagnosticCode);
  const [own, reported] = [wordsOf(candidate), keywords(candidate.engineerReport ?? "")];
  // Keeps the target's words in the target's order; these are what the match lists.
  const shared = [...wordsOf(target)].filter(([key]) => own.has(key) || reported.has(key));
  const reportOnly = shared.filter(([key]) => !own.has(key)).length;
  const sameUnit = sameFailedUnit(target.failedUnit, candidate.failedUnit);
  // A unit that yields a keyword also appears among the shared words, so an equal unit can give
  // two signals by itself.
  const signals = (sameUnit ? 1 : 0) + shared.length;
  // Machines of one kind have much in common: that alone takes two signals, or the code.
  if (!sameCode && signals < (isModel ? 1 : 2)) return null;

  // Close hours raise the score but do not make a repair similar.
  const isClose =
    hours !== null &&
    hours > 0 &&
    candidate.equipmentHours !== null &&
    Math.abs(candidate.equipmentHours - hours) <= hours * HOURS_SHARE;
  // The code outweighs all the rest together, which reaches 3 + 2 + 5 + 1 = 11 at most. A word
  // found only in the report counts half: 4 shared words, one of them such, give 3.5.
  const score =
    (sameCode ? 12 : 0) +
    (sameUnit ? 3 : 0) +
    (sameMachine ? 2 : 0) +
    Math.min(5, shared.length - reportOnly / 2) +
    (isClose ? 1 : 0);
  const matched = [...(sameCode ? [code] : []), ...shared.map(([, word]) => word)];
  return { score, match: { candidate, matched, sameMachine, sameModel: isModel } };
}

/** The past repairs most like a request. */
export function rankSimilar(
  target: SimilarTarget,
  candidates: readonly SimilarCandidate[],
  limit = 5,
): SimilarMatch[] {
  const found = candidates.flatMap((candidate) => compare(target, candidate) ?? []);
  const ofModel = found.filter(({ match }) => match.sameModel);
  // Repairs of the same kind are a fallback for when none of the model was found; on equal scores
  // the latest done comes first.
  return (ofModel.length > 0 ? ofModel : found)
    .toSorted((a, b) => b.score - a.score || time(b.match.candidate.doneAt) - time(a.match.candidate.doneAt))
    .slice(0, limit)
    .map(({ match }) => match);
}
