/*
 * Words a shift as lines for the week's cards and for the full report. Small helpers phrase the
 * times, the work, the meter and the operator, and both views combine them, so they describe a
 * shift alike. An entry may be false or null where a shift has nothing to say.
 */
import { SHIFT_DOWNTIME_LABELS } from "@/model/operator/downtimes";
import type { ShiftReport } from "@/model/operator/shiftReports";
import { telLink } from "@/model/text/phones";
import { dots } from "@/model/text/texts";
import { formatDate, formatTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import { formatShiftHours, hoursGapText } from "../shiftTexts";

type Hours = Pick<ShiftReport, "endedAt" | "hours">;

export const machineTitle = ({ equipment }: ShiftReport): string =>
  dots(equipment.inventoryNumber, equipment.model);

/** 12.03.2026 08:00–20:15 */
const timesText = ({ startedAt, endedAt }: ShiftReport): string =>
  `${formatDate(startedAt)} ${formatTime(startedAt)}–${endedAt ? formatTime(endedAt) : "идёт"}`;

/** A running shift has no hours of work yet: what counts is how long it has lasted. */
const workText = ({ endedAt, hours: { work, downtime } }: Hours): string =>
  endedAt ? `работа ${formatShiftHours(work)}` : `идёт ${formatShiftHours(work + downtime)}`;

/**
 * Compared with null, so an end reading of 0 still counts. Readings of 100 and 110 give «10
 * мото·ч».
 */
const driven = ({ hoursStart, hoursEnd }: ShiftReport): string | false =>
  hoursEnd !== null && `${hoursEnd - hoursStart} мото·ч`;

function callLine({ operator: { fullName, phone } }: ShiftReport): Line {
  // A bare "tel:" means there is no number to dial, and the name then stays plain text.
  const link = telLink(phone ?? "");
  return link === "tel:" ? fullName : { text: dots(fullName, "позвонить"), to: link };
}

/**
 * A missing signature is a warning only once the shift has ended; a running shift gives false.
 */
const signedLine = ({ endedAt, signed }: ShiftReport): Line => {
  if (signed) return { text: `Подписал: ${signed.name}`, tone: "safe" };
  return endedAt !== null && { text: "Не подписан прорабом", tone: "warn" };
};

/** What the week's list says of a shift, under its machine. */
export function cardLines(shift: ShiftReport): Line[] {
  // Minutes become hours for the formatter, 90 going in as 1.5. Downtimes of the same category
  // aren't added up.
  const stops = shift.downtimes
    .filter(({ minutes }) => minutes > 0)
    .map(
      ({ category, minutes }) =>
        `${SHIFT_DOWNTIME_LABELS[category].toLowerCase()} ${formatShiftHours(minutes / 60)}`,
    );
  const gap = hoursGapText(shift.hoursGap);
  return [
    dots(timesText(shift), shift.site?.name),
    { text: dots(workText(shift), stops.join(", "), driven(shift)), kind: "secondary" },
    signedLine(shift),
    gap && { text: `Моточасы: ${gap}`, tone: "warn" },
  ];
}

export const headLines = (shift: ShiftReport): Line[] => [
  { text: machineTitle(shift), kind: "heading" },
  timesText(shift),
  { text: dots(shift.client?.name, shift.site?.name) || "Без объекта", kind: "secondary" },
  callLine(shift),
];

export { callLine };

const capital = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

export function workLines(shift: ShiftReport): Line[] {
  const { hours, hoursStart, hoursEnd, hoursGap, workKind, volume, note } = shift;
  const gap = hoursGapText(hoursGap);
  // Goes in brackets after the readings: «Моточасы 100 → 110 (10 мото·ч)». Without an end reading
  // the line is «Моточасы 100 → …».
  const meter = driven(shift);
  return [
    dots(capital(workText(shift)), hours.downtime > 0 && `простои ${formatShiftHours(hours.downtime)}`),
    `Моточасы ${hoursStart} → ${hoursEnd ?? "…"}${meter ? ` (${meter})` : ""}`,
    gap && { text: `Не сходится с прошлой сменой: ${gap}`, tone: "warn" },
    workKind && dots(workKind, volume),
    note,
  ];
}

/**
 * Unlike the card, this keeps downtimes of zero minutes; one that still runs ends in «…».
 */
export const downtimeLines = ({ downtimes }: ShiftReport): Line[] =>
  downtimes.map(({ category, startedAt, endedAt, minutes }) =>
    dots(
      `${formatTime(startedAt)}–${endedAt ? formatTime(endedAt) : "…"}`,
      SHIFT_DOWNTIME_LABELS[category],
      formatShiftHours(minutes / 60),
    ),
  );

/**
 * The signature is looked at first, so a signed shift names its signer whether or not it has
 * ended.
 */
export function signatureLine({ endedAt, signed }: ShiftReport): Line {
  if (signed) {
    // Empty parts go before joining, so a missing position leaves no stray comma.
    return { text: [signed.name, signed.position].filter(Boolean).join(", "), tone: "safe" };
  }
  return endedAt ? { text: "Не подписан прорабом", tone: "warn" } : { text: "Смена идёт", kind: "secondary" };
}
