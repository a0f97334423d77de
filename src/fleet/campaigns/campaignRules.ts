import { hasKept } from "@/core/taken";
import type { ServiceCampaignResult } from "@/model/fleet/campaignBodies";
import {
  type CampaignFilter,
  type CampaignMachine,
  campaignStage,
  type InspectionPeriod,
  type ServiceCampaign,
} from "@/model/fleet/campaigns";
import { branchLabel, branchKey as campaignBranchKey } from "../branches";

const isIn =
  (branchKey: string) =>
  ({ branch }: CampaignMachine) =>
    !branchKey || branchKey === campaignBranchKey(branch);

const passes: Record<CampaignFilter, (machine: CampaignMachine) => boolean> = {
  ALL: () => true,
  OVERDUE: ({ overdue }) => overdue,
  PENDING: (machine) => stageOf(machine) === "INSPECTION",
  REPAIR: (machine) => stageOf(machine) === "REPAIR",
  CONFIRM: (machine) => stageOf(machine) === "CONFIRM",
  DONE: (machine) => stageOf(machine) === "DONE",
};

const stageOf = ({ stage, result, repair }: CampaignMachine) =>
  stage ?? campaignStage(result?.outcome, repair?.status);

/** The machines of a branch, or of all, in some state of their check. */
export const campaignMachines = ({ machines }: ServiceCampaign, branchKey: string, filter: CampaignFilter) =>
  machines?.filter(isIn(branchKey)).filter(passes[filter]);

/** By the day alone: the server's own word may be yesterday's. */
const periodOf = (dueOn: string, today: string): InspectionPeriod =>
  dueOn === today ? "TODAY" : dueOn > today ? "UPCOMING" : "OVERDUE";

/** The machines that the reader has to inspect, by day. */
export const myCampaignInspections = (
  { machines }: ServiceCampaign,
  branchKey: string,
  period: InspectionPeriod,
  today: string,
) =>
  machines
    ?.filter(isIn(branchKey))
    .flatMap((machine) =>
      machine.inspection?.mine && periodOf(machine.inspection.dueOn, today) === period
        ? [{ machine, dueOn: machine.inspection.dueOn }]
        : [],
    )
    .sort((a, b) =>
      a.dueOn === b.dueOn
        ? a.machine.number.localeCompare(b.machine.number, "ru")
        : a.dueOn < b.dueOn
          ? -1
          : 1,
    )
    .map(({ machine }) => machine);

/** The branches of these machines. Names that differ in their case alone are one. */
export function machineBranches(machines: readonly CampaignMachine[]): { value: string; label: string }[] {
  const labels = new Map(machines.map(({ branch }) => [campaignBranchKey(branch), branchLabel(branch)]));
  return [...labels].map(([value, label]) => ({ value, label }));
}

export interface CampaignView {
  /** A branch key; the empty text lets all branches pass. */
  branch: string;
  /** The reader's own inspections of this period; else all machines that pass the filter. */
  isMine: boolean;
  period: InspectionPeriod;
  filter: CampaignFilter;
}

/** What the filters leave. A campaign that doesn't tell its machines stays. */
export function shownCampaigns(
  campaigns: readonly ServiceCampaign[],
  { branch, isMine, period, filter }: CampaignView,
  today: string,
): ServiceCampaign[] {
  return campaigns
    .map((campaign) => ({
      ...campaign,
      machines: isMine
        ? myCampaignInspections(campaign, branch, period, today)
        : campaignMachines(campaign, branch, filter),
    }))
    .filter(({ machines }) => machines?.length !== 0);
}

/** Names the stored result of a machine for who replaces it. */
export const revisionOf = ({ resultRevision }: CampaignMachine) => resultRevision ?? "NEW";

type Result = CampaignMachine["result"];

/** Whether the server stores both alike. */
export const isSameResult = (one: Result, other: Result): boolean =>
  one && other ? hasKept(one, other) && hasKept(other, one) : one === other;

interface Taken {
  campaignId: string;
  equipmentId: string;
  input: ServiceCampaignResult;
  seen?: Result;
}

/**
 * The campaigns once the server has taken the result of a machine's check. Its revision is not known yet. A list that
 * was read since shows it already, or what a colleague has found after that.
 */
export function withResult(
  campaigns: readonly ServiceCampaign[],
  { campaignId, equipmentId, input: { outcome, note, measurement }, seen }: Taken,
): ServiceCampaign[] {
  const result = { outcome, note, measurement };
  const checked = (machine: CampaignMachine) =>
    machine.id === equipmentId && isSameResult(machine.result, seen)
      ? { ...machine, result, stage: campaignStage(outcome, machine.repair?.status) }
      : machine;
  return campaigns.map((campaign) =>
    campaign.id === campaignId ? { ...campaign, machines: campaign.machines?.map(checked) } : campaign,
  );
}

export const machineIn = (campaigns: readonly ServiceCampaign[], campaignId: string, equipmentId: string) =>
  campaigns.find(({ id }) => id === campaignId)?.machines?.find(({ id }) => id === equipmentId);
