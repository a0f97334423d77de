import type { RequestStatus, RequestType } from "../requests/requestCodes";
import { codes } from "../text/codes";

// A factory's bulletin asks fleets to check certain machines. The tables come with their choices, in the order in
// which screens offer them.

const outcomes = codes({ OK: "Исправна", NEEDS_REPAIR: "Нужен ремонт", FIXED: "Исправлено" });
/** What the check of a machine has shown. */
export const CAMPAIGN_OUTCOMES = outcomes.codes;
export type CampaignOutcome = (typeof CAMPAIGN_OUTCOMES)[number];
export const CAMPAIGN_OUTCOME_LABELS = outcomes.labels;

const stages = codes({
  INSPECTION: "Ждут осмотра",
  REPAIR: "Ждут ремонта",
  CONFIRM: "Ждут подтверждения",
  DONE: "Завершены",
});
export type CampaignStage = (typeof stages.codes)[number];
export const CAMPAIGN_STAGE_LABELS = stages.labels;

export const CAMPAIGN_FILTER_LABELS = codes({
  ALL: "Все проверки",
  PENDING: "Ждут проверки",
  REPAIR: CAMPAIGN_STAGE_LABELS.REPAIR,
  CONFIRM: CAMPAIGN_STAGE_LABELS.CONFIRM,
  DONE: CAMPAIGN_STAGE_LABELS.DONE,
  OVERDUE: "Просрочены",
});
export type CampaignFilter = (typeof CAMPAIGN_FILTER_LABELS.codes)[number];

/** When an inspection is planned, seen from today. */
export const INSPECTION_PERIOD_LABELS = codes({
  TODAY: "Сегодня",
  UPCOMING: "Предстоящие",
  OVERDUE: "Просроченные",
});
export type InspectionPeriod = (typeof INSPECTION_PERIOD_LABELS.codes)[number];

/** The requests that can be a machine's repair in a campaign. */
export const CAMPAIGN_REPAIR_TYPES: readonly RequestType[] = ["REPAIR", "BREAKDOWN", "DIAGNOSTICS"];

export interface CampaignMachine {
  id: string;
  number: string;
  model: string;
  branch?: string | null;
  stage?: CampaignStage;
  /** The day of its check has passed. */
  overdue: boolean;
  result?: { outcome: CampaignOutcome; note?: string; measurement?: string };
  /** Names the stored result. */
  resultRevision?: string;
  photoUrl?: string;
  repair?: { id: string; number: string; status?: RequestStatus };
  /** `mine`: the reader is to do it. */
  inspection?: { mine: boolean; period: InspectionPeriod; dueOn: string; assignee: string | null };
}

/** Who can be made responsible for inspections; without a branch in all of them. */
export interface InspectionAssignee {
  id: string;
  name: string;
  branch?: string | null;
}

export interface ServiceCampaign {
  id: string;
  title: string;
  brand: string;
  model?: string;
  /** Of digits: a range of serial numbers. */
  serialFrom?: string;
  serialTo?: string;
  instructions: string;
  dueOn?: string;
  /** The name of the factory that published it. */
  factory: string;
  closedAt?: string | null;
  results?: Record<CampaignOutcome, number>;
  stages?: Record<CampaignStage, number>;
  overdueInspections?: number;
  inspectionAssignees?: InspectionAssignee[];
  /** Those that the reader's company may see. */
  machines?: CampaignMachine[];
}

/** Where a machine stands. Its fix is confirmed once the repair is closed. */
export function campaignStage(
  outcome: CampaignOutcome | undefined,
  repairStatus: RequestStatus | undefined,
): CampaignStage {
  if (!outcome) return "INSPECTION";
  if (outcome !== "NEEDS_REPAIR") return "DONE";
  return repairStatus === "CLOSED" ? "CONFIRM" : "REPAIR";
}

export const emptyCampaignStages = (): Record<CampaignStage, number> => ({
  INSPECTION: 0,
  REPAIR: 0,
  CONFIRM: 0,
  DONE: 0,
});
