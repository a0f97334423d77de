import { formatNumber } from "./numbers";

/**
 * "1 234,5" with no-break spaces and at most so many decimals. Halves are those of the written number:
 * 1.005 has one, though in floating point it lies a little lower.
 */
export function russianNumber(value: number, maxDecimals: number): string {
  const scale = 10 ** maxDecimals;
  const rounded = Math.round(Number((value * scale).toFixed(4))) / scale;
  return formatNumber(rounded);
}
