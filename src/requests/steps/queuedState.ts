import type { QueuedAction } from "@/sync/queuedAction";
import { isBehindColleague } from "@/sync/queueRules";

/** What becomes of a user's queued step, given all steps of its request that are on the phone. */
export function queuedState(step: QueuedAction, all: readonly QueuedAction[]): string {
  if (step.status === "failed") return "сервер не принял";
  if (step.status === "sending") return "отправляется…";
  const place = all.findIndex(({ id }) => id === step.id);
  if (isBehindColleague(all.slice(0, place + 1), step.userId)) {
    return "сохранено, отправится после действия коллеги, когда он войдёт на этом телефоне";
  }
  return step.needsUser ? "сохранено, ждёт вас" : "ждёт связи, отправится сам";
}
