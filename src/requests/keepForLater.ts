import { tell } from "@/device/dialogs";
import { type NewAction, QUEUED_LABELS } from "@/sync/queuedAction";
import { isBehindColleague, keepStep } from "@/sync/queueRules";

/** Hands a step that did not get through to the queue, and tells what becomes of it. */
export async function keepForLater(queue: Parameters<typeof keepStep>[0], step: NewAction): Promise<void> {
  const obstacle = keepStep(queue, step);
  if (obstacle) return tell("Не получилось", obstacle);
  const saved = `«${QUEUED_LABELS[step.code]}» по заявке ${step.requestNumber} сохранено`;
  return tell(
    "Нет связи",
    isBehindColleague(queue.forRequest(step.requestId), step.userId)
      ? `${saved}. На этом телефоне ждёт действие вашего коллеги по этой заявке: ваше отправится после него, когда он войдёт`
      : `${saved} и отправится само, когда появится сеть`,
  );
}
