import { laborTotal, toRubles } from "../money/money";
import { CLAIM_INFO_LABELS, type ClaimInfoItem } from "./claimCodes";
import type { ClaimCompensation, ManufacturerClaim } from "./claimRecords";

/** Ends in the Cyrillic letter. */
export const claimNumber = (sequence: number): string => `${sequence}-Р`;

/** The platform's own rule: the app offers the letter without an address as well. */
export function canEmailClaim({
  status,
  manufacturer,
}: Pick<ManufacturerClaim, "status" | "manufacturer">): boolean {
  return status === "DRAFT" && !manufacturer.inKalvor && !!manufacturer.email;
}

/** In roubles. */
export function compensationAmount({
  kind,
  hours,
  rate,
  amount,
}: Pick<ClaimCompensation, "kind" | "hours" | "rate" | "amount">): number | null {
  return kind === "LABOR" && hours != null && rate != null ? toRubles(laborTotal(hours, rate)) : amount;
}

/** What the quantities of one compensation count. */
export function compensationUnit({
  kind,
  received,
}: Pick<ClaimCompensation, "kind"> & { received?: { part: { unit: string } } | null }): string {
  if (kind === "MONEY") return "₽";
  return kind === "LABOR" ? "ч" : (received?.part.unit ?? "шт");
}

export function hasOverdueCompensation({
  compensations,
}: {
  compensations: readonly { fulfilment?: { overdue: boolean } | null }[];
}): boolean {
  return compensations.some(({ fulfilment }) => fulfilment?.overdue);
}

/** What a recipient asks for: the data that he ticked, then his own words. */
export function claimInfoRequestText(items: readonly ClaimInfoItem[] | undefined, text: string): string {
  if (!items?.length) return text;
  const labels = [...new Set(items)].map((item) => CLAIM_INFO_LABELS[item]);
  return `Запрошены данные: ${labels.join(", ")}.${text && `\n\n${text}`}`;
}
