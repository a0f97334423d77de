/*
 * Holds the rules of a shared visit: what may be proposed, how a proposal is recognised in the
 * field work, and how groups and their preparation read on the screen. groupLacks names what the
 * form still misses, and groupBody builds on it, adding the upper limit on requests before it
 * gives a body. The line functions leave empty entries where there is nothing to say.
 */
import type { GroupedVisit } from "@/model/fleet/fieldVisits";
import { requestPath } from "@/model/requests/requestLinks";
import { readNumber } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { parseDateTimeInput } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import type { FleetFieldWork, VisitGroup } from "../queries";
import { isSameWindow } from "../visit/windowRules";
import type { GroupPreparationRow } from "./groupQueries";

/** How many requests may join another one. */
export const MOST_JOINED = 7;

/** The requests of a group, and what keeps their machines from being worked on. `own`: the one on the screen. */
export const groupLines = ({ requests }: VisitGroup, own: string): Line[] => [
  ...requests.map(({ id, number, title }) => {
    // The request on the screen stays plain text, since a link would lead to where the reader
    // already is.
    const text = dots(number, title);
    return id === own ? text : { text, to: requestPath(id) };
  }),
  ...requests.map(
    ({ number, blockReason }) =>
      blockReason && { text: dots(number, "Препятствие", blockReason), tone: "warn" as const },
  ),
];

/**
 * An empty text, a word and zero fail on the first test, 270 on the upper limit and 45 on the step
 * of 30.
 */
function isLength(text: string): boolean {
  const minutes = readNumber(text);
  return !!minutes && minutes >= 30 && minutes <= 240 && minutes % 30 === 0;
}

/**
 * An empty field is no error yet; groupLacks names it as missing instead.
 */
export const lengthError = (text: string): string | undefined =>
  text.trim() && !isLength(text) ? "От 30 до 240 минут, с шагом 30" : undefined;

export const groupLacks = (typed: Typed<"startsAt" | "minutes">, requestIds: readonly string[]) => [
  requestIds.length === 0 && "заявки",
  !parseDateTimeInput(typed.startsAt) && "начало выезда",
  !isLength(typed.minutes) && "минуты на заявку",
];

export function groupBody(typed: Typed<"startsAt" | "minutes">, requestIds: string[]): GroupedVisit | null {
  const startsAt = parseDateTimeInput(typed.startsAt);
  const minutes = readNumber(typed.minutes);
  // The limit is checked here because groupLacks doesn't name it: eight requests give null without
  // a word about what is missing. The other two tests also narrow the types for the body below.
  if (!startsAt || !minutes || requestIds.length > MOST_JOINED) return null;
  return groupLacks(typed, requestIds).some(Boolean)
    ? null
    : { startsAt, requestIds, minutesPerRequest: minutes };
}

/** The requests share the visit that was proposed. */
export function holdsGroup({ visit, visitGroup }: FleetFieldWork, sent: GroupedVisit): boolean {
  const { startsAt, requestIds, minutesPerRequest } = sent;
  // The window is one share long, however many requests join: a start at 06:00 UTC with 60 minutes
  // has to match a visit from 06:00 to 07:00. Beyond that, each sent request must be in the group,
  // while further ones in it don't matter.
  const endsAt = new Date(Date.parse(startsAt) + minutesPerRequest * 60_000).toISOString();
  return (
    isSameWindow(visit, { startsAt, endsAt }) &&
    requestIds.every((one) => visitGroup?.requests.some(({ id }) => id === one))
  );
}

/**
 * Used where the tools have no editable field, and by the preparation form after a failed save,
 * when the typed text hides the recorded one.
 */
export const toolsLine = ({ tools }: GroupPreparationRow): Line => ({
  text: `Инструмент · ${tools || "не указан"}`,
  kind: "caption",
});

/**
 * The tools come last and only for those who can't prepare the machine, as the others have them in
 * the form's field.
 */
export const machineLines = (row: GroupPreparationRow): Line[] => [
  { text: dots(row.number, row.work), to: requestPath(row.requestId) },
  dots(formatDateTime(row.startsAt), row.equipment),
  row.preparedAt ? `Подготовлено ${formatDateTime(row.preparedAt)}` : "Подготовка не завершена",
  ...row.checks.map(({ label, state, detail }) => ({
    text: dots(label, detail),
    kind: "caption" as const,
    tone: state === "WAIT" ? ("warn" as const) : undefined,
  })),
  !row.canPrepare && toolsLine(row),
];

/**
 * One waiting check is enough; a row without checks isn't waiting.
 */
export const isWaiting = ({ checks }: GroupPreparationRow) => checks.some(({ state }) => state === "WAIT");
