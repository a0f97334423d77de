/*
 * Describes the reads behind the fleet's home. Most keys start with "fleet"; the machines are kept
 * under "equipment" and come through `readPages`.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import { readPages } from "@/core/readPages";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import type { FleetBudget, FleetDataReadiness, FleetOverview, FleetReplacement } from "./fleetRecords";

/**
 * The only read here with an interval: once a minute. The others set none and are refetched when
 * the screen is pulled.
 */
export const fleetOverview = () =>
  read<FleetOverview>(["fleet", "overview"], at("fleet", "overview"), { refetchInterval: 60_000 });

export const fleetBudget = () => read<FleetBudget>(["fleet", "budget"], at("fleet", "budget"));

export const fleetReplacement = () =>
  read<FleetReplacement>(["fleet", "replacement"], at("fleet", "replacement"));

export const fleetDataReadiness = () =>
  read<FleetDataReadiness>(["fleet", "data-readiness"], at("fleet", "data-readiness"));

/** The active machines, to be grouped by where they are. */
export const fleetMachines = () =>
  readPages<Equipment>(["equipment", "fleet-sites"], at("equipment"), { isActive: "true" });
