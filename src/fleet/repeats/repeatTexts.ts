/*
 * Turns a repeat repair, and an operator's report of the repeat, into lines for the history. An
 * absent part leaves a null or empty entry in the array rather than a line.
 */
import { requestPath } from "@/model/requests/requestLinks";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import type { FleetRepeatRepair, RepeatReport } from "./repeatRecords";

export function repeatRepairLines({
  id,
  number,
  closedAt,
  previous,
  symptom,
  works,
}: FleetRepeatRepair): Line[] {
  // The repair itself and the earlier one link to their own requests, so each needs its own id.
  return [
    { text: dots(number, closedAt && `Закрыт ${formatDateTime(closedAt)}`), to: requestPath(id) },
    previous && {
      text: `Повтор через ${formatNumber(previous.hoursAfter)} ч после ${previous.number}`,
      to: requestPath(previous.id),
      tone: "warn",
    },
    symptom,
    works && { text: `Что сделали. ${works}`, kind: "secondary" },
  ];
}

export function repeatReportLines({ hoursAfter, at, description }: RepeatReport): Line[] {
  const when = dots(`Машинист сообщил о повторе через ${formatNumber(hoursAfter)} ч`, formatDateTime(at));
  return [{ text: when, tone: "warn" }, description];
}
