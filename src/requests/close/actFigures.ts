import { ApiError } from "@/core/errors";
import type { Question } from "@/device/dialogType";
import { changesOf, contractTerms } from "@/exchange/terms/termsRules";
import type { ContractChange } from "@/model/exchange/exchangeDeals";
import {
  agreedPriceTotals,
  formatMoneyWithCurrency,
  toKopecks,
  type VatRate,
  vatLabel,
} from "@/model/money/money";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { approvedAdditions, unpricedAdditions } from "../additions/agreedAdditions";
import { outsideContractor } from "../outsideContractor";
import { type ClosePriceForm, type CloseWorkForm, closeInputs, closeTotals } from "./closeRules";

export interface ActFigures {
  /** In kopecks. */
  rows: { label: string; amount: number }[];
  total: number;
}

interface CloseForms {
  prices: ClosePriceForm;
  work: CloseWorkForm;
}

/** What the act will come to. Works won on the exchange cost what was agreed there. */
export function actFigures(
  request: RequestDetail,
  { prices, work }: CloseForms,
  vatRate: VatRate,
): ActFigures {
  const { source, additions, parts, engineerHours, externalPrice } = request;
  if (source?.price != null) {
    const approved = additions
      .filter(({ status }) => status === "APPROVED")
      .reduce((sum, { net }) => sum + toKopecks(net ?? 0), 0);
    const { agreedBase, extra, vat, total } = agreedPriceTotals(source.price, vatRate, approved);
    const rows = [
      { label: "Основные работы по заявке с биржи", amount: agreedBase },
      ...(extra > 0 ? [{ label: "Согласованные дополнения", amount: extra }] : []),
      { label: vatLabel(vatRate), amount: vat },
    ];
    return { rows, total };
  }
  const { materials, labor, vat, total } = closeTotals(parts, engineerHours ?? 0, prices, vatRate, work);
  const rows = [
    { label: "Запчасти", amount: materials },
    { label: "Работы", amount: labor },
    { label: vatLabel(vatRate), amount: vat },
  ];
  if (externalPrice == null || outsideContractor(request) === null) return { rows, total };
  const amount = toKopecks(externalPrice);
  return { rows: [...rows, { label: "Акт подрядчика", amount }], total: total + amount };
}

/**
 * The lines that cost nothing for want of a price, as typed or else as the request has them. The customer's own parts
 * need none, and beside a price from the exchange only additions do.
 */
export function unpriced(
  { source, parts, additions }: Pick<RequestDetail, "source" | "parts" | "additions">,
  forms?: CloseForms,
): string[] {
  if (source?.price != null) return unpricedAdditions({ additions }).map(({ seq }) => `дополнение № ${seq}`);
  const ours = parts.filter((part) => part.source !== "CUSTOMER");
  const lines = forms ? closeInputs(ours, 0, forms.prices, forms.work).parts : ours;
  return lines.filter(({ unitPrice }) => unitPrice === null).map(({ name }) => name);
}

/** The act has the old sum, and once it is made the customer can't agree to the new one. */
export function undecidedSum({ source }: Pick<RequestDetail, "source">): string | null {
  const isUndecided = ({ status, price }: ContractChange) => status === "PENDING" && price !== null;
  const change = changesOf({ contractor: null, source }).find(isUndecided);
  return change ? `Заказчик ещё не согласовал новые условия: ${contractTerms(change)}.` : null;
}

/** What is asked before the act is made: nobody can change its sum afterwards. */
export function closeQuestion(request: RequestDetail, forms: CloseForms, vatRate: VatRate): Question {
  const names = unpriced(request, forms);
  const text = [
    `К оплате ${formatMoneyWithCurrency(actFigures(request, forms, vatRate).total)}.`,
    names.length > 0 && `Без цены: ${names.join(", ")}.`,
    undecidedSum(request),
    "После закрытия цены и отчёт не меняются, акт формируется сразу.",
  ];
  return {
    title: "Закрыть заявку?",
    text: text.filter(Boolean).join(" "),
    yes: "Закрыть",
    no: "Проверить ещё",
  };
}

/** An addition that nobody has decided on would be missing from the agreed price. */
export const waitsForAddition = ({ source, additions }: Pick<RequestDetail, "source" | "additions">) =>
  source?.price != null && additions.some(({ status }) => status === "PENDING");

export const WAITS_FOR_ADDITION = "Дождитесь согласования дополнения или отзовите его перед выпуском акта.";

/** Fails if the saved request has other additions than the screen at the press: nobody has seen that act. */
export function assertAgreed(
  saved: Pick<RequestDetail, "source" | "additions">,
  seen: Pick<RequestDetail, "additions">,
): void {
  const message = waitsForAddition(saved)
    ? WAITS_FOR_ADDITION
    : approvedSums(saved) !== approvedSums(seen) && "Согласованные дополнения изменились. Проверьте акт";
  if (message) throw new ApiError(409, { code: "NOT_AGREED", message });
}

const approvedSums = (request: Pick<RequestDetail, "additions">) =>
  approvedAdditions(request)
    .map(({ id, total }) => `${id} ${total}`)
    .sort()
    .join();
