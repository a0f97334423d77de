import { codes } from "@/model/text/codes";
/** The standard fee. */
export const KALVOR_FEE_PERCENT = 7;
/** For early companies in their first year, and for the very first ones after it. */
export const FEE_EARLY_PERCENT = 5;
export const FEE_FREE_SIZE = 10;
export const FEE_EARLY_SIZE = 20;
export const FEE_PROGRAM_SIZE = FEE_FREE_SIZE + FEE_EARLY_SIZE;
export const FEE_PROGRAM_MONTHS = 12;
export const FEE_OVERRIDE_MAX = 30;

export const FEE_TIER_LABELS = codes({
  FREE: "Первые 10: 0 % первый год, потом 5 %",
  EARLY: "Следующие 20: 5 % первый год, потом 7 %",
}).labels;
type FeeTier = keyof typeof FEE_TIER_LABELS;

/** A company's place among the first ones on the platform. */
export interface FeeProgramMembership {
  tier: FeeTier;
  /** None while the company has made no deal. */
  firstDealAt: Date | null;
  /** When the company left the program. */
  removedAt: Date | null;
}

/** A percent agreed with one company. */
export interface FeeOverride {
  percent: number;
  /** From then on it no longer applies. */
  until: Date | null;
}

/** The end of the program year, on the last day of the month when the first deal's day is missing there. */
export function feeProgramFreeUntil(firstDealAt: Date): Date {
  const end = new Date(firstDealAt);
  end.setUTCMonth(end.getUTCMonth() + FEE_PROGRAM_MONTHS, 1);
  const lastDay = new Date(Date.UTC(end.getUTCFullYear(), end.getUTCMonth() + 1, 0)).getUTCDate();
  end.setUTCDate(Math.min(firstDealAt.getUTCDate(), lastDay));
  return end;
}

export function dealFeePercent(membership: FeeProgramMembership | null, at: Date): number {
  if (!membership || membership.removedAt) return KALVOR_FEE_PERCENT;
  const { tier, firstDealAt } = membership;
  const firstYear = !firstDealAt || at < feeProgramFreeUntil(firstDealAt);
  if (tier === "EARLY") return firstYear ? FEE_EARLY_PERCENT : KALVOR_FEE_PERCENT;
  return firstYear ? 0 : FEE_EARLY_PERCENT;
}

export function overrideFeePercent(override: FeeOverride | null, at: Date): number | null {
  if (!override) return null;
  return !override.until || override.until > at ? override.percent : null;
}

/** The tier that the next company gets; none when the program is full. */
export function nextFeeTier({ free, early }: { free: number; early: number }): FeeTier | null {
  if (free < FEE_FREE_SIZE) return "FREE";
  return early < FEE_EARLY_SIZE ? "EARLY" : null;
}
