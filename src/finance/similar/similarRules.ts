/*
 * Turns a similar repair into texts and into an addition to a request's planned parts. Parts with
 * a catalog id are merged and can be taken over; those without one are only named, with a hint to
 * ask for prices. The question, the refusal and the plan all rest on the same merged list, so what
 * the user confirms matches what is considered for adding. The plan and its later confirmation
 * both read a request through keptPlan.
 */
import { hasKept } from "@/core/taken";
import type { Question } from "@/device/dialogType";
import type { PlannedPartsInput } from "@/model/parts/requestStockBodies";
import { FAILURE_CAUSE_LABELS, type FailureCause } from "@/model/requests/failures";
import { REQUEST_TYPE_LABELS, type RequestType } from "@/model/requests/requestCodes";
import type { RequestPart } from "@/model/requests/requestDetail";
import { formatHours, formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatIsoDate } from "@/model/time/days";
import { keptPlan } from "@/stock/reserve/reserveRules";
import type { Line } from "@/ui/Lines";

interface UsedPart {
  /** Of the catalog. */
  partId: string | null;
  name: string;
  article: string | null;
  quantity: number;
  unit: string;
}

/** A finished repair that resembles a request. */
export interface SimilarCase {
  id: string;
  number: string;
  title: string;
  type: RequestType;
  failedUnit: string | null;
  diagnosticCode: string | null;
  doneAt: string;
  sameMachine: boolean;
  sameModel: boolean;
  equipment: { inventoryNumber: string; model: string };
  engineerHours: number | null;
  equipmentHours: number | null;
  failureCause: FailureCause | null;
  report: string;
  resolution: { checks: string; cause: string; solution: string } | null;
  parts: UsedPart[];
  /** The fault code first, then the words. */
  matched: string[];
  /** What this user has said of it. */
  myFeedback: boolean | null;
}

/**
 * The failed unit names the case best; the title stands in when there is none, as in "Течь · Код
 * E12".
 */
export const caseTitle = ({ failedUnit, title, diagnosticCode }: SimilarCase): string =>
  dots(failedUnit ?? title, diagnosticCode && `Код ${diagnosticCode}`);

/** The day is that of the server's text, whatever zone shows. */
export function caseFacts({ doneAt, sameMachine, sameModel, equipment, engineerHours }: SimilarCase): string {
  const { inventoryNumber, model } = equipment;
  // Used only for another machine. A machine of the same model goes without the remark in
  // brackets.
  const machine = `${inventoryNumber}, ${model}${sameModel ? "" : " (другая модель)"}`;
  // Hours are compared with null so that 0 hours would still be shown; a plain truth test would
  // drop them.
  return dots(
    formatIsoDate(doneAt),
    sameMachine ? "эта машина" : machine,
    engineerHours !== null && formatHours(engineerHours),
  );
}

export const amountOf = ({ quantity, unit }: UsedPart): string => `${formatNumber(quantity)} ${unit}`;

export function caseLines(known: SimilarCase): Line[] {
  const { type, number, failureCause, equipmentHours, report, resolution } = known;
  // The resolution adds four lines or none. Without it the report is the last line.
  return [
    {
      text: dots(
        REQUEST_TYPE_LABELS[type],
        number,
        failureCause && `причина: ${FAILURE_CAUSE_LABELS[failureCause].toLowerCase()}`,
        equipmentHours !== null && `моточасы ${formatNumber(equipmentHours)}`,
      ),
      kind: "caption",
    },
    report,
    ...(resolution
      ? ([
          { text: "Причина подтверждена", kind: "secondary", tone: "safe" },
          dots("Проверили", resolution.checks),
          dots("Причина", resolution.cause),
          dots("Помогло", resolution.solution),
        ] as const)
      : []),
  ];
}

/**
 * With no matched words the text says that the unit was what matched.
 */
export const matchText = ({ matched }: SimilarCase): string =>
  matched.length > 0 ? `Совпало: ${matched.join(", ")}` : "Совпал узел";

type CatalogPart = UsedPart & { partId: string };

/** The parts of the catalog, each once: a repair may list one twice. */
function catalogParts(parts: readonly UsedPart[]): CatalogPart[] {
  // Keyed by partId. A Map keeps the first place of a key that is set again, so the merged parts
  // stay in the order of their first mention.
  const found = new Map<string, CatalogPart>();
  for (const part of parts) {
    // Without a catalog id a part can't be planned; otherNames picks up exactly these.
    if (part.partId === null) continue;
    const known = found.get(part.partId);
    // Rounded to three decimals to remove the noise of binary fractions: 0.1 + 0.2 becomes 0.3 and
    // not 0.30000000000000004.
    const quantity = Number(((known?.quantity ?? 0) + part.quantity).toFixed(3));
    // The quantity is the sum so far, while name, article and unit come from the latest entry.
    // Naming partId again gives it the checked type, string without null.
    found.set(part.partId, { ...part, partId: part.partId, quantity });
  }
  return [...found.values()];
}

const otherNames = (parts: readonly UsedPart[]): string =>
  parts
    .filter(({ partId }) => partId === null)
    .map(({ name, article }) => (article ? `${name} (${article})` : name))
    .join(", ");

/** Why none of a case's parts can be taken over; nothing when some can. */
export const nothingToTake = ({ parts }: SimilarCase): string | null =>
  catalogParts(parts).length > 0
    ? null
    : `${otherNames(parts)} — запросите цены в веб-кабинете: «Запросить цены» в заявке.`;

export function takeQuestion({ parts }: SimilarCase): Question {
  // Empty when every part is in the catalog; the filter below then drops that paragraph instead of
  // leaving a blank one.
  const others = otherNames(parts);
  return {
    title: "В «Запчасти к работам»",
    text: [
      catalogParts(parts)
        .map((part) => `${part.name} — ${amountOf(part)}`)
        .join("\n"),
      "Склад — в веб-кабинете.",
      others && `Нет в справочнике: ${others} — запрос цен в веб-кабинете.`,
    ]
      .filter(Boolean)
      .join("\n\n"),
    yes: "Добавить",
  };
}

/** The request's planned parts, and those of a case that are not among them. */
export function planWith(
  { parts }: SimilarCase,
  planned: readonly RequestPart[],
): PlannedPartsInput["parts"] {
  const kept = keptPlan(planned);
  // A part that is already planned keeps its own quantity and warehouse: with 5 planned and 1 in
  // the case it stays 5, not 6.
  const added = catalogParts(parts).filter(({ partId }) => !kept.some((line) => line.partId === partId));
  // Kept lines come first and unchanged. An added part has no warehouse yet, which is what
  // takeQuestion tells the user.
  return [...kept, ...added.map(({ partId, quantity }) => ({ partId, warehouseId: null, quantity }))];
}

/** Whether the request waits for all of it: the same part issued before is another one. */
export function isPlanned(parts: readonly RequestPart[], planned: PlannedPartsInput["parts"]): boolean {
  // Read through the same function as in planWith, so both agree on which parts are still open.
  const open = keptPlan(parts);
  // Each planned line needs a part that holds all its fields, quantity and warehouse included.
  // Parts beyond the plan don't matter, and an empty plan is met at once.
  return planned.every((line) => open.some((known) => hasKept(known, line)));
}
