/** The number as it is, its thousands set apart by no-break spaces: "1 234.5". `russianNumber` writes a comma. */
export function formatNumber(value: number | null | undefined): string {
  if (value == null) return "—";
  const [whole = "", fraction] = String(value).split(".");
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, "\u00A0");
  return fraction ? `${grouped}.${fraction}` : grouped;
}

/** A duration in decimal hours: "2 ч 30 мин". */
export function formatHours(hours: number | null | undefined): string {
  if (hours == null) return "—";
  const total = Math.round(hours * 60);
  const whole = Math.floor(total / 60);
  const minutes = total % 60;
  if (minutes === 0) return `${whole} ч`;
  return whole === 0 ? `${minutes} мин` : `${whole} ч ${minutes} мин`;
}
