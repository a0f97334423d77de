/*
 * Words a claim for the lists: its state beside the number, the lines below, and the two texts of
 * a compensation row. `ofReturns` turns the state from the maker's answer to the unit's way back.
 * A line that doesn't apply stays in the array as an empty value, so whoever goes through the
 * result has to skip those.
 */
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { CLAIM_STATUS_LABELS, COMPENSATION_SUMMARY_UNITS } from "@/model/warranty/claimCodes";
import type { ClaimCompensationRow, ManufacturerClaim } from "@/model/warranty/claimRecords";
import { hasOverdueCompensation } from "@/model/warranty/claimRules";
import type { Line } from "@/ui/Lines";
import { deadlineDay, overdueCompensationText, roundRub } from "../claimTexts";
import { shipmentReturnText } from "../unitRules";

/** Where a claim stands; in the list of units that come back, where its unit is. */
export function claimState(claim: ManufacturerClaim, ofReturns: boolean) {
  const { status, overdue, shipment } = claim;
  // Empty outside the returns and for a claim with no return progress; the text then falls back on
  // the label of the status.
  const progress = ofReturns && shipment?.returnProgress;
  // Being overdue is looked at first, so a SENT claim past its deadline is "crit" and not "warn".
  const tone = overdue ? "crit" : status === "SENT" ? "warn" : "smoke";
  return {
    text: progress ? shipmentReturnText(progress) : CLAIM_STATUS_LABELS[status],
    tone,
    isLate: ofReturns ? !!shipment?.returnProgress?.overdue : overdue,
  } as const;
}

/** A claim in the list, below its number. */
export function claimLines(claim: ManufacturerClaim, ofReturns: boolean): Line[] {
  const { fields, manufacturer, sentAt, status, deadlineAt, overdue, compensations, compensationTotal } =
    claim;
  // Renamed because `manufacturer` already holds the record whose name stands in the line on
  // sending.
  const { inventoryNumber, manufacturer: brand, model } = fields.equipment;
  // The last withdrawal counts if there are several. An event that is missing or has no text gives
  // no line.
  const withdrawn = status === "WITHDRAWN" && claim.events.findLast(({ kind }) => kind === "WITHDRAWN")?.text;
  // The deadline is told only while the claim is SENT: with 9 October past, the line reads "срок
  // истёк 09.10.2026", and with INFO_REQUESTED there is none.
  const answerDue = !ofReturns && status === "SENT" && deadlineAt;
  // Overdue compensations give one "crit" line for the whole claim, then a caption for each that
  // is overdue. Those in time, or with no fulfilment, add nothing.
  return [
    `${inventoryNumber} · ${brand} ${model}`,
    fields.failedUnit && `Узел: ${fields.failedUnit}`,
    {
      text: `${manufacturer.name} · ${sentAt ? `отправлена ${formatDate(sentAt)}` : "черновик"}`,
      kind: "caption",
    },
    // Its repair may be a commercial one by now, whose card shows no claim.
    withdrawn && `Причина отзыва: ${withdrawn}`,
    answerDue && {
      text: `${overdue ? "срок истёк" : "ответ до"} ${deadlineDay(deadlineAt)}`,
      tone: overdue ? "crit" : "warn",
      kind: "caption",
    },
    compensationTotal > 0 && {
      text: `компенсация ${roundRub(compensationTotal)}`,
      tone: "safe",
      kind: "caption",
    },
    hasOverdueCompensation(claim) && { text: "Возмещение просрочено", tone: "crit" },
    ...compensations
      .filter(({ fulfilment }) => fulfilment?.overdue)
      .map((one) => ({ text: overdueCompensationText(one), kind: "caption" as const })),
  ];
}

/** What is left of one compensation. */
export const compensationRowText = ({ kind, remaining, dueOn, overdue }: ClaimCompensationRow): string =>
  [
    remaining !== null && `Осталось ${formatNumber(remaining)} ${COMPENSATION_SUMMARY_UNITS[kind]}.`,
    dueOn && `Срок ${formatDate(dueOn)}.`,
    overdue && "Просрочено",
  ]
    .filter(Boolean)
    .join(" ");

/**
 * "1-Р" and "Работы" give "1-Р · Работы".
 */
export const compensationRowTitle = ({ claimNumber, description }: ClaimCompensationRow) =>
  dots(claimNumber, description);
