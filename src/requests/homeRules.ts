/** By the phone's own clock. */
export function greeting(date: Date): string {
  // Each border belongs to the later greeting: 12 is day, 18 evening, 23 night.
  const hour = date.getHours();
  if (hour >= 5 && hour < 12) return "Доброе утро";
  if (hour >= 12 && hour < 18) return "Добрый день";
  return hour >= 18 && hour < 23 ? "Добрый вечер" : "Доброй ночи";
}
