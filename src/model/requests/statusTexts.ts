/*
 * Chooses the words for a request's status: the exchange label wins, then a contractor's wording,
 * then the general label from the status table.
 */
import { type RequestStatus, STATUS_META } from "./requestCodes";

export const ON_EXCHANGE_LABEL = "На бирже";

/** The wording of a status while a contractor from the exchange does the work. */
export const CONTRACTOR_STATUS_LABELS: { readonly [S in RequestStatus]?: string } = {
  ASSIGNED: "У исполнителя",
  IN_PROGRESS: "Исполнитель в работе",
  ON_OBJECT: "Исполнитель на объекте",
  COMPLETED_BY_ENGINEER: "Исполнитель сдал работы",
};

export function isOnExchange(status: RequestStatus, listingStatus: string | null | undefined): boolean {
  // A null or undefined listing status equals no string, so it gives false.
  return status === "DRAFT" && listingStatus === "OPEN";
}

interface StatusLabelOptions {
  onExchange?: boolean;
  viaContractor?: boolean;
}

export function requestStatusLabel(
  status: RequestStatus,
  { onExchange, viaContractor }: StatusLabelOptions = {},
): string {
  if (onExchange) return ON_EXCHANGE_LABEL;
  // CLOSED has no contractor wording, so it falls through to the general label.
  return (viaContractor && CONTRACTOR_STATUS_LABELS[status]) || STATUS_META[status].label;
}
