/*
 * Describes the repeat report and how it is read. A report holds rows, a row may hold a task, and
 * a task may hold a verification; null at each level means that the stage has not been reached.
 * The queries build their keys from a shared prefix, which lets a change refresh the reports of
 * all periods together.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { RepairRepeatWarranty, RepairVerificationOutcome } from "@/model/finance/repeatCodes";

interface Count {
  key: string;
  label: string;
  count: number;
}

/** Whether the decision has helped. */
export interface RepairVerification {
  dueOn: string;
  description: string;
  /** The machine's next repair, which shows it. */
  related: { id: string; number: string } | null;
  outcome: RepairVerificationOutcome | null;
  result: string | null;
  /**
   * Null while the check is only planned; taskSteps tells a planned check from a done one by this
   * field, not by the outcome.
   */
  checkedAt: string | null;
}

/** Somebody finds out why a repair did not hold. */
export interface RepairRepeatTask {
  /**
   * Goes back with a change as previousVersion.
   */
  version: string;
  assigneeId: string;
  /** None when he has left. */
  assigneeName: string | null;
  dueOn: string;
  description: string;
  completedAt: string | null;
  resolution: string | null;
  /**
   * This and canCheck open their steps by themselves, whatever canManageTasks says.
   */
  canComplete: boolean;
  canCheck: boolean;
  verification: RepairVerification | null;
}

export interface RepeatReportRow {
  /** Of the repeat. */
  id: string;
  number: string;
  machine: string;
  unit: string | null;
  days: number;
  warranty: RepairRepeatWarranty;
  previousId: string;
  previousNumber: string;
  task: RepairRepeatTask | null;
}

export interface RepeatReport {
  /**
   * Counts the repeats of the period and may be greater than the number of rows.
   */
  total: number;
  machines: Count[];
  units: Count[];
  /** The latest ones. */
  rows: RepeatReportRow[];
  canManageTasks?: boolean;
}

export type RepeatPeriod = "30" | "90" | "180";

/**
 * The beginning of every report key, so refreshing it reaches all three periods. The staff list
 * has another second part and is left alone.
 */
export const repeatReports = ["requests", "repeat-report"];

export const repeatReport = (days: RepeatPeriod) =>
  read<RepeatReport>([...repeatReports, days], at("requests", "repeat-report"), { query: { days } });

export const repeatReportStaff = () =>
  read<{ id: string; fullName: string }[]>(
    ["requests", "repeat-report-staff"],
    at("requests", "repeat-report", "staff"),
  );
