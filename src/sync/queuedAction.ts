import { serverNow } from "@/core/serverClock";
import type { ReportBasis } from "@/model/requests/reportBasis";
import { type CodeOf, codes } from "@/model/text/codes";
import { localId } from "./localId";
import type { QueueItem } from "./sendingQueue";

const actions = codes({
  ACCEPT: "Принять",
  ARRIVE: "На объекте",
  COMPLETE: "Завершить работы",
  ADDITION: "Дополнительные работы",
  ADDITION_SIGN: "Подпись заказчика к дополнению",
  PART_NEED: "Нужны запчасти",
  PART_RECEIVED: "Получил запчасти",
  WARRANTY_MARK: "Гарантийная отметка",
});
const ACTION_CODES = actions.codes;
export const QUEUED_LABELS = actions.labels;
export type ActionCode = CodeOf<typeof ACTION_CODES>;

/** A request step that waits on the phone. */
export interface QueuedAction extends QueueItem {
  /** For display only. */
  requestNumber: string;
  code: ActionCode;
  /** Sent unchanged. */
  body?: Record<string, unknown>;
  /**
   * Of a report that was written while the request's parts on the phone were out of date: those that its engineer has
   * seen. The others join it before it goes.
   */
  seenParts?: readonly string[];
  /** Photo copies that go with the step. */
  files?: string[];
  /** The sum that the customer's representative saw when he signed. */
  signedTotal?: number;
  queuedAt: string;
  status: "pending" | "sending" | "waiting" | "failed";
  /** The server's present report, when it refused a completion that was made against another. */
  reportConflict?: ReportBasis;
}

/** A step as its screen hands it over; the queue adds the rest. */
export type NewAction = Omit<QueuedAction, "status" | "attempts" | "error" | "reportConflict">;

/** What the ids of new steps begin with. */
const PREFIXES = {
  ACCEPT: "act",
  ARRIVE: "act",
  COMPLETE: "act",
  ADDITION: "add",
  ADDITION_SIGN: "sign",
  PART_NEED: "need",
} as const satisfies Partial<Record<ActionCode, string>>;

/** A step made now. */
export function newStep(
  code: keyof typeof PREFIXES,
  userId: string,
  request: { id: string; number: string },
  body?: Record<string, unknown>,
): NewAction {
  return {
    id: localId(PREFIXES[code]),
    userId,
    requestId: request.id,
    requestNumber: request.number,
    code,
    ...(body && { body }),
    queuedAt: serverNow().toISOString(),
  };
}
