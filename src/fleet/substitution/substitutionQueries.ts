/*
 * Gives the paths under a machine's substitutions and the read of their state.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { FleetSubstitutions } from "./substitutionRecords";

/**
 * Further parts are appended: a substitution's id and "cancel" address its cancellation.
 */
export const substitutionPath = (machineId: string, ...rest: string[]) =>
  at("fleet", "equipment", machineId, "substitutions", ...rest);

export const machineSubstitutions = (machineId: string) =>
  read<FleetSubstitutions>(["fleet", "substitutions", machineId], substitutionPath(machineId));
