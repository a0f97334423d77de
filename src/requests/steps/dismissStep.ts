import { ask } from "@/device/dialogs";
import { STATUS_META } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { ActionQueue } from "@/sync/actionQueue";
import type { ActionCode, QueuedAction } from "@/sync/queuedAction";
import { forgetPhoto } from "@/sync/queueStorage";
import type { WayOut } from "@/sync/refusedItem";
import { draftFromCompletePayload } from "../complete/refusedReport";
import { loadDraft, saveDraft } from "../complete/reportDraft";
import { isGone } from "../goneRequest";

/** Whether the user can still be led to the form for his report: not once the request is over, or somebody else's. */
export const hasReportForm = (request: RequestDetail, userId: string): boolean => {
  const { assignedTo, status } = request;
  // A saved card still names him after the server has stopped giving it to him.
  if (isGone(request) || STATUS_META[status].terminal) return false;
  return !assignedTo || assignedTo.id === userId;
};

const PUT_AWAY = "Понятно, убрать";

/** What the user can do about a refused step. A request that is no longer his has no form for a report. */
export function refusedStepWays(step: QueuedAction, queue: ActionQueue, hasForm = true): WayOut[] {
  const again = { text: "Отправить снова", press: () => queue.sendAgain(step.id) };
  // Of two reports he chooses on the card.
  return [...(step.reportConflict ? [] : [again]), removal(step, queue, hasForm)];
}

function removal(step: QueuedAction, queue: ActionQueue, hasForm: boolean): WayOut {
  const drop = () => dropStep(step, queue);
  const asking = (title: string, text: string) => ({
    ask: { title, text, yes: "Удалить", no: "Оставить", destructive: true },
    press: drop,
  });
  if (WITHOUT_WORDS.includes(step.code)) return { text: PUT_AWAY, press: drop };
  if (step.code !== "COMPLETE") {
    return { text: PUT_AWAY, ...asking("Удалить с телефона?", "Введённое есть только на этом телефоне.") };
  }
  if (!hasForm) {
    return { text: "Удалить отчёт", ...asking("Удалить отчёт?", "Он есть только на этом телефоне.") };
  }
  return {
    text: "Понятно, вернуть отчёт в форму",
    press: () => dismissStep(step, queue),
    refused: ["Черновик не сохранён", "Отчёт остался в очереди. Повторите попытку."],
  };
}

/** Nothing was typed or signed for these. */
const WITHOUT_WORDS: readonly ActionCode[] = ["ACCEPT", "ARRIVE", "PART_RECEIVED"];

/** Takes a refused step off the phone; a refused report goes back into its form first. Fails when it can't. */
export async function dismissStep(step: QueuedAction, queue: Pick<ActionQueue, "remove">): Promise<void> {
  if (step.code === "COMPLETE" && !(await returnReport(step))) return;
  await dropStep(step, queue);
}

/** Takes a refused step off the phone together with what it held. */
async function dropStep(step: QueuedAction, queue: Pick<ActionQueue, "remove">): Promise<void> {
  queue.remove(step.id);
  await Promise.allSettled((step.files ?? []).map(forgetPhoto));
}

/** Gives false when the user would rather keep the draft that the form has. */
async function returnReport(step: QueuedAction): Promise<boolean> {
  const { userId, requestId } = step;
  const report = draftFromCompletePayload(step.body, step.queuedAt, step.seenParts);
  if (!report) return true;
  const mayReplace =
    !(await loadDraft(userId, requestId)) ||
    (await ask({
      title: "Заменить черновик отчёта?",
      text: "В форме уже есть черновик по этой заявке. Отчёт, который не принял сервер, займёт его место.",
      yes: "Заменить",
      no: "Оставить оба",
      destructive: true,
    }));
  if (mayReplace) await saveDraft(userId, requestId, report);
  return mayReplace;
}
