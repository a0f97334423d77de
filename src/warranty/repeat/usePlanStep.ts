import { api } from "@/core/api";
import type { WarrantyWorkPlanInput } from "@/model/warranty/repeatBodies";
import type { WarrantyWorkPlan } from "@/model/warranty/repeatRecords";
import type { CaseSource } from "./caseQueries";
import { useCaseChange } from "./useCaseChange";
import { showsStep } from "./workPlanRules";

export interface PlanSide<Data> {
  /** Where the side's steps go. */
  path: string;
  source: CaseSource<Data>;
}

interface Options {
  /** The one work that the step is about, which others don't disturb. */
  taskId?: string;
  isTyped?: boolean;
  done?(): void;
}

/** A step by which the works under warranty are planned, agreed on or done. */
export function usePlanStep<Data>({ path, source }: PlanSide<Data>, { taskId, ...options }: Options = {}) {
  const taskIn = (plan: WarrantyWorkPlan | null) => plan?.tasks.find(({ id }) => id === taskId);
  return useCaseChange(source, {
    ...options,
    send: (body: WarrantyWorkPlanInput, { version }) => api(path, { method: "PUT", body, ifMatch: version }),
    sent: ({ workPlan }) => (taskId ? taskIn(workPlan) : workPlan),
    shows: showsStep,
    refresh: [["fleet", "calendar"]],
  });
}
