import type { FleetSubstitutionInput } from "@/model/fleet/machineBodies";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { parseDateTimeInput } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import type { FleetSubstitutions, Substitution } from "./substitutionRecords";

const PHASES = { RECEIVE: "Получена", RETURN: "Возвращена" };

export function substitutionLines(substitution: Substitution): Line[] {
  const { equipmentId, equipment, site, startsAt, endsAt, cancelledAt } = substitution;
  const period = `${formatDateTime(startsAt)} — ${formatDateTime(endsAt)}`;
  return [
    { text: dots(equipment, site), to: `/equipment/${equipmentId}` },
    { text: dots(period, cancelledAt && "Отменена"), kind: "secondary" },
  ];
}

export function eventLines(event: Substitution["events"][number]): Line[] {
  const { phase, at, operatorName, engineHours, condition } = event;
  const hours = `${formatNumber(engineHours)} мото·ч`;
  return [
    dots(PHASES[phase], formatDateTime(at), operatorName, hours),
    { text: condition, kind: "secondary" },
  ];
}

/** Received and not yet returned. */
export const isOnSite = ({ active, events }: Substitution) => active && events.length === 1;

/** Planned: nobody has received it yet. */
export const isCancellable = ({ active, events }: Substitution) => active && events.length === 0;

export const EMPTY_SUBSTITUTION = { equipmentId: "", siteId: "", startsAt: "", endsAt: "" };
export type SubstitutionTexts = Typed<keyof typeof EMPTY_SUBSTITUTION>;

export function endsTooEarly(typed: Pick<SubstitutionTexts, "startsAt" | "endsAt">): boolean {
  const startsAt = parseDateTimeInput(typed.startsAt);
  const endsAt = parseDateTimeInput(typed.endsAt);
  return !!startsAt && !!endsAt && startsAt >= endsAt;
}

/** What is sent for what was chosen and typed; nothing while it can't be sent. */
export function substitutionBody(
  typed: SubstitutionTexts,
  { candidates, sites }: Pick<FleetSubstitutions, "candidates" | "sites">,
): FleetSubstitutionInput | null {
  const { equipmentId, siteId } = typed;
  const startsAt = parseDateTimeInput(typed.startsAt);
  const endsAt = parseDateTimeInput(typed.endsAt);
  // A machine chosen before may work elsewhere by now, and the form no longer shows it.
  const isThere = candidates.some(({ id }) => id === equipmentId) && sites.some(({ id }) => id === siteId);
  return isThere && startsAt && endsAt && startsAt < endsAt
    ? { equipmentId, siteId, startsAt, endsAt }
    : null;
}
