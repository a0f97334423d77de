import { at } from "@/core/at";
import { read } from "@/core/read";
import type { TemplatePart } from "@/model/templates/templates";

/** A typical repair as the company keeps it: a template for requests. */
export interface WorkType {
  id: string;
  name: string;
  hours: number;
  isActive: boolean;
  /** The machines that it is for; none: every machine. */
  models: string[];
  checklist: string[];
  parts: TemplatePart[];
  requiredPermits?: string[];
}

export const activeWorkTypes = () =>
  read<WorkType[]>(["work-types", "active"], at("work-types"), { staleTime: 60_000 });
