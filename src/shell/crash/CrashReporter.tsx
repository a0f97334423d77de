/*
 * Connects the pending crash reports to the shared sender while mounted.
 */
import { useSender } from "@/sync/useOutbox";
import { crashReports } from "./crashReports";

/**
 * Built once, so each draw hands over the same object.
 */
const queue = { sendNow: () => crashReports.flush(), items: crashReports.pending };

/** Sends the reports of crashes. */
export function CrashReporter() {
  useSender(queue);
  return null;
}
