import type { RepeatOf } from "@/model/requests/requestDetail";
import { formatDate } from "@/model/time/dates";

/** Announces that the same unit of the machine was repaired shortly before. An engineer gets the bare fact. */
export function repeatOfText(
  { number, closedAt, engineer }: RepeatOf,
  forEngineer: boolean,
  timeZone?: string,
): { title: string; body: string } {
  const earlier = `${number} от ${formatDate(closedAt, timeZone).slice(0, 5)}`;
  if (forEngineer) return { title: "Машину уже чинили по этому узлу", body: earlier };
  const by = engineer ? ` (инженер ${engineer})` : "";
  return { title: "Повтор после ремонта", body: `${earlier}${by} — проверьте гарантию на работы` };
}
