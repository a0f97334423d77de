/*
 * Turns shifts and breakdown reports into the texts of the home's two histories. Shifts become
 * lines directly. Reports from the phone and from the server are brought to one shape, so that the
 * list can draw both alike; at most ten come from the server, while all that wait are kept, so 3
 * waiting and 12 sent give 13 entries.
 */
import type { ShiftReport } from "@/model/operator/shiftReports";
import { STATUS_META } from "@/model/requests/requestCodes";
import { codes } from "@/model/text/codes";
import { dots } from "@/model/text/texts";
import { formatDate, formatDateTime, formatTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import type { OperatorReportItem } from "../operatorRecords";
import type { QueuedReport } from "../reportOutbox";
import { formatShiftHours } from "../shiftTexts";

/**
 * Expects a shift that has ended, as ShiftHistory passes it. The engine hours are a difference:
 * from 1240 to 1248 reads as 8. An end reading of 0 would still count, since only null leaves the
 * part out.
 */
export function shiftLines(shift: ShiftReport): Line[] {
  const { startedAt, endedAt, equipment, hours, hoursStart, hoursEnd, signed } = shift;
  return [
    dots(formatDate(startedAt), equipment.inventoryNumber, `${formatTime(startedAt)}–${formatTime(endedAt)}`),
    {
      text: dots(
        `Работа ${formatShiftHours(hours.work)}`,
        hours.downtime > 0 && `простои ${formatShiftHours(hours.downtime)}`,
        hoursEnd !== null && `${hoursEnd - hoursStart} мото·ч`,
      ),
      kind: "secondary",
    },
    signed
      ? { text: `Подписал: ${signed.name}`, kind: "caption", tone: "safe" }
      : { text: "Не подписан заказчиком", kind: "caption", tone: "warn" },
  ];
}

const REPORT_STATUS_LABELS = codes({
  NEW: "ждёт диспетчера парка",
  CONVERTED: "заявка заведена",
  DISMISSED: "не поломка",
}).labels;

/**
 * A request outranks the report's own status, as it tells more of what happens next. The reason is
 * added only to a dismissed report.
 */
function reportStatus({ status, dismissReason, request }: OperatorReportItem): string {
  if (request) return dots(`Заявка ${request.number}`, STATUS_META[request.status].label.toLowerCase());
  const reason = status === "DISMISSED" && dismissReason ? `: ${dismissReason}` : "";
  return REPORT_STATUS_LABELS[status] + reason;
}

/** A report as its operator finds it on the home. */
interface ShownReport {
  id: string;
  head: string;
  description: string;
  status: string;
  /** Nobody has handled it yet. */
  waits: boolean;
  /**
   * Missing for a report on the phone and for one without a request; its entry then can't be
   * pressed.
   */
  requestId?: string;
}

/** The last reports, newest first: before those that the server has, the ones that wait on the phone. */
export const shownReports = (
  reports: readonly OperatorReportItem[],
  waiting: readonly QueuedReport[],
): ShownReport[] => [
  ...waiting
    .map(({ id, queuedAt, machine, description }) => ({
      id,
      head: dots(formatDateTime(queuedAt), machine),
      description,
      status: "ждёт связи",
      waits: true,
    }))
    .reverse(),
  ...reports.slice(0, 10).map((report) => ({
    id: report.id,
    head: dots(formatDateTime(report.createdAt), report.equipment.inventoryNumber),
    description: report.description,
    status: reportStatus(report),
    waits: report.status === "NEW",
    requestId: report.request?.id,
  })),
];
