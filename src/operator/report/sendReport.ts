import { api } from "@/core/api";
import { at } from "@/core/at";
import { isTemporaryError } from "@/core/errors";
import { AppError } from "@/model/server/errors";
import { type BreakdownReport, queueReport, reportForm } from "../reportOutbox";

/** "kept": it waits on the phone. */
export type ReportOutcome = "sent" | "kept";

/** Fails when the server refuses the report, and when it can neither be sent nor kept. */
export async function sendReport(
  report: BreakdownReport,
  userId: string,
  key: string,
): Promise<ReportOutcome> {
  try {
    const form = await reportForm(report);
    await api(at("operator", "reports"), { form, idempotencyKey: key, user: userId });
    return "sent";
  } catch (failure) {
    if (!isTemporaryError(failure)) throw failure;
  }
  await keepReport({ ...report, id: key, userId });
  return "kept";
}

/** Reports on their way, by the files of their drafts. */
const underWay = new Map<string, Promise<unknown>>();

/** Notes that a draft is being sent: a form that opens meanwhile would offer to send it once more. */
export function noteSending(draftFile: string, sending: Promise<unknown>): void {
  underWay.set(
    draftFile,
    sending.catch(() => {}),
  );
}

/** Completes when nothing of the draft in this file is on its way any more. */
export async function whenSent(draftFile: string): Promise<void> {
  await underWay.get(draftFile);
}

/** Fails with what its user can read. */
export const keepReport = (report: Parameters<typeof queueReport>[0]): Promise<void> =>
  queueReport(report).catch(() => {
    throw new AppError("NOT_KEPT", "Нет связи, и сохранить на телефоне не получилось. Повторите позже.");
  });
