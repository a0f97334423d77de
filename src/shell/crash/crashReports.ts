import { workApi } from "@/core/api";
import { at } from "@/core/at";
import { fileOutbox } from "@/core/outbox";

export const MAX_PENDING_CRASHES = 20;

/** What the developers are told of a failure. */
export interface CrashReport {
  message: string;
  stack: string | null;
  /** The path of the screen that was shown. */
  screen: string | null;
  /** It ended the app. */
  fatal: boolean;
  occurredAt: string;
}

export function toCrashReport(
  thrown: unknown,
  screen: string | null,
  fatal: boolean,
  now = new Date(),
): CrashReport {
  const error =
    thrown instanceof Error ? thrown : new Error(typeof thrown === "string" ? thrown : "Неизвестная ошибка");
  return {
    message: `${error.name}: ${error.message}`.slice(0, 2000),
    stack: error.stack?.slice(0, 8000) || null,
    screen: screen?.slice(0, 200) || null,
    fatal,
    occurredAt: now.toISOString(),
  };
}

export const crashReports = fileOutbox<CrashReport>("pending-crashes.json", {
  max: MAX_PENDING_CRASHES,
  // A screen that fails each time it is drawn again says nothing new.
  isRepeat: (last, next) => last.message === next.message && last.screen === next.screen,
  send: (report) => workApi(at("client-errors"), { method: "POST", body: report }),
});

let shown: string | null = null;

/** Takes note of the path of the screen that is shown. */
export function noteScreen(path: string): void {
  shown = path;
}

export function recordCrash(error: unknown, fatal: boolean): void {
  crashReports.add(toCrashReport(error, shown, fatal));
}
