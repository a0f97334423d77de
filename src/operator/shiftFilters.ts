/*
 * Defines the filters for shift reports, applies the chosen one to a list and names an exported
 * file after it. Both functions look the key up in the same table, so the label on screen and the
 * file name can't drift apart.
 */
import type { ShiftReport } from "@/model/operator/shiftReports";
import { hoursGapText } from "./shiftTexts";

export const SHIFT_FILTER_KEYS = ["all", "unsigned", "open", "gap"] as const;
export type ShiftFilterKey = (typeof SHIFT_FILTER_KEYS)[number];

type FilteredShift = Pick<ShiftReport, "endedAt" | "signed" | "hoursGap">;

interface ShiftFilter {
  key: ShiftFilterKey;
  label: string;
  match: (shift: FilteredShift) => boolean;
}

export const SHIFT_FILTERS: readonly ShiftFilter[] = [
  { key: "all", label: "Все", match: () => true },
  { key: "unsigned", label: "Без подписи", match: ({ endedAt, signed }) => endedAt !== null && !signed },
  { key: "open", label: "Идут", match: ({ endedAt }) => endedAt === null },
  { key: "gap", label: "Моточасы", match: ({ hoursGap }) => hoursGapText(hoursGap) !== null },
];

/**
 * The assertion holds because the table has an entry for each key. A key added without one would
 * pass the type check and fail here at run time.
 */
const filterOf = (key: ShiftFilterKey) => SHIFT_FILTERS.find((filter) => filter.key === key)!;

export function filterShifts<S extends FilteredShift>(
  shifts: readonly S[],
  key: ShiftFilterKey = "all",
): S[] {
  return shifts.filter(filterOf(key).match);
}

/** Ends the name of a file that holds the filtered shifts: "_без_подписи". */
export function shiftFilterSuffix(key: ShiftFilterKey = "all"): string {
  return key === "all" ? "" : `_${filterOf(key).label.toLowerCase().replaceAll(" ", "_")}`;
}
