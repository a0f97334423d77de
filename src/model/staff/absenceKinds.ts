/*
 * Declares the kinds of absence once, so that codes, labels and type stay in step.
 */
import { type CodeOf, codes } from "../text/codes";

const absenceKinds = codes({ VACATION: "Отпуск", SICK: "Больничный", OTHER: "Другое" });
export const ABSENCE_KINDS = absenceKinds.codes;
export const ABSENCE_KIND_LABELS = absenceKinds.labels;
export type AbsenceKind = CodeOf<typeof ABSENCE_KINDS>;
