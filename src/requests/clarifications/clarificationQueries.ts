/*
 * Describes the read of a request's clarification thread, repeated every 30 seconds; the block
 * that shows it and useThreadChange both use it.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { ClarificationThread } from "@/model/requests/clarifications";

const POLL_MS = 30_000;

export const clarifications = (requestId: string) =>
  read<ClarificationThread>(
    ["request-clarifications", requestId],
    at("requests", requestId, "clarifications"),
    { refetchInterval: POLL_MS },
  );
