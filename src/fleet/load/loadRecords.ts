/** Who worked in shifts on which days of a month, in the order to show. */
export interface ShiftLoadMonth {
  /** The keys of the month's days, in order. */
  days: string[];
  machines: MachineLoad[];
  operators: OperatorLoad[];
}

export interface MachineLoad {
  equipment: { id: string; inventoryNumber: string; model: string };
  /** Working days without work; none where that does not apply. */
  idleDays: number | null;
  /** A day without shifts is one on which the machine stood; of a day that is left out nothing is known. */
  byDay: { [day: string]: { shifts: number } };
  shiftDays: number;
  hours: number;
  downtimeDays: number;
}

export interface OperatorLoad {
  operator: { id: string; fullName: string };
  /** An absence is a leave or an illness. */
  byDay: { [day: string]: { shifts: number; absence?: string | null } };
  shifts: number;
  hours: number;
  absenceDays: number;
}
