/*
 * Holds the rules of a substitution apart from its screens: the lines it is shown with, the state
 * it is in, and the body made from the form. The state follows from active and the number of
 * events: none is planned, one is on site, two is returned. A record names its site while a body
 * has the site's id, so matching the two goes through the list of sites.
 */
import type { FleetSubstitutionInput } from "@/model/fleet/machineBodies";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { parseDateTimeInput } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { isSameWindow, typedWindow, windowText } from "../fieldWork/visit/windowRules";
import type { FleetSubstitutions, Substitution } from "./substitutionRecords";

const PHASES = { RECEIVE: "Получена", RETURN: "Возвращена" };

/**
 * The link leads to the substitute, not to the machine that stands.
 */
export function substitutionLines(substitution: Substitution): Line[] {
  const { equipmentId, equipment, site, cancelledAt } = substitution;
  return [
    { text: dots(equipment, site), to: `/equipment/${equipmentId}` },
    { text: dots(windowText(substitution), cancelledAt && "Отменена"), kind: "secondary" },
  ];
}

/**
 * Phase, time, operator and engine hours share the first line; the condition gets its own.
 */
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

/** The planned one is as it was sent. */
export const isSubstitution = (
  { equipmentId, site, startsAt, endsAt }: Substitution,
  sent: FleetSubstitutionInput,
  { sites }: Pick<FleetSubstitutions, "sites">,
): boolean =>
  equipmentId === sent.equipmentId &&
  site === sites.find(({ id }) => id === sent.siteId)?.name &&
  isSameWindow({ startsAt, endsAt }, sent);

/**
 * The blank form, whose keys also define SubstitutionTexts, so a new field is added here.
 */
export const EMPTY_SUBSTITUTION = { equipmentId: "", siteId: "", startsAt: "", endsAt: "" };
export type SubstitutionTexts = Typed<keyof typeof EMPTY_SUBSTITUTION>;

/**
 * Two readable times that still make no window can only be in the wrong order. An empty or
 * unreadable time gives false, so the warning doesn't appear while the user is still typing.
 */
export const endsTooEarly = (typed: Pick<SubstitutionTexts, "startsAt" | "endsAt">): boolean =>
  !!parseDateTimeInput(typed.startsAt) && !!parseDateTimeInput(typed.endsAt) && !typedWindow(typed);

/** What is sent for what was chosen and typed; nothing while it can't be sent. */
export function substitutionBody(
  typed: SubstitutionTexts,
  { candidates, sites }: Pick<FleetSubstitutions, "candidates" | "sites">,
): FleetSubstitutionInput | null {
  const { equipmentId, siteId } = typed;
  // Falsy when a time can't be read or the end is not after the start.
  const period = typedWindow(typed);
  // A machine chosen before may work elsewhere by now, and the form no longer shows it.
  const isThere = candidates.some(({ id }) => id === equipmentId) && sites.some(({ id }) => id === siteId);
  // With m1 and s1 in the lists, "01.03.2027" to "02.03.2027 08:00" gives a body; the same times
  // with an unlisted m2 give null.
  return isThere && period ? { equipmentId, siteId, ...period } : null;
}
