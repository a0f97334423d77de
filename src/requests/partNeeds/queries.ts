import { at } from "@/core/at";
import { read } from "@/core/read";
import type { PartNeed } from "./partNeedRecords";

/** The parts that engineers have asked for on a request. */
export const partNeeds = (requestId: string) =>
  read<PartNeed[]>(["requests", "part-needs", requestId], at("requests", requestId, "part-needs"));
