import type { FLEET_DOWNTIME_STAGES } from "@/model/fleet/fleetCodes";

export type DowntimeStage = (typeof FLEET_DOWNTIME_STAGES.codes)[number];
export type StageMinutes = Readonly<Record<DowntimeStage, number>>;

/** Where a fleet, or one of its machines, lost time. */
export interface FleetReliabilityReport {
  /** Empty when nothing stood. */
  branches: BranchDowntime[];
  /** Of one machine. */
  stops?: MachineStop[];
  /** Of the whole fleet. */
  repeated?: RepeatedFailure[];
}

export interface BranchDowntime {
  name: string | null;
  minutes: StageMinutes;
  longest?: LongDowntime[];
}

export interface LongDowntime {
  id: string;
  equipmentId: string;
  equipment: string;
  requestId: string | null;
  number: string;
  minutes: number;
  reason: string;
  longestStage: DowntimeStage;
  /** None: it is over. */
  currentStage: DowntimeStage | null;
  responsible: string;
  nextStep: string | null;
}

export interface MachineStop {
  id: string;
  from: string;
  /** None while it lasts. */
  to: string | null;
  requestId: string | null;
  number: string;
  minutes: StageMinutes;
  timeline?: { stage: DowntimeStage; from: string; to: string }[];
}

/** The same unit of the same model broke again after its repair. */
export interface RepeatedFailure {
  model: string;
  unit: string;
  cases: RepeatedCase[];
}

export interface RepeatedCase {
  id: string;
  /** None: dispatchers have not taken the message up yet. */
  requestId: string | null;
  number: string;
  previousId: string;
  previousNumber: string;
  symptom: string;
  previousWorks: string | null;
  works: string | null;
}
