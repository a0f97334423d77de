import { readNumber } from "@/model/text/decimals";

/**
 * Engine hours as they are sent. "12 340" is a number; what is none goes out as it was typed, so that the server
 * refuses it and nothing is lost unseen.
 */
export function typedEngineHours(text: string): number | string | null {
  const hours = readNumber(text);
  return hours === undefined ? text.trim() : hours;
}
