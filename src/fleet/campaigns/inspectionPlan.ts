import { hasKept } from "@/core/taken";
import { type CampaignInspectionPlan, campaignInspectionPlanSchema } from "@/model/fleet/campaignBodies";
import type { CampaignMachine, InspectionAssignee, ServiceCampaign } from "@/model/fleet/campaigns";
import { readDay } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";
import { branchKey as campaignBranchKey } from "../branches";
import { machineBranches, machineIn } from "./campaignRules";

/** `ids`: the ticked machines, in the order in which they were ticked, with blanks between. */
export type PlanTexts = Typed<"branch" | "ids" | "assigneeId" | "dueOn">;

export const NEW_PLAN: PlanTexts = { branch: "", ids: "", assigneeId: "", dueOn: "" };

/** A tap ticks a machine, and the next one unticks it. */
export function toggled(ids: string, id: string): string {
  const all = ids.split(" ").filter(Boolean);
  return (all.includes(id) ? all.filter((other) => other !== id) : [...all, id]).join(" ");
}

/** The listed machines that nobody has checked yet. */
export const uninspected = ({ machines = [] }: ServiceCampaign) => machines.filter(({ result }) => !result);

/** What a branch offers: the one picked while it has such machines, else the first. */
export function planChoices(campaign: ServiceCampaign, picked: string) {
  const all = uninspected(campaign);
  const branches = machineBranches(all);
  const branch = (branches.find(({ value }) => value === picked) ?? branches[0])?.value ?? "";
  return {
    branches,
    branch,
    machines: all.filter((machine) => campaignBranchKey(machine.branch) === branch),
    assignees: (campaign.inspectionAssignees ?? []).filter(
      (user) => !user.branch || campaignBranchKey(user.branch) === branch,
    ),
  };
}

interface Offered {
  machines: readonly CampaignMachine[];
  assignees: readonly InspectionAssignee[];
}

const tickedOf = ({ ids }: PlanTexts, machines: readonly CampaignMachine[]) =>
  ids.split(" ").flatMap((id) => machines.find((machine) => machine.id === id) ?? []);

/** Whether all ticked machines have a plan, of which a part may be changed alone. */
export function changesPlans(typed: PlanTexts, { machines }: Offered): boolean {
  const ticked = tickedOf(typed, machines);
  return ticked.length > 0 && ticked.every(({ inspection }) => inspection);
}

/** The machines have the plan that was sent, of which a part may have been left as it was. */
export const holdsPlan = (
  all: readonly ServiceCampaign[],
  { id, inspectionAssignees }: ServiceCampaign,
  { equipmentIds, assigneeId, dueOn }: CampaignInspectionPlan,
): boolean => {
  const assignee = inspectionAssignees?.find((user) => user.id === assigneeId)?.name;
  return equipmentIds.every((machine) =>
    hasKept(machineIn(all, id, machine)?.inspection, { assignee, dueOn }),
  );
};

/** Of machines that have a plan, a part may stay as it is. */
export function planLacks(typed: PlanTexts, offered: Offered) {
  const hasAssignee = offered.assignees.some(({ id }) => id === typed.assigneeId);
  const hasDay = !!readDay(typed.dueOn);
  const isChange = changesPlans(typed, offered);
  return [
    tickedOf(typed, offered.machines).length === 0 && "машины",
    isChange && !hasAssignee && !hasDay && "ответственный или срок",
    !isChange && !hasAssignee && "ответственный",
    !isChange && !hasDay && "срок",
  ];
}

/** The plan as it is sent; none while something is missing. */
export function planBody(typed: PlanTexts, offered: Offered): CampaignInspectionPlan | undefined {
  const dueOn = readDay(typed.dueOn);
  const assignee = offered.assignees.find(({ id }) => id === typed.assigneeId);
  if (dueOn === undefined || planLacks(typed, offered).some(Boolean)) return undefined;
  const plan = {
    equipmentIds: tickedOf(typed, offered.machines).map(({ id }) => id),
    assigneeId: assignee?.id,
    dueOn: dueOn ?? undefined,
  };
  return campaignInspectionPlanSchema.safeParse(plan).data;
}
