import { useOutboxSender } from "@/sync/useOutbox";
import { crashReports } from "./crashReports";

/** Sends the reports of crashes. */
export function CrashReporter() {
  useOutboxSender(crashReports);
  return null;
}
