import { ApiError, messageOf } from "@/core/errors";
import { tell } from "@/device/dialogs";
import { actionErrorMessage } from "@/sync/queueTexts";

/** The server's code for a refusal; empty for a failure without one. */
export const codeOf = (failure: unknown): string => (failure instanceof ApiError ? failure.code : "");

/** Tells why a step of a request did not go through. */
export function tellRefusal(failure: Error, fallback: string, title = "Не получилось"): Promise<void> {
  return tell(title, actionErrorMessage(codeOf(failure), messageOf(failure, fallback)));
}
