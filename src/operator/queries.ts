/*
 * Pairs each read of the operator's data with its cache key and its server path. All keys begin
 * with "operator", the key that the report form and the report outbox name for refreshing, so a
 * new read belongs under it too.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { MyMonth, ShiftReport } from "@/model/operator/shiftReports";
import type { OperatorMachine, OperatorReportItem, SubstitutionRow } from "./operatorRecords";

/**
 * The report outbox edits this entry through its queryKey, clearing repairCheck once a repeat
 * report is taken, so key and shape must stay in step with it.
 */
export const operatorMachines = () =>
  read<OperatorMachine[]>(["operator", "machines"], at("operator", "machines"));

export const operatorReports = () =>
  read<OperatorReportItem[]>(["operator", "reports"], at("operator", "reports"));

export const operatorShifts = () => read<ShiftReport[]>(["operator", "shifts"], at("operator", "shifts"));

/** Requests with a question for the operator. */
export const operatorClarifications = () =>
  read<{ id: string; number: string; title: string }[]>(
    ["operator", "clarifications"],
    at("operator", "clarifications"),
    { refetchInterval: 30_000 },
  );

export const operatorSubstitutions = () =>
  read<SubstitutionRow[]>(["operator", "substitutions"], at("operator", "substitutions"), {
    refetchInterval: 30_000,
  });

export const shiftWorkKinds = () =>
  read<string[]>(["operator", "work-kinds"], at("operator", "shifts", "work-kinds"));

/** A month YYYY-MM. */
export const myHours = (month: string) =>
  read<MyMonth>(["operator", "my-hours", month], at("operator", "shifts", "month"), { query: { month } });
