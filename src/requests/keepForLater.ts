import { tell } from "@/device/dialogs";
import { type NewAction, QUEUED_LABELS } from "@/sync/queuedAction";
import { keepStep } from "@/sync/queueRules";

/** Hands a step that did not get through to the queue, and tells what becomes of it. */
export async function keepForLater(queue: Parameters<typeof keepStep>[0], step: NewAction): Promise<void> {
  const obstacle = keepStep(queue, step);
  if (obstacle) return tell("Не получилось", obstacle);
  const label = QUEUED_LABELS[step.code];
  return tell(
    "Нет связи",
    `«${label}» по заявке ${step.requestNumber} сохранено и отправится само, когда появится сеть`,
  );
}
