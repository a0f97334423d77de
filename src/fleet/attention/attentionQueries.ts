import { at } from "@/core/at";
import { read } from "@/core/read";
import type { FleetClarificationItem } from "./attentionList";

/** The questions about the fleet's requests. Changes of a request's questions refresh the family. */
export const clarificationQueue = () =>
  read<FleetClarificationItem[]>(["clarification-attention"], at("fleet", "clarifications"), {
    refetchInterval: 30_000,
  });
