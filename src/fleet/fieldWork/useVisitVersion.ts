import { useQueryClient } from "@tanstack/react-query";
import { readNow } from "@/core/readNow";
import { useFormVersion } from "@/ui/useFormVersion";
import { type FleetFieldWork, fleetFieldWork } from "./queries";

/**
 * The version of a request's visit to send with an answer about it. Every answer about the window, the site, the
 * obstacle and the group changes it, so only a change of what this form is about (`about`) refuses the form.
 */
export function useVisitVersion(
  requestId: string,
  about: (work: FleetFieldWork) => unknown,
  isTyped?: boolean,
) {
  const queries = useQueryClient();
  const record = fleetFieldWork(requestId);
  const withVersion = useFormVersion(
    record,
    (work) => ({ version: work.visit?.version, sent: about(work) }),
    isTyped,
  );
  return async <Answer>(
    call: (version: string | undefined) => Promise<Answer>,
    leaves?: unknown,
  ): Promise<Answer> => {
    const answer = await withVersion(call, leaves);
    // Until the card shows the answer, it would ask for it once more.
    await readNow(queries, record).catch(() => {});
    return answer;
  };
}
