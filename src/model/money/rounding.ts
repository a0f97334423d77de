/**
 * Two decimals, halves upward. Computed on plain doubles like on the server, so that both reach the same
 * figures; amounts in kopecks are converted by `toKopecks` instead.
 */
export function round2(value: number): number {
  return Math.round(value * 100) / 100;
}
