import type { z } from "zod";
import { hasKept } from "@/core/taken";
import type {
  followUpVisitChangeSchema,
  followUpVisitSchema,
  VisitCheck,
} from "@/model/requests/followUpBodies";
import {
  carryCheckKey,
  FOLLOW_UP_CHECK_LIMIT,
  FOLLOW_UP_PART_LIMIT,
  followUpPartKey,
  type VisitCheckKind,
} from "@/model/requests/followUpRules";
import type {
  FollowUpReplacement,
  FollowUpVisit,
  FollowUpVisitBoard,
  FollowUpWindow,
  VisitPartOption,
} from "@/model/requests/followUpVisits";
import { readNumber, withComma } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTimeInput, parseDateInput, parseDateTimeInput } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";
import { tooShort } from "@/ui/tooShort";
import { photoName } from "./visitRules";

/** A visit that is planned, moved or prepared, and what the request offers for it. */
export interface Planned {
  board: FollowUpVisitBoard;
  /** Missing while a new one is planned. */
  visit?: FollowUpVisit;
  /** The engineer who goes instead, in the window found for him. */
  replacement?: FollowUpReplacement;
  prepareOnly?: boolean;
}

/** What is chosen rather than typed. */
export interface Chosen {
  photoIds: readonly string[];
  /** The visit's own items; their labels are typed. */
  checks: readonly { key: number; kind: VisitCheckKind }[];
  /** Keys of the open items that are carried over now. */
  carried: readonly string[];
}

const carriedBefore = (visit?: FollowUpVisit) => visit?.handover?.carriedChecks ?? [];

function ownChecks(visit?: FollowUpVisit): readonly VisitCheck[] {
  const all = visit?.handover?.checklist ?? [];
  return all.slice(0, all.length - carriedBefore(visit).length);
}

export const checkName = (key: number) => `check-${key}`;
export const partName = (row: VisitPartOption) => `part-${followUpPartKey(row)}`;
export const windowKey = ({ startsAt, endsAt }: FollowUpWindow) => `${startsAt}/${endsAt}`;

const minutesOf = ({ startsAt, endsAt }: FollowUpWindow) =>
  String((Date.parse(endsAt) - Date.parse(startsAt)) / 60_000);

export function firstTexts({ board, visit, replacement }: Planned, now = Date.now()): Record<string, string> {
  const { engineers } = board;
  const present = engineers.find(({ id }) => id === visit?.edit?.engineerId) ?? engineers[0];
  const dueAt = visit?.replyDueAt;
  return {
    engineerId: replacement?.engineerId ?? present?.id ?? "",
    from: "",
    minutes: replacement ? minutesOf(replacement) : "120",
    window: replacement ? windowKey(replacement) : "",
    purpose: visit?.purpose ?? "",
    due: dueAt && Date.parse(dueAt) > now ? formatDateTimeInput(dueAt) : "",
    reason: "",
    note: visit?.handover?.note ?? "",
    ...Object.fromEntries(ownChecks(visit).map(({ label }, key) => [checkName(key), label])),
    ...Object.fromEntries(
      (visit?.plannedParts ?? []).map((part) => [`part-${followUpPartKey(part)}`, withComma(part.quantity)]),
    ),
  };
}

export const firstChosen = ({ visit }: Planned): Chosen => ({
  photoIds: visit?.handover?.photoIds ?? [],
  checks: ownChecks(visit).map(({ kind }, key) => ({ key, kind })),
  carried: [],
});

/** How many items the checklist can still take. */
export const placesLeft = ({ checks, carried }: Chosen, visit?: FollowUpVisit) =>
  FOLLOW_UP_CHECK_LIMIT - checks.length - carried.length - carriedBefore(visit).length;

/** The photos to choose from; one that is handed already stays, also when the request no longer offers it. */
export function photoChoices({ board: { photoOptions = [] }, visit }: Planned) {
  const offered = new Set(photoOptions.map(({ id }) => id));
  const others = (visit?.handover?.photos ?? []).filter(({ id }) => !offered.has(id));
  return [...photoOptions, ...others].map(({ id, url, caption }, index) => ({
    id,
    url,
    name: photoName(caption, index),
  }));
}

/** The rows of the request's reserve. Planned parts that are no longer there have nothing available. */
export function partRows({ board: { partOptions = [] }, visit }: Planned): VisitPartOption[] {
  const offered = new Set(partOptions.map(followUpPartKey));
  const others = (visit?.plannedParts ?? []).filter((part) => !offered.has(followUpPartKey(part)));
  return [...partOptions, ...others.map((part) => ({ ...part, available: 0, plannedElsewhere: 0 }))];
}

export function partLabel({
  name,
  warehouse,
  lot,
  unit,
  available,
  plannedElsewhere,
}: VisitPartOption): string {
  const elsewhere = plannedElsewhere !== 0 && `на других выездах ${formatNumber(plannedElsewhere)} ${unit}`;
  return dots(name, warehouse, lot, `доступно ${formatNumber(available)} ${unit}`, elsewhere);
}

/** The quantity typed for a row: null for none, undefined for one that can't be planned. */
function quantityOf(row: VisitPartOption, typed: Typed<string>): number | null | undefined {
  const quantity = readNumber(typed[partName(row)] ?? "");
  const fits = !quantity || (quantity > 0 && quantity <= row.available);
  return quantity !== 0 && fits ? quantity : undefined;
}

export const hasWrongQuantity = (rows: readonly VisitPartOption[], typed: Typed<string>) =>
  rows.some((row) => quantityOf(row, typed) === undefined);

const isInHundredths = (quantity: number) => Math.abs(quantity * 100 - Math.round(quantity * 100)) < 1e-6;

function plannedParts(rows: readonly VisitPartOption[], typed: Typed<string>) {
  if (hasWrongQuantity(rows, typed)) return null;
  const parts = rows.flatMap((row) => {
    const { partId, warehouseId, lotId } = row;
    const quantity = quantityOf(row, typed);
    return quantity ? [{ partId, warehouseId, lotId, quantity }] : [];
  });
  return parts.every(({ quantity }) => isInHundredths(quantity)) && parts.length <= FOLLOW_UP_PART_LIMIT
    ? parts
    : null;
}

/** What the engineer takes along; nothing while a part of it can't be sent. */
function preparation(typed: Typed<string>, chosen: Chosen, planned: Planned) {
  const parts = plannedParts(partRows(planned), typed);
  const checklist = chosen.checks.map(({ key, kind }) => ({
    label: (typed[checkName(key)] ?? "").trim(),
    kind,
  }));
  if (!parts || checklist.some(({ label }) => label.length < 3)) return null;
  const carryChecks = (planned.board.openChecks ?? [])
    .filter((check) => chosen.carried.includes(carryCheckKey(check)))
    .map(({ visitId, index }) => ({ visitId, index }));
  const note = (typed.note ?? "").trim();
  return { handover: { note, photoIds: [...chosen.photoIds], checklist, carryChecks }, plannedParts: parts };
}

/** What is missing for the plan to be saved, in words. What can't be read is told at its field. */
export function planLacks(
  typed: Typed<string>,
  chosen: Chosen,
  { visit, prepareOnly }: Planned,
  windows: readonly FollowUpWindow[],
): (string | false)[] {
  const names = chosen.checks.map(({ key }) =>
    tooShort(typed[checkName(key)], 3, "название пункта проверки"),
  );
  const hasWindow = windows.some((found) => windowKey(found) === typed.window);
  return [
    !prepareOnly && !hasWindow && "время выезда",
    !prepareOnly && tooShort(typed.purpose, 3, "что сделать на выезде"),
    !prepareOnly && !!visit && tooShort(typed.reason, 3, "причина переноса"),
    names.find(Boolean) ?? false,
  ];
}

type VisitBody =
  | z.input<typeof followUpVisitSchema>
  | Exclude<z.input<typeof followUpVisitChangeSchema>, { action: "CANCEL" }>;

/** The visit as it is sent: a new one, a moved one, or its preparation alone. Nothing while it can't be. */
export function planBody(
  typed: Typed<string>,
  chosen: Chosen,
  planned: Planned,
  windows: readonly FollowUpWindow[],
  revision: number | undefined,
): VisitBody | null {
  const prepared = preparation(typed, chosen, planned);
  if (!prepared || (planned.visit && revision === undefined)) return null;
  if (planned.prepareOnly) return { action: "PREPARE", revision: revision!, ...prepared };

  const window = windows.find((found) => windowKey(found) === typed.window);
  const { engineerId = "", due = "" } = typed;
  const purpose = (typed.purpose ?? "").trim();
  const reason = (typed.reason ?? "").trim();
  const replyDueAt = due.trim() ? parseDateTimeInput(due) : undefined;
  if (!window || !engineerId || purpose.length < 3 || replyDueAt === null) return null;
  const { startsAt, endsAt } = window;
  const visit = { engineerId, startsAt, endsAt, purpose, ...(replyDueAt && { replyDueAt }), ...prepared };
  if (!planned.visit) return visit;
  return reason.length < 3 ? null : { action: "MOVE", revision: revision!, reason, ...visit };
}

/** The server has the visit as it was sent. */
export function holdsPlan(visit: FollowUpVisit, body: VisitBody): boolean {
  const { edit, changes = [], handover, plannedParts = [] } = visit;
  if ("revision" in body && body.revision === edit?.revision) return false;
  if ("reason" in body && !changes.some(({ reason }) => reason === body.reason)) return false;
  if ("startsAt" in body) {
    const { engineerId, purpose } = body;
    const isThen = hasKept(timesOf(visit), timesOf(body));
    if (!isThen || !hasKept({ ...visit, ...edit }, { engineerId, purpose })) return false;
  }
  const { carryChecks = [], ...prepared } = body.handover ?? {};
  const carried = carriedBefore(visit).map(carryCheckKey);
  const planned = plannedParts.map((part) => followUpPartKey(part) + part.quantity);
  const parts = body.plannedParts ?? [];
  return (
    hasKept({ ...handover, checklist: ownChecks(visit) }, prepared) &&
    carryChecks.every((check) => carried.includes(carryCheckKey(check))) &&
    parts.length === planned.length &&
    parts.every((part) => planned.includes(followUpPartKey(part) + part.quantity))
  );
}

/** As numbers: the server writes instants in a form of its own. */
const timesOf = ({ startsAt, endsAt, replyDueAt }: Partial<FollowUpWindow> & { replyDueAt?: string }) =>
  [startsAt, endsAt, replyDueAt].map((time) => time && Date.parse(time));

/** What stands under a length that no visit can have. */
export function lengthError({ minutes = "" }: Typed<string>): string | undefined {
  const length = /^\d+$/.test(minutes.trim()) ? Number(minutes) : 0;
  return length < 30 || length > 480 || length % 30 !== 0 ? "От 30 до 480, кратно 30" : undefined;
}

/** What a search for free windows asks; nothing while the date or the length can't be read. */
export function windowQuery(typed: Typed<string>, visit?: FollowUpVisit) {
  const { engineerId, from = "", minutes } = typed;
  const day = parseDateInput(from);
  if (!engineerId || !day || lengthError(typed)) return null;
  return { engineerId, from: day, minutes: Number(minutes), ...(visit && { visitId: visit.id }) };
}
