import { onUncaughtError } from "@/device/uncaughtErrors";
import { crashReports, recordCrash } from "./crashReports";

// Loaded before anything that could fail.
onUncaughtError((error, isFatal) => {
  recordCrash(error, isFatal);
  return crashReports.stored();
});
