/*
 * Defines the flat string form behind an inspection and turns it into answers. answersOf is where
 * the strings become booleans and trimmed notes; the count, the search for missing text and the
 * finished inspection all build on it, so they can't disagree.
 */
import { tooShort } from "@/ui/tooShort";
import { INSPECTION_ITEMS, type InspectionAnswer, type InspectionCode, shortLabel } from "./inspectionRules";

/** The typed form: each point's answer and note, and whether the machine stands. */
export type InspectionField = InspectionCode | `${InspectionCode}-note` | "down";
type TypedInspection = Record<InspectionField, string>;

export const IN_ORDER = [
  { value: "ok", label: "В порядке" },
  { value: "fail", label: "Не в порядке" },
] as const;

/**
 * Each point starts as "ok", so an untouched form is already a complete inspection without
 * remarks.
 */
export const newInspection = (): TypedInspection =>
  Object.fromEntries([
    ...INSPECTION_ITEMS.flatMap(({ code }) => [
      [code, "ok"],
      [`${code}-note`, ""],
    ]),
    ["down", "no"],
  ]) as TypedInspection;

function answersOf(typed: TypedInspection): InspectionAnswer[] {
  return INSPECTION_ITEMS.map(({ code }) =>
    typed[code] === "ok" ? { code, ok: true } : { code, ok: false, note: typed[`${code}-note`].trim() },
  );
}

export const countFailed = (typed: TypedInspection): number =>
  answersOf(typed).filter(({ ok }) => !ok).length;

/** The first remark that doesn't say yet what is wrong. */
export const inspectionLacks = (typed: TypedInspection): string[] =>
  answersOf(typed)
    .flatMap(({ code, ok, note }) => (!ok && tooShort(note, 3, `что не так — ${shortLabel(code)}`)) || [])
    .slice(0, 1);

/** Nothing until each remark says what is wrong. */
export function inspectionOf(typed: TypedInspection) {
  const items = answersOf(typed);
  const isComplete = inspectionLacks(typed).length === 0;
  const hasRemarks = items.some(({ ok }) => !ok);
  // A "yes" left over from a withdrawn remark doesn't count: without remarks machineDown is false.
  return isComplete ? { items, hasRemarks, machineDown: hasRemarks && typed.down === "yes" } : null;
}
export type Inspection = NonNullable<ReturnType<typeof inspectionOf>>;
