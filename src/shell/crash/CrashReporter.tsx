import { usePathname } from "expo-router";
import { useOutboxSender } from "@/sync/useOutbox";
import { crashReports, noteScreen } from "./crashReports";

/** Sends the reports of crashes, and knows on which screen the next one happens. */
export function CrashReporter() {
  // While drawing: a screen that fails at its first draw never comes as far as an effect.
  noteScreen(usePathname());
  useOutboxSender(crashReports);
  return null;
}
