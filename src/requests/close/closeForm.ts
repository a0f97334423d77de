import type { RequestDetail, RequestPart } from "@/model/requests/requestDetail";
import type { PricingPayload } from "@/model/requests/reviewBodies";
import { LIMITS } from "@/model/server/limits";
import { withComma } from "@/model/text/decimals";
import { tooShort } from "@/ui/tooShort";
import { type AddedPartLine, type ClosePriceForm, type CloseWorkForm, parsePrice } from "./closeRules";

// One form holds all texts of the screen. Parts and new lines come and go, so their texts are named by their ids.

export type CloseTexts = Readonly<Record<string, string>>;

export const textName = {
  price: (id: string) => `price ${id}`,
  quantity: (id: string) => `quantity ${id}`,
  name: (key: string) => `name ${key}`,
  /** Not typed: the part as it was on the server when its texts were filled. */
  origin: (id: string) => `origin ${id}`,
};

export const typedNumber = (value: number | null) => (value === null ? "" : withComma(value));
const originOf = ({ unitPrice, quantity }: RequestPart) => JSON.stringify([unitPrice, quantity]);

export function partTexts(parts: readonly RequestPart[]): CloseTexts {
  return Object.fromEntries(
    parts.flatMap((part) => [
      [textName.price(part.id), typedNumber(part.unitPrice ?? part.suggestedPrice)],
      [textName.quantity(part.id), typedNumber(part.quantity)],
      [textName.origin(part.id), originOf(part)],
    ]),
  );
}

export function firstTexts(request: RequestDetail, laborRate: number | null): CloseTexts {
  return {
    report: request.engineerReport ?? "",
    hours: typedNumber(request.engineerHours),
    laborRate: typedNumber(laborRate),
    ...partTexts(request.parts),
  };
}

/** What is typed and done in the form at one moment. */
export interface CloseState {
  texts: CloseTexts;
  edits: PartEdits;
}

/**
 * The form goes on from its own prices, which the server has saved without closing the request: the lines that were new
 * are parts of the request now, and all that was typed stays, also since then.
 */
export function afterSaving(now: CloseState, sent: CloseState, parts: readonly RequestPart[]): CloseState {
  const nameOf = ({ texts }: CloseState, { key }: NewLine) => texts[textName.name(key)]?.trim();
  const joined = newParts(now.texts, parts);
  const free = [...joined];
  const saved = sent.edits.added.flatMap((line) => {
    const place = free.findIndex(({ name }) => name === nameOf(sent, line));
    return place < 0 ? [] : [{ line, part: free.splice(place, 1)[0]! }];
  });
  // Renamed or taken out since, a line is no longer the part that it became.
  const isLeft = ({ line, part }: (typeof saved)[number]) =>
    now.edits.added.includes(line) && nameOf(now, line) === part.name;
  const kept = saved.filter(isLeft);
  const typed = kept.flatMap(({ line: { key }, part: { id } }) => [
    [textName.price(id), now.texts[textName.price(key)]],
    [textName.quantity(id), now.texts[textName.quantity(key)]],
  ]);
  return {
    texts: {
      ...now.texts,
      ...partTexts(joined),
      ...Object.fromEntries(typed),
      ...Object.fromEntries(parts.map((part) => [textName.origin(part.id), originOf(part)])),
    },
    edits: {
      removed: [
        ...now.edits.removed.filter((id) => !sent.edits.removed.includes(id)),
        ...saved.filter((one) => !isLeft(one)).map(({ part }) => part.id),
      ],
      added: now.edits.added.filter((line) => !kept.some((one) => one.line === line)),
    },
  };
}

/** Whether the request has the prices that were sent. `before`: its parts until then. */
export function hasPrices(
  { laborRate, parts }: Pick<RequestDetail, "laborRate" | "parts">,
  sent: PricingPayload,
  before: readonly RequestPart[],
): boolean {
  const joined = parts.filter(({ id }) => !before.some((known) => known.id === id));
  return (
    laborRate === sent.laborRate &&
    (sent.parts ?? []).every((line) => {
      const { id, remove, name, quantity, unitPrice } = line;
      const isSame = (part: RequestPart) =>
        part.unitPrice === unitPrice && (quantity === undefined || part.quantity === quantity);
      if (!id) return joined.some((part) => part.name === name && isSame(part));
      const part = parts.find((known) => known.id === id);
      return remove ? !part : !!part && isSame(part);
    })
  );
}

/** The parts that the server has got since the form was filled. */
export function newParts(texts: CloseTexts, parts: readonly RequestPart[]): RequestPart[] {
  return parts.filter(({ id }) => texts[textName.origin(id)] === undefined);
}

/** What others have changed of the parts in the form; a text, empty when nothing. */
export function changedParts(texts: CloseTexts, parts: readonly RequestPart[]): string {
  const changed = parts.filter((part) => {
    const origin = texts[textName.origin(part.id)];
    return origin !== undefined && origin !== originOf(part);
  });
  return changed.map((part) => `${part.id} ${originOf(part)}`).join();
}

/** A line that the user has added; its name, quantity and price are typed. */
export type NewLine = Pick<AddedPartLine, "key" | "article" | "unit"> & {
  /** The catalog part that it was taken from, while it still bears its name. */
  catalog?: { id: string; name: string };
};

export const newLineTexts = (key: string, name = ""): CloseTexts => ({
  [textName.name(key)]: name,
  [textName.quantity(key)]: "1",
  [textName.price(key)]: "",
});

/** What the user has done to the list of parts. */
export interface PartEdits {
  removed: readonly string[];
  added: readonly NewLine[];
}

export function closeForms(
  texts: CloseTexts,
  parts: readonly Pick<RequestPart, "id" | "issuedAt">[],
  { removed, added }: PartEdits,
): { prices: ClosePriceForm; work: CloseWorkForm } {
  const typed = (name: string) => texts[name] ?? "";
  const byPart = (name: (id: string) => string, of = parts) =>
    Object.fromEntries(of.map(({ id }) => [id, typed(name(id))]));
  return {
    prices: { prices: byPart(textName.price), laborRate: typed("laborRate") },
    work: {
      hours: typed("hours"),
      report: typed("report"),
      // What the warehouse has issued meanwhile keeps its quantity, whatever was typed before.
      quantities: byPart(
        textName.quantity,
        parts.filter(({ issuedAt }) => !issuedAt),
      ),
      removed,
      added: added.map((line) => addedLine(texts, line)),
    },
  };
}

function addedLine(texts: CloseTexts, { key, article, unit, catalog }: NewLine): AddedPartLine {
  const name = texts[textName.name(key)] ?? "";
  return {
    key,
    article,
    unit,
    name,
    quantity: texts[textName.quantity(key)] ?? "",
    price: texts[textName.price(key)] ?? "",
    partId: catalog?.name === name ? catalog.id : undefined,
  };
}

export const priceError = (text = "") =>
  Number.isNaN(parsePrice(text)) ? "Например 4200 или 4200,50" : undefined;

export const rateError = (text = "") =>
  Number.isNaN(parsePrice(text)) ? "Введите сумму, например 3000" : undefined;

/**
 * Hours of 0 would show no labour, while the server bills those of the request. The engineer's own may be finer than
 * what is typed here, such as 1,333.
 */
export function hoursError(text = "", engineerHours: number | null = null): string | undefined {
  const hours = parsePrice(text);
  const isUntouched = Number.isNaN(hours) && text === typedNumber(engineerHours);
  return hours || hours === null || isUntouched ? undefined : "Укажите нормо-часы";
}

/**
 * What the field of a quantity says. Blank, a part keeps its own, which may be finer than what is typed here; a new
 * line has none.
 */
export function quantityError(text = "", own?: number): string | undefined {
  const quantity = parsePrice(text);
  if (own !== undefined && (quantity === null || text === typedNumber(own))) return undefined;
  if (Number.isNaN(quantity)) return "Например 2 или 2,5";
  return quantity ? undefined : "Количество должно быть больше нуля";
}

/** What the fields of a new line say. One in which nothing was typed stays out of the act. */
export function newLineErrors(texts: CloseTexts, line: NewLine) {
  const { name, article, quantity, price } = addedLine(texts, line);
  const isNamed = !!name.trim();
  if (!isNamed && !article && !price.trim() && ["", "1"].includes(quantity.trim())) return {};
  return {
    name: isNamed ? undefined : "Укажите наименование",
    quantity: quantityError(quantity),
    price: priceError(price),
  };
}

export const reportError = (text = "") =>
  text.trim().length < LIMITS.MIN_ENGINEER_REPORT_LENGTH
    ? `Не короче ${LIMITS.MIN_ENGINEER_REPORT_LENGTH} символов`
    : undefined;

/** What can't go into the act as it was typed, by its names. A part taken out of the act is not on the screen. */
export function missingInAct(
  texts: CloseTexts,
  { engineerHours, parts }: Pick<RequestDetail, "engineerHours" | "parts">,
  { removed, added }: PartEdits,
): string[] {
  const lines = added.map((line) => newLineErrors(texts, line));
  const kept = parts.filter(({ id }) => !removed.includes(id));
  // What the warehouse has issued has no field for its quantity.
  const isCountWrong = ({ id, quantity, issuedAt }: RequestPart) =>
    !issuedAt && quantityError(texts[textName.quantity(id)], quantity);
  const missing = {
    "наименование запчасти": lines.some(({ name }) => name),
    "количество запчасти": lines.some(({ quantity }) => quantity) || kept.some(isCountWrong),
    "цена запчасти":
      lines.some(({ price }) => price) || kept.some(({ id }) => priceError(texts[textName.price(id)])),
    "нормо-часы": hoursError(texts.hours, engineerHours),
    "ставка нормо-часа": rateError(texts.laborRate),
  };
  const report = tooShort(texts.report, LIMITS.MIN_ENGINEER_REPORT_LENGTH, "отчёт для акта");
  return [
    ...(report ? [report] : []),
    ...Object.entries(missing).flatMap(([name, isMissing]) => (isMissing ? name : [])),
  ];
}

/** Lots chosen by the part's id; null: "without a lot". */
export type LotChoices = Readonly<Record<string, string | null>>;

/** Adds the chosen lots, each with where its part is taken from. */
export function withLots(
  body: PricingPayload,
  parts: readonly RequestPart[],
  lots: LotChoices,
): PricingPayload {
  return {
    ...body,
    parts: body.parts?.map((line) => {
      const part = parts.find(({ id }) => id === line.id);
      const lotId = part && lots[part.id];
      if (!part || line.remove || lotId === undefined) return line;
      const { source, warehouseId, partId } = part;
      return { ...line, source, warehouseId, partId, lotId };
    }),
  };
}
