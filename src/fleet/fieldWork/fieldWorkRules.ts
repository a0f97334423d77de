/*
 * Turns warranty and journey records into lines for the screen, and typed texts into the bodies
 * that are sent. A body function gives null as long as the texts can't be sent. holdsDelay closes
 * the circle for a delay: it compares instants instead of texts and trims the sent reason, and a
 * journey without an expected time parses to NaN, which equals nothing.
 */
import type { JourneyInput } from "@/model/fleet/fieldVisits";
import type { FleetRepairWarranty } from "@/model/fleet/repairWarranty";
import { parseDateTimeInput, readDay } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";
import type { FleetFieldWork, Journey } from "./queries";

const untilText = (day: string | null) => (day ? formatIsoDate(day) : "срок не указан");

export const warrantyLines = ({ laborUntil, partsUntil }: FleetRepairWarranty): Line[] => [
  `Работы · ${untilText(laborUntil)}`,
  `Запчасти · ${untilText(partsUntil)}`,
];

/** An emptied field takes its date away. */
export function warrantyBody({ labor, parts }: Typed<"labor" | "parts">): FleetRepairWarranty | null {
  // undefined stands for unreadable text and null for an empty field, so the check below has to be
  // strict: a plain falsy test would refuse to remove a date.
  const [laborUntil, partsUntil] = [readDay(labor), readDay(parts)];
  return laborUntil === undefined || partsUntil === undefined ? null : { laborUntil, partsUntil };
}

/**
 * A recorded delay reason keeps its line even after the arrival; without a reason the entry is
 * empty.
 */
export function journeyLines({ departedAt, arrivedAt, expectedAt, delayReason }: Journey): Line[] {
  return [
    `Выехал ${formatDateTime(departedAt)}`,
    arrivedAt
      ? `Прибыл ${formatDateTime(arrivedAt)}`
      : expectedAt
        ? `Ожидаемое прибытие ${formatDateTime(expectedAt)}`
        : "Инженер в пути",
    delayReason && { text: `Задержка · ${delayReason}`, tone: "warn" },
  ];
}

type Delay = Extract<JourneyInput, { action: "DELAY" }>;

/**
 * The reason is measured by tooShort but sent as typed, which is why holdsDelay trims it before
 * comparing.
 */
export function delayBody(typed: Typed<"expected" | "reason">): Delay | null {
  const expectedAt = parseDateTimeInput(typed.expected);
  return expectedAt && !tooShort(typed.reason) ? { action: "DELAY", expectedAt, reason: typed.reason } : null;
}

export const delayLacks = (typed: Typed<"expected" | "reason">) => [
  !parseDateTimeInput(typed.expected) && "время прибытия",
  tooShort(typed.reason, 3, "причина задержки"),
];

/** The record has the delay whose answer was lost. */
export const holdsDelay = ({ journey }: FleetFieldWork, { expectedAt, reason }: Delay): boolean =>
  Date.parse(journey?.expectedAt ?? "") === Date.parse(expectedAt) && journey?.delayReason === reason.trim();
