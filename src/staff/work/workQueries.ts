/*
 * Describes the two readings of an engineer's own work. The parameter is part of each key, so
 * different months and periods are cached apart.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { ActCorrections, EngineerMonthTotals } from "./workRecords";

/** `month` is YYYY-MM. */
export const monthTotals = (month: string) =>
  read<EngineerMonthTotals>(["me", "month", month], at("dashboard", "my-month"), { query: { month } });

/**
 * The number goes out as text: 3 becomes "3" in the key and in the query.
 */
export const actCorrections = (months: number) =>
  read<ActCorrections>(["me", "work", String(months)], at("dashboard", "my-work"), {
    query: { months: String(months) },
  });
