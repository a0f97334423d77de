/*
 * Defines the month reports as functions from a month to a query description. One factory builds
 * them all from a family and a name, which serve both as the cache key and as the address, so each
 * pair must be unique.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type {
  BranchComparisonReport,
  DeadlineShiftReasonGroup,
  DeadlineShiftRow,
  FleetMonthReport,
  ShiftTimesheet,
  ShiftUtilization,
} from "./indicatorRecords";

/** Something about a month, given as YYYY-MM. */
const ofMonth =
  <T>(family: string, name: string) =>
  (month: string) =>
    read<T>([family, name, month], at(family, name), { query: { month } });

/**
 * The month is the last part of the key, so results of different months are cached side by side.
 */
export const monthReport = ofMonth<FleetMonthReport>("fleet", "report");
export const branchComparison = ofMonth<BranchComparisonReport>("fleet", "branch-comparison");
export const deadlineShifts = ofMonth<DeadlineShiftRow[]>("fleet", "deadline-shifts");
export const deadlineShiftReasons = ofMonth<DeadlineShiftReasonGroup[]>("fleet", "deadline-shift-reasons");
export const shiftUtilization = ofMonth<ShiftUtilization>("shifts", "utilization");
export const shiftTimesheet = ofMonth<ShiftTimesheet>("shifts", "timesheet");
