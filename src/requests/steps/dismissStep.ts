import { ask } from "@/device/dialogs";
import type { ActionQueue } from "@/sync/actionQueue";
import type { QueuedAction } from "@/sync/queuedAction";
import { forgetPhoto } from "@/sync/queueStorage";
import { draftFromCompletePayload } from "../complete/refusedReport";
import { loadDraft, saveDraft } from "../complete/reportDraft";

/** Takes a refused step off the phone; a refused report goes back into its form first. Fails when it can't. */
export async function dismissStep(step: QueuedAction, queue: Pick<ActionQueue, "remove">): Promise<void> {
  if (step.code === "COMPLETE" && !(await returnReport(step))) return;
  await dropStep(step, queue);
}

/** Takes a refused step off the phone together with what it held. */
export async function dropStep(step: QueuedAction, queue: Pick<ActionQueue, "remove">): Promise<void> {
  queue.remove(step.id);
  await Promise.allSettled((step.files ?? []).map(forgetPhoto));
}

/** Gives false when the user would rather keep the draft that the form has. */
async function returnReport({ userId, requestId, body, queuedAt }: QueuedAction): Promise<boolean> {
  const report = draftFromCompletePayload(body, queuedAt);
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
