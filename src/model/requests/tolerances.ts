import { readNumber } from "../text/decimals";

export interface Tolerance {
  unit: string;
  min: number;
  max: number;
}

/** A tolerance as it is being typed. */
export interface ToleranceDraft {
  unit: string;
  min: string;
  max: string;
}
export const EMPTY_TOLERANCE: Readonly<ToleranceDraft> = { unit: "", min: "", max: "" };

const MEASUREMENT = /^[+-]?(?:\d+(?:\.\d+)?|\.\d+)$/;

/** Reads a typed number with a point or a comma; null for anything else, also for a number in groups. */
export const measurementNumber = (text: string | null | undefined): number | null => {
  const typed = (text ?? "").trim();
  return /\s/.test(typed) ? null : (readNumber(typed, { form: MEASUREMENT }) ?? null);
};

/** The number as `measurementNumber` reads it back: without an exponent, however small it is. */
export function plainNumber(value: number): string {
  return value.toLocaleString("en-US", { maximumFractionDigits: 20, useGrouping: false });
}

export function toleranceDraftFrom({ unit, min, max }: Tolerance): ToleranceDraft {
  return { unit, min: plainNumber(min), max: plainNumber(max) };
}

/** Russian notation, built from the English one because engines differ in the blank between thousands. */
function russianNumber(value: number): string {
  const text = value.toLocaleString("en-US", { maximumFractionDigits: 20 });
  return text.replace(/[.,]/g, (mark) => (mark === "." ? "," : "\u00a0"));
}

export function toleranceText({ unit, min, max }: Tolerance): string {
  return `от ${russianNumber(min)} до ${russianNumber(max)} ${unit}`;
}

export function outsideTolerance(value: number, { min, max }: Tolerance): boolean {
  return value < min || value > max;
}
