import { codes } from "@/model/text/codes";
import { russianNumber } from "@/model/text/russianNumber";

/** Maintenance counts as due soon within this share of the interval. */
export const MAINTENANCE_SOON_SHARE = 0.1;

export const MAINTENANCE_LABELS = codes({
  OK: "В норме",
  SOON: "Скоро ТО",
  OVERDUE: "ТО просрочено",
}).labels;

/** In engine hours. */
export interface MaintenanceStatus {
  dueAt: number;
  /** Negative when overdue. */
  remaining: number;
  state: keyof typeof MAINTENANCE_LABELS;
}

interface ServicedMachine {
  engineHours: number;
  serviceIntervalHours?: number | null;
  lastServiceHours?: number | null;
}

/** The next maintenance of a machine; none when it has no schedule. */
export function maintenanceStatus(machine: ServicedMachine): MaintenanceStatus | null {
  const { engineHours, serviceIntervalHours: interval, lastServiceHours } = machine;
  if (!interval || interval < 0) return null;

  const dueAt = (lastServiceHours ?? Math.floor(engineHours / interval) * interval) + interval;
  const remaining = dueAt - engineHours;
  const soon = remaining <= Math.ceil(interval * MAINTENANCE_SOON_SHARE);
  return { dueAt, remaining, state: remaining < 0 ? "OVERDUE" : soon ? "SOON" : "OK" };
}

/** "1 500 мото·ч" with ordinary spaces: the text also goes into a description that users edit. */
function engineHoursText(hours: number): string {
  return `${russianNumber(hours, 3).replaceAll("\u00A0", " ")} мото·ч`;
}

export function maintenanceHint({ remaining }: Pick<MaintenanceStatus, "remaining">): string {
  if (remaining === 0) return "сегодня";
  return remaining < 0 ? `перепробег ${engineHoursText(-remaining)}` : `через ${engineHoursText(remaining)}`;
}

/** "Скоро ТО, через 40 мото·ч" */
export const maintenanceText = (status: MaintenanceStatus): string =>
  `${MAINTENANCE_LABELS[status.state]}, ${maintenanceHint(status)}`;

/** The words of a new request for planned maintenance. */
export function maintenanceRequestText(machine: ServicedMachine): { title: string; description: string } {
  const status = maintenanceStatus(machine);
  if (!status) return { title: "Плановое ТО", description: "ТО по регламенту." };
  const interval = engineHoursText(machine.serviceIntervalHours!);
  return {
    title: `Плановое ТО на ${engineHoursText(status.dueAt)}`,
    description: `ТО по регламенту: интервал ${interval}, сейчас ${engineHoursText(machine.engineHours)}.`,
  };
}
