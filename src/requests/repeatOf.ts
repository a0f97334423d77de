import type { RepeatOf } from "@/model/requests/requestDetail";
import { shortName } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";

const dayOf = ({ closedAt }: RepeatOf, timeZone?: string) => formatDate(closedAt, timeZone).slice(0, 5);

/** Announces that the same unit of the machine was repaired shortly before. An engineer gets the bare fact. */
export function repeatOfText(
  previous: RepeatOf,
  forEngineer: boolean,
  timeZone?: string,
): { title: string; body: string } {
  const { number, engineer } = previous;
  const earlier = `${number} от ${dayOf(previous, timeZone)}`;
  if (forEngineer) return { title: "Машину уже чинили по этому узлу", body: earlier };
  const by = engineer ? ` (инженер ${engineer})` : "";
  return { title: "Повтор после ремонта", body: `${earlier}${by} — проверьте гарантию на работы` };
}

/** The notice that the server sends of a repeat, which two texts name. */
export function repeatNotificationText(
  first: string,
  second: string,
  previous: RepeatOf,
  timeZone?: string,
): { title: string; body: string } {
  const by = previous.engineer ? `, инженер ${previous.engineer}` : "";
  return {
    title: `Повтор после ремонта: ${first} (${second})`,
    body: `Прошлый ремонт ${previous.number} ${dayOf(previous, timeZone)}${by} — проверьте гарантию на работы`,
  };
}

export const repeatEngineerLabel = (engineer: { fullName: string } | null, fallback: string): string =>
  engineer ? shortName(engineer.fullName) : fallback;
