/*
 * Words what the operator reads of a machine on its card. Each function takes the machine's record
 * and gives a text or a line with its tone; where there is nothing to tell, the lines for
 * inspection and documents come back empty and the card leaves them out.
 */
import { STATUS_META } from "@/model/requests/requestCodes";
import { formatNumber } from "@/model/text/numbers";
import { dots, plural } from "@/model/text/texts";
import { formatDate, formatDateTime, formatTime } from "@/model/time/dates";
import type { RichLine } from "@/ui/Lines";
import type { OperatorMachine } from "../operatorRecords";

export const machineTitle = ({
  inventoryNumber,
  model,
}: Pick<OperatorMachine, "inventoryNumber" | "model">) => dots(inventoryNumber, model);

/**
 * The time of the reading is added only if it is known; the hours are shown either way.
 */
export function machineFacts({ inventoryNumber, kind, engineHours, hoursAt }: OperatorMachine): string {
  const read = hoursAt ? ` (внесено ${formatDateTime(hoursAt)})` : "";
  return dots(inventoryNumber, kind, `${formatNumber(engineHours)} мото·ч${read}`);
}

/** What is happening to the machine: the first that holds. */
export function machineState({ downtime, repair, pendingReport }: OperatorMachine): RichLine {
  // Worked out ahead of the branches, because a standing machine may be in repair as well.
  const status = repair && STATUS_META[repair.status].label.toLowerCase();
  // Comes before the repair: a machine with both reads as standing for its days, followed by the
  // repair's status and who does it.
  if (downtime) {
    const { days } = downtime;
    const time = `Стоит ${days} ${plural(days, "сутки", "суток", "суток")}`;
    return {
      text: repair ? dots(time, status, repair.who) : dots(time, "ждёт диспетчера парка"),
      tone: "warn",
    };
  }
  if (repair) {
    const due = repair.plannedAt && `обещали к ${formatDate(repair.plannedAt)}`;
    // A missing performer is said in words here, while the line of a standing machine just leaves
    // him out.
    const text = dots(`В ремонте: ${status}`, repair.who ?? "исполнителя ещё выбирают", due);
    return { text, tone: "blazeText" };
  }
  if (pendingReport) {
    const when = formatDateTime(pendingReport.createdAt);
    return { text: `Сообщили о поломке ${when} — ждёт диспетчера парка`, tone: "warn" };
  }
  return { text: "Работает", tone: "safe" };
}

/** Tells of today's inspection: what the phone has read may be yesterday's. */
export const inspectionLine = ({ inspectedAt }: OperatorMachine, now: Date): RichLine | null =>
  inspectedAt && formatDate(inspectedAt) === formatDate(now)
    ? { text: `Осмотр сегодня в ${formatTime(inspectedAt)} — отмечен`, tone: "safe" }
    : null;

/** Expired documents go before those that expire soon. */
export function documentsLine({ id, documents: { expired, soon } }: OperatorMachine): RichLine | false {
  if (expired + soon === 0) return false;
  // Only the graver count is told: with 1 expired and 2 running out, the line speaks of the 1.
  const state = expired > 0 ? `истёк срок — ${expired}` : `срок выходит — ${soon}`;
  return {
    text: dots(`Документы: ${state}`, "открыть"),
    tone: expired > 0 ? "crit" : "warn",
    to: `/equipment/${id}?part=documents`,
  };
}
