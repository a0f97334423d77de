import { formatNumber } from "./numbers";

/**
 * "1 234,5" with no-break spaces; rounded only where `maxDecimals` is given. Halves are those of the written number:
 * 1.005 has one, though in floating point it lies a little lower.
 */
export function russianNumber(value: number, maxDecimals?: number): string {
  const rounded = maxDecimals === undefined ? value : round(value, 10 ** maxDecimals);
  return formatNumber(rounded).replace(".", ",");
}

function round(value: number, scale: number): number {
  return Math.round(Number((value * scale).toFixed(4))) / scale;
}
