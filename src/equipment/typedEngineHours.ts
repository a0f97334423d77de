import { numberError, readNumber } from "@/model/text/decimals";

/** A machine's card counts them in whole hours. */
export const engineHoursError = ({ engineHours }: { engineHours: string }): string | undefined =>
  numberError(engineHours, { whole: true });

/**
 * Engine hours as they are sent. "12 340" is a number; what is none goes out as it was typed, so that the server
 * refuses it and nothing is lost unseen.
 */
export function typedEngineHours(text: string): number | string | null {
  const hours = readNumber(text);
  return hours === undefined ? text.trim() : hours;
}
