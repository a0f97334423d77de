import { useQueryClient } from "@tanstack/react-query";
import { type ApiOptions, api } from "@/core/api";
import { at } from "@/core/at";
import { putAnswer } from "@/core/putAnswer";
import { taken } from "@/core/taken";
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
    /** The thread shows the change, which it did not before. */
    shows(now: ClarificationThread, before: ClarificationThread | undefined, input: Input): boolean;
    done?(input: Input): void;
    /** More of what the change touches. */
    refresh?: readonly string[][];
  },
) {
  const queries = useQueryClient();
  const thread = clarifications(requestId);
  return useChange<Input, ClarificationThread>({
    send: async (input, { key }) => {
      const { to = [], method = "POST", ...sent } = await options.step(input);
      const path = at("requests", requestId, "clarifications", ...to);
      // A reminder may be repeated; a question or a file must not be.
      const idempotencyKey = to.length === 0 || sent.form ? key : undefined;
      return api<ClarificationThread>(path, { method, ...sent, idempotencyKey });
    },
    taken: (input) => taken(thread, (now, before) => (options.shows(now, before, input) ? now : undefined)),
    refresh: [thread.queryKey, ["clarification-attention"], ["requests"], ...(options.refresh ?? [])],
    refused: "here",
    done: (answer, input) => {
      putAnswer(queries, thread.queryKey, answer);
      options.done?.(input);
    },
  });
}
