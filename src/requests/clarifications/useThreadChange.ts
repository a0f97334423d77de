import { type ApiOptions, api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import type { ClarificationThread } from "@/model/requests/clarifications";
import { useChange } from "@/ui/useChange";
import { clarifications } from "./clarificationQueries";

/** A call below the request's questions: its path there, and what it sends. */
export interface ThreadStep extends Pick<ApiOptions, "method" | "form"> {
  to?: readonly string[];
  body?: Readonly<Record<string, unknown>>;
}

/** A change of a request's questions. */
export function useThreadChange<Input>(
  requestId: string,
  options: {
    step(input: Input): ThreadStep | Promise<ThreadStep>;
    /** The thread shows the change, which it did not before. */
    shows(now: ClarificationThread, before: ClarificationThread | undefined, input: Input): boolean;
    /** It asks something new. */
    adds?: true;
    done?(input: Input): void;
    /** More of what the change touches. */
    refresh?: readonly string[][];
  },
) {
  const thread = clarifications(requestId);
  return useChange<Input, ClarificationThread>({
    send: async (input, { key }) => {
      const { to = [], method = "POST", ...sent } = await options.step(input);
      const path = at("requests", requestId, "clarifications", ...to);
      // A reminder may be repeated; a question or a file must not be.
      const idempotencyKey = to.length === 0 || sent.form ? key : undefined;
      return api<ClarificationThread>(path, { method, ...sent, idempotencyKey });
    },
    taken: (input) => ({
      ...taken(thread, (now, before) => (options.shows(now, before, input) ? now : undefined)),
      // Any other step takes buttons away, and those of the next question slide into their place.
      ...(options.adds ? { adds: { name: "question" } } : { removes: true }),
    }),
    refresh: [["clarification-attention"], ["requests"], ...(options.refresh ?? [])],
    refused: "here",
    done: (_, input) => options.done?.(input),
  });
}
