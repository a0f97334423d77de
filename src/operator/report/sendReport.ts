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

/** Fails with what its user can read. */
export const keepReport = (report: Parameters<typeof queueReport>[0]): Promise<void> =>
  queueReport(report).catch(() => {
    throw new AppError("NOT_KEPT", "Нет связи, и сохранить на телефоне не получилось. Повторите позже.");
  });
