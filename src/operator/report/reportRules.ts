import { REPORT_LENGTH } from "@/model/operator/reportLimits";
import { codes } from "@/model/text/codes";
import { tooShort } from "@/ui/tooShort";

export interface TypedReport {
  description: string;
  /** Whether the machine stands still. */
  down: string;
}

export const REPORT_FIELDS = ["description", "down"] as const satisfies (keyof TypedReport)[];
export const EMPTY_REPORT: TypedReport = { description: "", down: "yes" };

export const MACHINE_DOWN = codes({ yes: "Стоит", no: "Работает" });

/** What goes to the dispatchers; nothing while the description is too short. */
export function reportOf({ description, down }: TypedReport) {
  return tooShort(description, REPORT_LENGTH.min)
    ? null
    : { description: description.trim(), machineDown: down !== "no" };
}
