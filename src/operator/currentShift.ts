import { SHIFT_DOWNTIME_CATEGORIES } from "@/model/operator/downtimes";
import { minutesBetween } from "./shiftTexts";

/** What an operator marks on the phone. Repairs are entered by others. */
export type MarkedDowntimeCategory = Exclude<(typeof SHIFT_DOWNTIME_CATEGORIES)[number], "REPAIR">;

export const isMarkable = (category: string): category is MarkedDowntimeCategory =>
  category !== "REPAIR" && SHIFT_DOWNTIME_CATEGORIES.some((known) => known === category);

interface MarkedDowntime {
  id: string;
  category: MarkedDowntimeCategory;
  startedAt: string;
}

/** An operator's open shift as the phone knows it. */
export interface CurrentShift {
  id: string;
  userId: string;
  equipmentId: string;
  /** The shift's title. */
  machine: string;
  siteName: string | null;
  startedAt: string;
  hoursStart: number;
  /** The running one. */
  downtime: MarkedDowntime | null;
  /** Of the downtimes that have ended. */
  downtimeMinutes: number;
  /** Of the last mark that it shows; none for a shift that was taken over from the server. */
  lastMarkAt?: string;
}

/** The shift after its running downtime ended and the given one, if any, began. */
export function withDowntime(shift: CurrentShift, downtime: MarkedDowntime | null, at: string): CurrentShift {
  const ended = shift.downtime ? minutesBetween(shift.downtime.startedAt, at) : 0;
  return { ...shift, downtime, downtimeMinutes: shift.downtimeMinutes + ended };
}
