/*
 * Describes how shifts are read: a span of days through query parameters, a single shift through
 * its id in the path.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { ShiftList, ShiftReport } from "@/model/operator/shiftReports";

/** Calendar days YYYY-MM-DD. */
export const weekShifts = (from: string, to: string) =>
  read<ShiftList>(["shifts", "week", to], at("shifts"), { query: { from, to } });

export const shiftDetail = (id: string) => read<ShiftReport>(["shift", id], at("shifts", id));
