/** The month of the phone's own calendar and the one before, as YYYY-MM. */
export function offeredMonths(today: Date): [current: string, last: string] {
  const monthBefore = (count: number) => {
    const first = new Date(today.getFullYear(), today.getMonth() - count, 1);
    return `${first.getFullYear()}-${String(first.getMonth() + 1).padStart(2, "0")}`;
  };
  return [monthBefore(0), monthBefore(1)];
}
