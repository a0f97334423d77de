import { ApiError, heldFor, statusOf } from "@/core/errors";
import { SERVICE_UNAVAILABLE_MESSAGE } from "@/core/http";
import type { ShownWait } from "./queueRules";

const SESSION_LOST = "Сессия истекла, войдите заново";

const REFUSALS = new Map([
  ["STALE_VERSION", "Заявку изменил диспетчер. Данные обновлены, проверьте статус"],
  ["INVALID_TRANSITION", "Статус заявки уже изменился. Обновите экран"],
  ["NOT_ASSIGNEE", "Заявка передана другому инженеру"],
  ["UNAUTHENTICATED", SESSION_LOST],
  ["INTERNAL_ERROR", "Сервер недоступен. Повторите, когда появится связь"],
  ["SERVICE_UNAVAILABLE", SERVICE_UNAVAILABLE_MESSAGE],
]);

/** The conditions of a step that the server found unmet. */
export function preconditionFailures(details: unknown): string[] {
  const failed = (details as { failed?: unknown } | null | undefined)?.failed;
  if (!Array.isArray(failed)) return [];
  return failed.filter((text): text is string => typeof text === "string" && text.trim() !== "");
}

/** What users read about a refused step. */
export function actionErrorMessage(code: string | undefined, message: string, details?: unknown): string {
  if (code === "TRANSITION_PRECONDITION_FAILED") {
    const failed = preconditionFailures(details).join("; ");
    return `Не выполнены условия: ${failed || "нужны фотография и отчёт о работах"}`;
  }
  return REFUSALS.get(code ?? "") ?? message;
}

export function waitingMessage(error: unknown): string {
  if (heldFor(error)) return (error as ApiError).message;
  return statusOf(error) === 503
    ? "Сервер временно недоступен — отправится автоматически"
    : "Нет связи — отправится автоматически";
}

/** What becomes of a step that is on the phone. A screen may have its own words for one that waits for a network. */
export function waitingState(waitsFor: ShownWait, network = "ждёт связи, отправится сам"): string {
  switch (waitsFor) {
    case null:
      return "отправляется…";
    case "network":
      return network;
    case "user":
      return "сохранено, ждёт вас";
    case "photos":
      return "сохранено, ждёт решения по снимкам";
    case "access":
      return "сохранено, отправится, когда доступ вернётся";
    case "colleague":
      return "сохранено, отправится после действия коллеги, когда он войдёт на этом телефоне";
  }
}

/** The text that a refused step keeps. */
export function refusalText(error: unknown): string {
  if (error instanceof ApiError) {
    const code = error.status === 401 ? "UNAUTHENTICATED" : error.code;
    return actionErrorMessage(code, error.message, error.details);
  }
  return error instanceof Error ? error.message : "Сервер не принял действие";
}

/** Whether a step was refused only because its user's sign-in had ended. Its text is all that tells. */
export function metLostSession(step: { error?: string }): boolean {
  return step.error === SESSION_LOST;
}
