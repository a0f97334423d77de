import { cityFromAddress } from "@/model/exchange/listingTexts";
import type { PartQuoteInput } from "@/model/parts/quoteBodies";
import type { PartDelivery } from "@/model/parts/quoteCodes";
import type { PartQuote, PurchaseCandidate } from "@/model/parts/quoteRecords";
import { MOVED_MAX } from "@/model/parts/stockFields";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { numberError, readNumber, withComma } from "@/model/text/decimals";
import { parseDateInput } from "@/model/time/dateInput";
import type { PartNeed } from "@/requests/partNeeds/partNeedRecords";
import { partNeedQuoteLines } from "@/requests/partNeeds/partNeedRules";

/** One part to ask for, as typed. */
export interface QuoteFormLine {
  /** In the company's catalog; null for a part that was typed. */
  partId: string | null;
  /** The planned part of a repair that it came from, when one purchase gathers the parts of several. */
  candidateId?: string;
  workRequestId?: string;
  workRequestNumber?: string;
  article: string;
  name: string;
  unit: string;
  quantity: string;
}

/** A price request before it is sent: texts as typed. */
export interface QuoteForm {
  /** The service request that the parts are for. */
  requestId: string | null;
  brand: string;
  model: string;
  city: string;
  neededBy: string;
  comment: string;
  lines: readonly QuoteFormLine[];
  deliveryKind: PartDelivery;
  deliveryAddress: string;
  pickupBy: "SERVICE" | "CUSTOMER";
  /** Own suppliers who get a link. */
  contactIds: readonly string[];
}

/** What is kept as a typed text. */
export type QuoteTextName = Exclude<keyof QuoteForm, "requestId" | "lines" | "contactIds">;

export const emptyQuoteLine = (): QuoteFormLine => ({
  partId: null,
  article: "",
  name: "",
  unit: "шт",
  quantity: "1",
});

/** A line as a list elsewhere has it. */
export const quoteFormLine = (line: {
  partId?: string | null;
  article: string | null;
  name: string;
  unit: string;
  quantity: number;
}): QuoteFormLine => ({
  partId: line.partId ?? null,
  article: line.article ?? "",
  name: line.name,
  unit: line.unit,
  quantity: withComma(line.quantity),
});

/** What is known of the machine, the place and the parts. */
export function quoteFormFromRequest(request: RequestDetail | null, need: PartNeed | null): QuoteForm {
  const { equipment, site, client } = request ?? {};
  const parts = need ? partNeedQuoteLines(need) : (request?.parts ?? []);
  return {
    requestId: request?.id ?? null,
    brand: equipment?.manufacturer ?? "",
    model: equipment?.model ?? "",
    city: cityFromAddress(site?.address || client?.address),
    neededBy: "",
    comment: "",
    lines: parts.length > 0 ? parts.map(quoteFormLine) : [emptyQuoteLine()],
    deliveryKind: "WAREHOUSE",
    deliveryAddress: [site?.name, site?.address].filter(Boolean).join(", "),
    pickupBy: "SERVICE",
    contactIds: [],
  };
}

export const neededByError = (text: string): string | null =>
  text.trim() === "" || parseDateInput(text) ? null : "Формат: 30.09.2027";

export const isBlankLine = ({ article, name }: Pick<QuoteFormLine, "article" | "name">): boolean =>
  !article.trim() && !name.trim();

/** Whether a repair's planned part is on the form: a second tap would buy it twice. */
export const isAdded = (lines: readonly QuoteFormLine[], { id }: Pick<PurchaseCandidate, "id">): boolean =>
  lines.some(({ candidateId }) => candidateId === id);

const readQuantity = (text: string) => readNumber(text, { empty: 0 });

/** What is wrong with the quantity of a line that will be sent. */
export const quoteQuantityError = (line: QuoteFormLine): string | undefined =>
  isBlankLine(line) ? undefined : numberError(line.quantity, { positive: true, most: MOVED_MAX });

export const canSendQuote = ({ neededBy, lines }: Pick<QuoteForm, "neededBy" | "lines">): boolean =>
  !neededByError(neededBy) && !lines.some(quoteQuantityError);

/** What is sent. Blank lines are left out: `lineIndex` tells where each line that went stands in the form. */
export function buildQuoteBody(form: QuoteForm): { body: PartQuoteInput; lineIndex: number[] } {
  const { deliveryKind, neededBy } = form;
  const sent = form.lines.map((line, index) => ({ line, index })).filter(({ line }) => !isBlankLine(line));
  const body = {
    requestId: form.requestId,
    brand: form.brand.trim(),
    model: form.model.trim() || null,
    city: form.city.trim(),
    neededBy: neededBy.trim() ? parseDateInput(neededBy) : null,
    comment: form.comment.trim() || null,
    lines: sent.map(({ line: { partId, workRequestId, article, name, unit, quantity } }) => ({
      partId,
      ...(workRequestId && { workRequestId }),
      article: article.trim(),
      name: name.trim(),
      unit: unit.trim() || "шт",
      quantity: readQuantity(quantity) ?? Number.NaN,
    })),
    deliveryKind,
    deliveryAddress: deliveryKind === "SITE" ? form.deliveryAddress.trim() || null : null,
    pickupBy: deliveryKind === "PICKUP" ? form.pickupBy : null,
    contactIds: [...form.contactIds],
  };
  return { body, lineIndex: sent.map(({ index }) => index) };
}

/** Puts the server's errors on the lines of the form that they are about. */
export const mapQuoteErrors = (
  errors: Readonly<Record<string, string>>,
  lineIndex: readonly number[],
): Record<string, string> =>
  Object.fromEntries(
    Object.entries(errors).map(([path, message]) => {
      const [, sent, field] = /^lines\.(\d+)\.(.+)$/.exec(path) ?? [];
      const index = lineIndex[Number(sent)];
      return [index === undefined ? path : `lines.${index}.${field}`, message];
    }),
  );

/** The errors of one line of the form, by the names of its fields. */
export function lineErrors(errors: Readonly<Record<string, string>>, index: number): Record<string, string> {
  const line = `lines.${index}.`;
  const own = Object.entries(errors).filter(([path]) => path.startsWith(line));
  return Object.fromEntries(own.map(([path, message]) => [path.slice(line.length), message]));
}

export const quoteSentMessage = ({
  number,
  brand,
  city,
  toAll,
}: Pick<PartQuote, "number" | "brand" | "city" | "toAll">): string =>
  toAll
    ? `Запрос ${number} отправлен: поставщиков ${brand} в ${city} нет — ушёл всем поставщикам города`
    : `Запрос ${number} отправлен поставщикам ${brand} — предложения придут уведомлением`;
