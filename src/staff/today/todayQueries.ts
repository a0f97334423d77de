import { at } from "@/core/at";
import { read } from "@/core/read";
import type { PartsToday } from "@/model/parts/partsToday";
import type { RequestListPage } from "@/model/requests/requestList";
import type { Absence, AbsentEngineer } from "@/model/staff/absences";
import { QUEUE_SHOWN, type Queue, type RepairRiskPage } from "./todayRules";

/** Asked for the day on which it is read, which may be a later one than that of the first time. */
export const queueRequests = ({ key, query }: Queue) =>
  read<RequestListPage>(["today", key], at("requests"), {
    query: () => ({ pageSize: QUEUE_SHOWN, ...query(new Date()) }),
  });

export const partsToday = () => read<PartsToday>(["today", "parts"], at("dashboard", "parts-today"));

export const absentEngineers = () => read<AbsentEngineer[]>(["today", "absent"], at("absences", "reassign"));

export const absenceRequests = () =>
  read<Absence[]>(["today", "absence-requests"], at("absences", "requests"));

export const repairRisks = () =>
  read<RepairRiskPage>(["requests", "repair-risks"], at("requests", "repair-risks"), {
    refetchInterval: 60_000,
  });
