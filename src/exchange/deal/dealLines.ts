/*
 * Words the facts of a deal for the customer and decides who may see the contractor's contacts.
 * The functions are pure and return falsy entries for facts that are missing, so callers can pass
 * the result straight to `Lines`.
 */
import { COMPANY_MODE_LABELS, type CompanyMode } from "@/model/company/companies";
import type { RequestContractorInfo } from "@/model/exchange/exchangeDeals";
import { formatRub } from "@/model/money/roubles";
import { STATUS_META } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";

/** Factories and fleets deal with the contractor's office alone. */
export const hidesContacts = (mode: CompanyMode | null | undefined): boolean =>
  !mode || mode === "FACTORY" || mode === "FLEET_OWNER";

/** Who does the works, and for how much. */
export function contractorLines({ company, price, request }: RequestContractorInfo): Line[] {
  // A null price drops its line, but zero would be printed. The contractor's request and its
  // engineer are separate entries, so a request without an assignee still shows its number and
  // status.
  return [
    { text: dots(company.name, COMPANY_MODE_LABELS[company.mode]?.title), kind: "heading" },
    price !== null && `Договорились на ${formatRub(price)}`,
    request && `У исполнителя ${request.number} — ${STATUS_META[request.status].label.toLowerCase()}`,
    request?.assignee && `Инженер: ${request.assignee.fullName}`,
  ];
}

/** When the contractor promised to come, and whether he has. */
export function arrivalLines({
  status,
  arrivedAt,
  contractor,
}: Pick<RequestDetail, "status" | "arrivedAt" | "contractor">): Line[] {
  // With no contractor there is no promise either, yet a recorded arrival still gets its line.
  const promisedAt = contractor?.promisedAt;
  // A missing arrival is worth mentioning only after a promise and in ASSIGNED or IN_PROGRESS. In
  // ON_OBJECT, or once the request is closed, the caption would mislead.
  const isAwaited = !!promisedAt && (status === "ASSIGNED" || status === "IN_PROGRESS");
  // Arrival has one slot: a recorded time wins over the caption. A promise with ASSIGNED and no
  // arrival gives two lines; IN_PROGRESS with neither gives none.
  return [
    promisedAt && `Обещанный выезд ${formatDateTime(promisedAt)}`,
    arrivedAt
      ? `Прибыл на объект ${formatDateTime(arrivedAt)}`
      : isAwaited && { text: "Прибытие на объект ещё не отмечено.", kind: "caption" },
  ];
}
