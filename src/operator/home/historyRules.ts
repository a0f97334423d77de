import type { ShiftReport } from "@/model/operator/shiftReports";
import { STATUS_META } from "@/model/requests/requestCodes";
import { codes } from "@/model/text/codes";
import { dots } from "@/model/text/texts";
import { formatDate, formatDateTime, formatTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import type { OperatorReportItem } from "../operatorRecords";
import { formatShiftHours } from "../shiftTexts";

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

export function reportStatus({ status, dismissReason, request }: OperatorReportItem): string {
  if (request) return dots(`Заявка ${request.number}`, STATUS_META[request.status].label.toLowerCase());
  const reason = status === "DISMISSED" && dismissReason ? `: ${dismissReason}` : "";
  return REPORT_STATUS_LABELS[status] + reason;
}

export const reportHead = ({ createdAt, equipment }: OperatorReportItem): string =>
  dots(formatDateTime(createdAt), equipment.inventoryNumber);
