import { at } from "@/core/at";
import { read } from "@/core/read";
import type { WorkType } from "@/model/templates/templates";
import type { WorkTypeInput } from "@/model/templates/workTypeBodies";
import type { TemplateVersionResults } from "./versionResults";

export const activeWorkTypes = () =>
  read<WorkType[]>(["work-types", "active"], at("work-types"), { staleTime: 60_000 });

/** The template that the server proposes after a repair. */
export const templateFromRequest = (requestId: string) =>
  read<WorkTypeInput>(["work-types", "from-request", requestId], at("work-types", "from-request", requestId));

/** How repairs went with each version of a template. */
export const templateResults = (id: string) =>
  read<TemplateVersionResults>(
    ["work-types", id, "version-results"],
    at("work-types", id, "version-results"),
  );
