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
  return useFormVersion(
    fleetFieldWork(requestId),
    (work) => ({ version: work.visit?.version, sent: about(work) }),
    isTyped,
  );
}
