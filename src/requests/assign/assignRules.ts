import type { AssignPayload } from "@/model/requests/requestBodies";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { RequestListItem } from "@/model/requests/requestList";
import { dots, plural } from "@/model/text/texts";
import { parseDateTimeInput } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import type { WarrantyVisit } from "@/warranty/warrantyVisit";
import type { AssignSuggestion, PermitCheck, ScoredEngineer } from "./suggestions";

/** How many of the leading suggestions can be marked as the best. */
export const ASSIGN_SUGGESTIONS_SHOWN = 3;

/** Whether an engineer stands out among those who are there. */
export function isBestSuggestion(
  { score, absence }: Pick<ScoredEngineer, "score" | "absence">,
  position: number,
  all?: readonly Pick<ScoredEngineer, "score" | "absence">[],
): boolean {
  if (position >= ASSIGN_SUGGESTIONS_SHOWN || absence) return false;
  if (!all) return true;
  const scores = all.filter((other) => !other.absence).map((other) => other.score);
  return scores.length > 1 && score > Math.min(...scores);
}

export function assignFactsLine(engineer: ScoredEngineer): string {
  const { attested, knowsBrand, closedOnBrand, openNow, experienceYears: years } = engineer;
  return dots(
    attested ? "аттестован ✓" : knowsBrand && "знает марку",
    closedOnBrand > 0 && `этой марки за год: ${closedOnBrand}`,
    `в работе: ${openNow}`,
    years !== null && `стаж ${years} ${plural(years, "год", "года", "лет")}`,
  );
}

export function permitCheckLabel({ title, state }: PermitCheck): string {
  if (state === "MISSING") return `Нет допуска «${title}»`;
  if (state === "EXPIRED") return `Допуск «${title}» истёк к дате выезда`;
  return `Допуск «${title}» действует`;
}

interface Engineer {
  id: string;
  fullName: string;
  phone: string | null;
}

interface EngineerOption {
  id: string;
  title: string;
  subtitle: string;
  warnings: string[];
  /** He has the request already. */
  current: boolean;
}

/** The company's engineers as the dispatcher chooses among them: the suggested ones first, in the server's order. */
export function engineerOptions(
  engineers: readonly Engineer[],
  suggestions: readonly AssignSuggestion[],
  currentId: string | undefined,
): EngineerOption[] {
  const position = new Map(suggestions.map(({ userId }, index) => [userId, index]));
  const place = ({ id }: Engineer) => position.get(id) ?? suggestions.length;
  return [...engineers]
    .sort((a, b) => place(a) - place(b))
    .map((engineer) => {
      const { id, fullName: title, phone } = engineer;
      if (id === currentId) return { id, title, subtitle: "назначен сейчас", warnings: [], current: true };
      const found = suggestions[place(engineer)];
      if (!found) return { id, title, subtitle: phone ?? "", warnings: [], current: false };
      const stands = suggestions.length > 1 && isBestSuggestion(found, place(engineer), suggestions);
      const held = found.permitChecks.filter(({ state }) => state === "VALID");
      const lacking = found.permitChecks.filter(({ state }) => state !== "VALID");
      return {
        id,
        title,
        subtitle: [
          stands ? dots("подходит лучше", ...found.reasons) : assignFactsLine(found),
          ...held.map(permitCheckLabel),
        ].join("\n"),
        warnings: [...found.warnings, ...lacking.map(permitCheckLabel)],
        current: false,
      };
    });
}

/** Permits are typed one per line. */
export const permitsText = (titles: readonly string[] | undefined): string => (titles ?? []).join("\n");

export const permitsOf = (text: string): string[] =>
  text
    .split("\n")
    .map((title) => title.trim())
    .filter(Boolean);

/** An empty list may be missing on the server. */
export const arePermits = (titles: readonly string[] | undefined, sent: readonly string[]): boolean =>
  permitsText(titles) === permitsText(sent);

/**
 * The permits as they are now, with what the user has added and removed. `seen`: the lists that he has had before him or
 * sent since he began to type.
 */
export function mergedPermits(
  now: readonly string[] = [],
  typed: readonly string[],
  seen: readonly (readonly string[])[],
): readonly string[] {
  if (seen.some((list) => arePermits(now, list))) return typed;
  const kept = now.filter((title) => typed.includes(title) || !seen.some((list) => list.includes(title)));
  const isAdded = (title: string) => !now.includes(title) && !seen.every((list) => list.includes(title));
  return [...kept, ...typed.filter(isAdded)];
}

/** The typed time: nothing for an empty text, undefined for an unreadable one. */
export function readPlannedAt(text: string, timeZone: string): string | null | undefined {
  return text.trim() === "" ? null : (parseDateTimeInput(text, timeZone) ?? undefined);
}

/** The visit that has a say in the assignment. Once the factory has refused its claim, nobody is asked any more. */
export const standingVisit = (visit: WarrantyVisit | null | undefined): WarrantyVisit | null =>
  visit && !visit.withdrawnAt && visit.claimStatus !== "REJECTED" ? visit : null;

/** A visit under the maker's warranty, whose time the fleet and the factory have a say in. */
export function visitState({ factoryDecision, claimStatus, crewRequestId }: WarrantyVisit) {
  if (factoryDecision !== "APPROVE" || claimStatus !== "ACCEPTED") return "AWAITS_CONSENT";
  return crewRequestId ? "EXTERNAL_CREW" : "AGREED";
}

const VISIT_NOTES: Readonly<Record<ReturnType<typeof visitState>, string>> = {
  AWAITS_CONSENT: "Назначение доступно после согласия парка и завода.",
  EXTERNAL_CREW: "Для внешней бригады дата меняется через согласование переноса.",
  AGREED: "После согласия парка и завода можно выбрать другое время. Парк и завод получат уведомление.",
};

export function visitLine(visit: WarrantyVisit, timeZone: string): string {
  return `Время выезда · ${formatDateTime(visit.startsAt, timeZone)}. ${VISIT_NOTES[visitState(visit)]}`;
}

/** What the form holds. The planned time counts once something is typed; until then the field shows the old one. */
export type AssignTexts = Readonly<Record<"engineerId" | "planned" | "plannedTyped" | "note", string>>;

export const NOTHING_TYPED: AssignTexts = { engineerId: "", planned: "", plannedTyped: "", note: "" };

export const plannedText = ({ planned, plannedTyped }: AssignTexts, prefilled: string): string =>
  plannedTyped ? planned : prefilled;

interface Assigned {
  prefilled: string;
  timeZone: string;
  /** `undefined` while nobody knows whether there is one. */
  visit: WarrantyVisit | null | undefined;
  /** Who has the request already: it can go to anybody else. */
  currentId: string | undefined;
}

/** What the assignment sends; nothing while it can't be sent. */
export function assignBody(
  typed: AssignTexts,
  { prefilled, timeZone, visit, currentId }: Assigned,
): AssignPayload | null {
  const { engineerId, plannedTyped } = typed;
  const plannedAt = readPlannedAt(plannedText(typed, prefilled), timeZone);
  if (!engineerId || engineerId === currentId || plannedAt === undefined) return null;
  const state = visit && visitState(visit);
  if (state === "AWAITS_CONSENT" || (visit && !plannedAt)) return null;
  // The time of an agreed visit goes out only when the dispatcher has changed it.
  const keepsVisit = state === "EXTERNAL_CREW" || (state === "AGREED" && !plannedTyped);
  const isEmptied = visit === null && !plannedAt && !!plannedTyped && !!prefilled;
  const handoverNote = typed.note.trim();
  return {
    engineerId,
    ...(plannedAt && !keepsVisit && { plannedAt }),
    ...(isEmptied && { plannedAt: null }),
    ...(currentId && handoverNote && { handoverNote }),
  };
}

/** The server shows the assignment that was sent. */
export const isAssigned = (
  { assignedTo, plannedAt }: Pick<RequestDetail, "assignedTo" | "plannedAt">,
  sent: Pick<AssignPayload, "engineerId" | "plannedAt">,
): boolean =>
  assignedTo?.id === sent.engineerId &&
  (sent.plannedAt === undefined ||
    (plannedAt && Date.parse(plannedAt)) === (sent.plannedAt && Date.parse(sent.plannedAt)));

/** Half the width of the window in which an engineer's other requests count as at the same time. */
export const OVERLAP_HOURS = 2;

export function overlapWindow(plannedAt: string): { plannedFrom: string; plannedTo: string } {
  const around = (hours: number) => new Date(Date.parse(plannedAt) + hours * 3_600_000).toISOString();
  return { plannedFrom: around(-OVERLAP_HOURS), plannedTo: around(OVERLAP_HOURS) };
}

type Overlapping = Pick<RequestListItem, "id" | "number" | "equipment" | "plannedAt">;

/** Asks whether the engineer can manage, without the request that is being assigned. */
export function overlapText(requests: readonly Overlapping[], ownId: string): string | null {
  const others = requests
    .filter(({ id }) => id !== ownId)
    .map(
      ({ number, equipment, plannedAt }) =>
        `${number} (${equipment.inventoryNumber}, ${formatDateTime(plannedAt)})`,
    );
  if (others.length === 0) return null;
  return `В это время у инженера уже ${others.join("; ")} — успеет ли? Назначить всё равно можно.`;
}
