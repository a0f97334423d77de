import { reconcileExchangeAct } from "@/exchange/reconcileAct";
import { formatRub } from "@/model/money/roubles";
import type { AdditionLine, AdditionTerms } from "@/model/requests/additions";
import type { RequestDetail, RequestPart } from "@/model/requests/requestDetail";
import { coverParts } from "@/model/requests/samePart";
import { readNumber } from "@/model/text/decimals";
import { localId } from "@/sync/localId";
import type { QueuedAction } from "@/sync/queuedAction";
import { tooShort } from "@/ui/tooShort";
import { queuedAddition } from "../steps/stepContent";
import { additionPartUnitNet, canSignOnSite } from "./additionRules";
import type { AdditionSignature } from "./additionSignature";

/** A line as typed. Each keeps the texts of both kinds, so that switching the kind loses nothing. */
export interface AdditionRow {
  kind: "WORK" | "PART";
  name: string;
  article: string;
  hours: string;
  rate: string;
  quantity: string;
  unit: string;
  price: string;
  /** In the company's catalog. */
  partId: string | null;
  /** A part from the engineer's report, whose price is typed with VAT. */
  fromReport: boolean;
}

/** A line as it is sent. A price that is none is not set yet. */
export type NewAdditionLine =
  | { kind: "WORK"; name: string; hours: number; rate: number | null }
  | {
      kind: "PART";
      name: string;
      article: string | null;
      quantity: number;
      unit: string;
      price: number | null;
      partId?: string;
    };

const EMPTY: Omit<AdditionRow, "kind"> = {
  name: "",
  article: "",
  hours: "",
  rate: "",
  quantity: "",
  unit: "",
  price: "",
  partId: null,
  fromReport: false,
};

export const newRow = (
  kind: AdditionRow["kind"],
  { laborRate }: Pick<AdditionTerms, "laborRate">,
): AdditionRow => ({
  ...EMPTY,
  kind,
  hours: "1",
  rate: laborRate ? String(laborRate) : "",
  quantity: "1",
  unit: "шт",
});

const reportedRow = ({ name, article, unit, quantity, partId }: RequestPart): AdditionRow => ({
  ...EMPTY,
  kind: "PART",
  name,
  article: article ?? "",
  unit,
  quantity: String(quantity),
  partId,
});

/** A reported part whose price is still to be typed, with VAT. */
export const rowToPrice = (part: RequestPart): AdditionRow => ({ ...reportedRow(part), fromReport: true });

/** A reported part with the price that is known for it, without VAT. */
export const pricedRow = (part: RequestPart): AdditionRow => ({
  ...reportedRow(part),
  price: String(part.unitPrice ?? part.suggestedPrice ?? ""),
});

type Source = Pick<RequestDetail, "parts" | "source" | "additions" | "includedActParts">;

/**
 * The reported parts, as much of each as no addition asks for or has agreed on. `steps` are the user's own, which are
 * still on the phone.
 */
export function partsToAgree(
  { parts, additions }: Pick<Source, "parts" | "additions">,
  steps: readonly QueuedAction[],
): RequestPart[] {
  const known = additions.filter(({ status }) => status === "PENDING" || status === "APPROVED");
  const queued = steps
    .filter(({ code }) => code === "ADDITION")
    .map(queuedAddition)
    .filter(({ signature }) => signature?.agree !== false);
  const lines = [...known, ...queued].flatMap(
    (addition): (AdditionLine | ReturnType<typeof queuedAddition>["lines"][number])[] => addition.lines,
  );
  const partLines = lines.filter((line) => line.kind === "PART");
  return coverParts(parts, partLines).flatMap(({ part, open }) =>
    open > 0 ? [{ ...part, quantity: plainQuantity(open) }] : [],
  );
}

/** What is left of 1.2 after 1 reads 0.2 in the form. */
const plainQuantity = (quantity: number) => Number(quantity.toFixed(6));

/** What the form opens with when the price of a reported part is to be agreed. */
export function firstRows(
  request: Source,
  partId: string | undefined,
  reconciles: boolean,
  steps: readonly QueuedAction[],
): AdditionRow[] {
  const isAsked = ({ id }: RequestPart) => id === partId;
  if (!reconciles) return partsToAgree(request, steps).filter(isAsked).map(rowToPrice);
  const part = request.parts.find(isAsked);
  const quantity = part ? openQuantity(request, part) : 0;
  return part && quantity > 0 ? [rowToPrice({ ...part, quantity })] : [];
}

/** How much of a part neither the price of the exchange nor an approved addition pays for. */
function openQuantity({ parts, source, additions, includedActParts = [] }: Source, part: RequestPart) {
  if (source?.price == null) return part.quantity;
  const own = parts.filter((known) => known.source !== "CUSTOMER");
  const act = reconcileExchangeAct(source.price, own, additions, includedActParts);
  const found = act.parts.find(({ id }) => id === part.id);
  if (!found) return part.quantity;
  return found.status === "UNRECONCILED" ? plainQuantity(found.remainingQuantity) : 0;
}

/** "1 500,5" is 1500.5; null for what is no number. */
const numberOf = (text: string) => readNumber(text) ?? null;

export interface Pricing {
  /** An engineer leaves the prices to the dispatcher. */
  entersPrices: boolean;
  vatRate: number | null;
}

export function priceLabel(fromReport: boolean, vatRate: number | null): string {
  if (!vatRate) return "Цена за единицу, ₽";
  return fromReport ? "Цена за единицу с НДС, ₽" : "Цена за единицу без НДС, ₽";
}

export function additionLines(
  rows: readonly AdditionRow[],
  { entersPrices, vatRate }: Pricing,
): NewAdditionLine[] {
  return rows
    .filter(({ name }) => name.trim().length >= 2)
    .map((row) => {
      const name = row.name.trim();
      if (row.kind === "WORK") {
        const rate = entersPrices ? numberOf(row.rate) : null;
        return { kind: "WORK", name, hours: numberOf(row.hours) ?? 0, rate };
      }
      const typed = entersPrices ? numberOf(row.price) : null;
      return {
        kind: "PART",
        name,
        article: row.article.trim() || null,
        quantity: numberOf(row.quantity) ?? 0,
        unit: row.unit.trim() || "шт",
        price: typed !== null && row.fromReport ? additionPartUnitNet(typed, vatRate) : typed,
        ...(row.partId && { partId: row.partId }),
      };
    });
}

/** What an addition still needs before it can leave the form. */
export function missingInAddition(
  reason: string,
  lines: readonly NewAdditionLine[],
  entersPrices: boolean,
): string[] {
  const missing = lines.flatMap((line) => {
    const isWork = line.kind === "WORK";
    const [amount, price] = isWork ? [line.hours, line.rate] : [line.quantity, line.price];
    return [
      amount <= 0 && (isWork ? "часы" : "количество"),
      entersPrices && (price === null || price < 0) && (isWork ? "ставка" : "цена"),
    ];
  });
  const all = [tooShort(reason, 5, "что вскрылось"), lines.length === 0 && "работа или запчасть", ...missing];
  return [...new Set(all.filter((text) => text !== false))];
}

/** Whether the customer's representative may sign at once, what is said if not, and the button that keeps it for later. */
export function waysToAgree(
  total: number | null,
  { signLimit, customerInKalvor }: Pick<AdditionTerms, "signLimit" | "customerInKalvor">,
  isCompleted: boolean,
) {
  const mayBeSigned = canSignOnSite(total, signLimit);
  const instead = customerInKalvor
    ? ", согласует заказчик в приложении"
    : ". Согласуйте письменно и впишите работы в отчёт";
  return {
    signs: mayBeSigned && !isCompleted,
    aboveLimit:
      !mayBeSigned &&
      !isCompleted &&
      `Дороже ${formatRub(signLimit ?? 0)} — подпись на месте не принимается${instead}`,
    // A customer who does not use the app can't be sent it, but what was typed must not be lost.
    keep:
      ((mayBeSigned && !isCompleted) || !customerInKalvor) &&
      (mayBeSigned ? "Сохранить — подпишут позже" : "Сохранить"),
  };
}

/** How the addition leaves the form: signed here, sent to the customer, or kept to be signed later. */
export interface Leaving {
  signature?: AdditionSignature;
  send?: true;
}

/** The server knows a repeated delivery by its key. */
export const additionBody = (
  requestId: string,
  reason: string,
  lines: NewAdditionLine[],
  { signature, send }: Leaving,
) => ({
  key: localId(requestId.slice(0, 8)),
  reason: reason.trim(),
  lines,
  clientCreatedAt: new Date().toISOString(),
  ...(signature && { signature }),
  ...(send && { send }),
});

const NOT_YET = "Ответ придёт вам — до него эти работы не выполняйте";

/** What the user reads once the addition is in the queue. */
export function additionKept(
  { signature, send }: Leaving,
  entersPrices: boolean,
  mayBeSigned: boolean,
): [title: string, text: string] {
  if (signature?.agree) {
    return [
      "Согласовано",
      "Подпись сохранена на телефоне и уйдёт на сервер, как только будет связь. Можно делать эти работы",
    ];
  }
  if (signature) return ["Заказчик отказался", "Эти работы не выполняйте — их не будет в акте"];
  if (send) {
    const next = entersPrices
      ? "Заказчик получит уведомление"
      : "Диспетчер проставит цены и отправит заказчику";
    return ["Сохранено", `Уйдёт, как только будет связь. ${next}. ${NOT_YET}`];
  }
  return [
    "Сохранено",
    `Пока заказчик не ${mayBeSigned ? "подпишет" : "согласует"}, эти работы не выполняйте`,
  ];
}
