import { useQueryClient } from "@tanstack/react-query";
import { type ApiOptions, api } from "@/core/api";
import { at } from "@/core/at";
import { putAnswer } from "@/core/putAnswer";
import type { ClarificationThread } from "@/model/requests/clarifications";
import { useChange } from "@/ui/useChange";
import { clarifications } from "./clarificationQueries";

/** A call below the request's questions: its path there, and what it sends. */
export interface ThreadStep extends Pick<ApiOptions, "method" | "body" | "form"> {
  to?: readonly string[];
}

/** A change of a request's questions. Its answer is the whole thread, which takes the old one's place at once. */
export function useThreadChange<Input>(
  requestId: string,
  options: {
    step(input: Input): ThreadStep | Promise<ThreadStep>;
    done?(): void;
    /** More of what the change touches. */
    refresh?: readonly string[][];
  },
) {
  const queries = useQueryClient();
  return useChange<Input, void>({
    send: async (input) => {
      const { to = [], method = "POST", ...sent } = await options.step(input);
      const path = at("requests", requestId, "clarifications", ...to);
      const thread = await api<ClarificationThread>(path, { method, ...sent });
      putAnswer(queries, clarifications(requestId).queryKey, thread);
    },
    refresh: [["clarification-attention"], ["requests"], ...(options.refresh ?? [])],
    refused: "here",
    done: options.done,
  });
}
