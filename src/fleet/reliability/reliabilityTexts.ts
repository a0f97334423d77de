/*
 * Turns the records of downtimes and repeated failures into lines to show, some of them links. The
 * functions list their lines in a fixed order and leave null or false where a record has nothing
 * to say, so a missing request or next step does not disturb the rest.
 */
import { FLEET_DOWNTIME_STAGES } from "@/model/fleet/fleetCodes";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import type { LongDowntime, MachineStop, RepeatedCase, StageMinutes } from "./reliabilityRecords";

/**
 * `codes` sets the order of the stages, `labels` their names.
 */
const { codes, labels } = FLEET_DOWNTIME_STAGES;

/** Never in days: stages of any length compare at a glance. */
const timeText = (minutes: number) => `${Math.floor(minutes / 60)} ч ${minutes % 60} мин`;
const spanText = (from: string, to: string | null) => `${formatDateTime(from)} — ${formatDateTime(to)}`;

/**
 * `as const` keeps the kind a literal; as a plain string it would not fit a kind of `Line`.
 */
const secondary = (text: string) => ({ text, kind: "secondary" }) as const;

/**
 * A stage that took no time is listed too, as 0 ч 0 мин, so the lines of two branches match one to
 * one. 1500 minutes read 25 ч 0 мин.
 */
export const stageLines = (minutes: StageMinutes): Line[] =>
  codes.map((stage) => secondary(`${labels[stage]} · ${timeText(minutes[stage])}`));

/**
 * `!!` turns a missing or zero length into false; otherwise an empty timeline would put the number
 * 0 among the lines.
 */
export function stopLines({ from, to, requestId, number, minutes, timeline }: MachineStop): Line[] {
  return [
    spanText(from, to),
    requestId && { text: number, to: requestPath(requestId) },
    ...stageLines(minutes),
    !!timeline?.length && { text: "Хронология простоя", tone: "paper" },
    ...(timeline ?? []).map((entry) =>
      secondary(`${labels[entry.stage]} · ${spanText(entry.from, entry.to)}`),
    ),
  ];
}

/**
 * Who is responsible and what comes next are shown only with a current stage; once the downtime is
 * over the whole line goes.
 */
export function longDowntimeLines(downtime: LongDowntime): Line[] {
  const { equipmentId, equipment, requestId, number, currentStage, responsible, nextStep } = downtime;
  return [
    { text: equipment, to: `/equipment/${equipmentId}` },
    requestId && { text: number, to: requestPath(requestId) },
    secondary(dots(timeText(downtime.minutes), downtime.reason)),
    secondary(`Дольше всего · ${labels[downtime.longestStage]}`),
    currentStage && secondary(dots(`Сейчас · ${labels[currentStage]}`, responsible, nextStep)),
  ];
}

/**
 * Until a message has become a request there is no request page to open, so its number leads to
 * `/intakes`. The previous repair has its own id and links straight to its request.
 */
export function repeatedCaseLines(repeat: RepeatedCase): Line[] {
  const { requestId, number, previousId, previousNumber, symptom, previousWorks, works } = repeat;
  return [
    { text: number, to: requestId ? requestPath(requestId) : "/intakes" },
    { text: `Предыдущий ремонт · ${previousNumber}`, to: requestPath(previousId) },
    symptom,
    previousWorks && secondary(`Прошлые работы · ${previousWorks}`),
    works && secondary(`Работы при повторе · ${works}`),
  ];
}
