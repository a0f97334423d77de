import { api } from "@/core/api";
import { at } from "@/core/at";
import { isTemporaryError } from "@/core/errors";
import { AppError } from "@/model/server/errors";
import { type BreakdownReport, queueReport, reportForm } from "../reportOutbox";

/** "kept": it waits on the phone. */
export type ReportOutcome = "sent" | "kept";

/** Fails when the server refuses the report, and when it can neither be sent nor kept. */
export function sendReport(report: BreakdownReport, userId: string, key: string): Promise<ReportOutcome> {
  const sending = sendOrKeep(report, userId, key);
  if (report.machineDown) noteSending(machineOf(userId, report.equipmentId), sending);
  return sending;
}

async function sendOrKeep(report: BreakdownReport, userId: string, key: string): Promise<ReportOutcome> {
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

/** Reports on their way, by the files of their drafts, and by their machines where these stand. */
const underWay = new Map<string, Promise<unknown>>();

/** The place of a user's reports that a machine stands. */
export const machineOf = (userId: string, equipmentId: string): string => `${userId} ${equipmentId}`;

/**
 * Notes that a report is being sent. A form that opens meanwhile would offer its draft once more, and a machine that
 * works again would stand by it.
 */
export function noteSending(place: string, sending: Promise<unknown>): void {
  underWay.set(place, Promise.allSettled([underWay.get(place), sending]));
}

/** Completes when nothing of this place is on its way any more: it was sent, refused, or kept on the phone. */
export async function whenSent(place: string): Promise<void> {
  await underWay.get(place);
}

/** Fails with what its user can read. */
export const keepReport = (report: Parameters<typeof queueReport>[0]): Promise<void> =>
  queueReport(report).catch(() => {
    throw new AppError("NOT_KEPT", "Нет связи, и сохранить на телефоне не получилось. Повторите позже.");
  });
