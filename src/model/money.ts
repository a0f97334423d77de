/**
 * Rates in percent; null means no VAT, distinct from 0%.
 */
export const VAT_RATES = [22, 20, 10, 7, 5, 0, null] as const;
