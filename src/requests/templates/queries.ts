import { at } from "@/core/at";
import { read } from "@/core/read";
import type { WorkType } from "@/model/templates/templates";

export const activeWorkTypes = () =>
  read<WorkType[]>(["work-types", "active"], at("work-types"), { staleTime: 60_000 });
