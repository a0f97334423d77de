/*
 * Turns claim records into what the claim's screens show: short texts about compensations, parts
 * and history, plus the steps the filer may take next. The steps come from one table, STEPS, where
 * each entry carries a condition on the claim; claimSteps keeps those that hold and resolves their
 * titles. Nothing here changes the claim, so a result is only as fresh as the record passed in.
 */
import { dots } from "@/model/text/texts";
import { formatDate, formatDateTime } from "@/model/time/dates";
import {
  CLAIM_EVENT_LABELS,
  CLAIM_REPLY_FIELD_LABELS,
  COMPENSATION_KIND_LABELS,
} from "@/model/warranty/claimCodes";
import type {
  ClaimCompensation,
  ClaimEvent,
  ClaimWork,
  ManufacturerClaim,
  RequestManufacturerClaim,
} from "@/model/warranty/claimRecords";
import type { Line } from "@/ui/Lines";
import { roundRub } from "../claimTexts";
import type { StepForm } from "../steps/claimStep";

/** Whether a request's card speaks of a claim at all. */
export const hasClaimToShow = ({ required, claim }: RequestManufacturerClaim) =>
  required || !!claim?.shipment?.inspection;

/** What the recipient said last. */
export const latestDecision = ({ events }: Pick<ManufacturerClaim, "events">) =>
  events.findLast(({ kind }) => kind === "ACCEPTED" || kind === "REJECTED" || kind === "INFO_REQUESTED")
    ?.text;

/** A compensation that nobody follows up. */
export function compensationText(compensation: ClaimCompensation): string {
  const { kind, description, amount, received } = compensation;
  // dots leaves out falsy parts, so a missing receipt adds nothing, while the explicit null test
  // keeps an amount of 0 visible as "0 ₽".
  return dots(
    `${COMPENSATION_KIND_LABELS[kind]} — ${description}`,
    amount !== null && roundRub(amount),
    received && `на складе «${received.warehouse.name}»`,
  );
}

/** Where the failed part is. */
export function partState({
  shipment,
  partRequested,
}: Pick<ManufacturerClaim, "shipment" | "partRequested">): string | null {
  // Null means there is nothing to say about the part: it was neither sent nor asked for.
  if (!shipment) return partRequested ? "производитель просит прислать" : null;
  const { receivedAt, carrier, trackNumber } = shipment;
  return dots(
    receivedAt ? `получена ${formatDate(receivedAt)}` : "в пути",
    trackNumber ? `${carrier} ${trackNumber}` : carrier,
  );
}

type Claim = Pick<ManufacturerClaim, "status" | "manufacturer" | "shipment">;

interface ClaimStep {
  /** Of the form that the button opens. */
  kind: StepForm;
  title: string | ((claim: Claim) => string);
  /** What the claim waits for. */
  main?: boolean;
  when(claim: Claim): boolean;
}

/**
 * claimSteps keeps this order. A SENT claim to an outside maker with a shipment still on its way
 * gets answer, ship, received and withdraw, and only answer is main.
 */
const STEPS: readonly ClaimStep[] = [
  {
    kind: "answer",
    title: "Внести ответ производителя",
    main: true,
    when: ({ status, manufacturer }) => status === "SENT" && !manufacturer.inKalvor,
  },
  {
    kind: "reply",
    title: "Ответить на запрос",
    main: true,
    when: ({ status }) => status === "INFO_REQUESTED",
  },
  {
    kind: "ship",
    title: ({ shipment }) => (shipment ? "Изменить отправку детали" : "Отправить деталь"),
    // Shipping stays open after ACCEPTED and REJECTED too, until the part is received; a claim
    // with no shipment passes the last test as well.
    when: ({ status, shipment }) => status !== "DRAFT" && status !== "WITHDRAWN" && !shipment?.receivedAt,
  },
  {
    kind: "received",
    title: "Деталь получена",
    // A maker on the platform says so himself.
    when: ({ shipment, manufacturer }) => !!shipment && !shipment.receivedAt && !manufacturer.inKalvor,
  },
  {
    kind: "withdraw",
    title: "Отозвать",
    when: ({ status }) => status === "DRAFT" || status === "SENT" || status === "INFO_REQUESTED",
  },
];

/** The forms that the filer can open. */
export const claimSteps = (claim: Claim) =>
  STEPS.filter(({ when }) => when(claim)).map(({ kind, title, main = false }) => ({
    kind,
    main,
    title: typeof title === "string" ? title : title(claim),
  }));

/** An entry of the claim's history. */
export function eventLines(
  { kind, createdAt, commercialRowId, text, materials }: ClaimEvent,
  work: ClaimWork | null,
): Line[] {
  // Without a row id, without work, or with an id that work lacks, this is falsy and the entry
  // names no position.
  const row = commercialRowId && work?.rows.find(({ id }) => id === commercialRowId);
  return [
    CLAIM_EVENT_LABELS[kind],
    { text: formatDateTime(createdAt), kind: "caption" },
    row && `Позиция · ${row.title}`,
    text,
    ...(materials?.fields ?? []).map(
      ({ key, before, after }) => `${CLAIM_REPLY_FIELD_LABELS[key]} · ${before ?? "—"} → ${after}`,
    ),
    !!materials?.files.length && `Добавлены материалы · ${materials.files.join(", ")}`,
  ];
}
