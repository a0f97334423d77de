import type { QueryClient } from "@tanstack/react-query";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { readNow } from "@/core/readNow";
import type { Absence } from "@/model/staff/absences";
import type { AbsenceReassignment, ReassignRequest } from "./reassignRules";

export const absencesKey = (userId: string) => ["absences", "user", userId] as const;
export const reassignKey = (absenceId: string) => ["absences", "reassign", absenceId] as const;

/** What a change of an absence touches. */
export const ABSENCE_CHANGED = [
  ["absences"],
  ["today"],
  ["engineer-days"],
  ["dashboard", "schedule"],
] as const;

/** A user's absences; for his own the server needs no name. */
export const absencesOf = (userId: string, own: boolean) =>
  read<Absence[]>(absencesKey(userId), at("absences"), {
    query: own ? undefined : { userId },
    retry: false,
  });

/** An absent engineer's requests, with who could take them. */
export const reassignment = (absenceId: string) =>
  read<AbsenceReassignment>(reassignKey(absenceId), at("absences", absenceId, "reassign"));

/** Those of them that are still his on the server. None when the absence is gone. */
export const leftToReassign = (queries: QueryClient, absenceId: string): Promise<ReassignRequest[]> =>
  readNow(queries, reassignment(absenceId)).then(
    ({ requests }) => requests,
    (failure) => {
      if (failure.code === "NOT_FOUND") return [];
      throw failure;
    },
  );
