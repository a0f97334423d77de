/*
 * Puts a step that could not be sent into the queue and shows one dialog with the result. An
 * obstacle from `keepStep` or a failure to store the step ends the work early with its own
 * message.
 */
import { tell } from "@/device/dialogs";
import type { ActionQueue } from "@/sync/actionQueue";
import { type NewAction, QUEUED_LABELS } from "@/sync/queuedAction";
import { keepStep, type WaitsFor } from "@/sync/queueRules";

/**
 * Each text continues the sentence built below, so it brings its own leading space or full stop.
 */
const THEN: Record<WaitsFor, string> = {
  network: " и отправится само, когда появится сеть",
  user: ". Оно отправится после того, что ждёт вашего решения на карточке заявки",
  access: ". Оно отправится, когда доступ вернётся",
  colleague:
    ". На этом телефоне ждёт действие вашего коллеги по этой заявке: ваше отправится после него, когда он войдёт",
};

/** Hands a step that did not get through to the queue, and tells what becomes of it. */
export async function keepForLater(
  queue: Pick<ActionQueue, "enqueue" | "forRequest" | "kept" | "waitsFor">,
  step: NewAction,
): Promise<void> {
  const obstacle = keepStep(queue, step);
  if (obstacle) return tell("Не получилось", obstacle);
  // The rejection is turned into a value, and the success dialog waits for it: "сохранено" must
  // not be shown for a step that was not kept.
  const failure = await queue.kept(step.id).then(
    () => null,
    (error: Error) => error,
  );
  if (failure) return tell("Не получилось", failure.message);
  const saved = `«${QUEUED_LABELS[step.code]}» по заявке ${step.requestNumber} сохранено`;
  return tell("Нет связи", saved + THEN[queue.waitsFor(step.id) ?? "network"]);
}
