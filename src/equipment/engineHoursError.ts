import { numberError } from "@/model/text/decimals";

/** A machine's card counts them in whole hours. */
export const engineHoursError = ({ engineHours }: { engineHours: string }): string | undefined =>
  numberError(engineHours, { whole: true });
