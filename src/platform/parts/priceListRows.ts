/*
 * Holds the columns of two spreadsheets, the full price list and the stock update, and turns one
 * row of cell texts into an item or a list of errors. Each parser reads all cells first, then
 * collects every error, so a user sees all that is wrong with a row at once. Both share
 * cellNumber, whose null for an empty cell and undefined for a bad one let an optional cell stay
 * blank yet reject nonsense. The column lists also type the rows, so the field names must match
 * what the parsers read.
 */
import { round2 } from "@/model/money/rounding";
import { parseDecimal } from "@/model/text/decimals";
import { normalizeArticle } from "@/parts/articles";

// Sellers and own suppliers upload price lists as spreadsheets, on the web. The platform reads them by these rules.

export const PRICE_LIST_COLUMNS = [
  {
    field: "article",
    header: "Артикул",
    required: true,
    hint: "Как в каталоге производителя; регистр, пробелы, дефисы и точки при сравнении не важны",
  },
  { field: "name", header: "Наименование", required: true, hint: "Фильтр масляный" },
  { field: "brand", header: "Марка", required: false, hint: "Komatsu, ЧЕТРА; пусто — любая" },
  { field: "price", header: "Цена с НДС", required: true, hint: "За единицу, руб.: 12500 или 12 500,50" },
  { field: "unit", header: "Единица", required: false, hint: "шт, л, компл; пусто — шт" },
  {
    field: "stockQty",
    header: "В наличии",
    required: false,
    hint: "Сколько единиц на складе; пусто — не указано",
  },
  {
    field: "deliveryDays",
    header: "Срок, дн.",
    required: false,
    hint: "Дней до отгрузки; пусто или 0 — со склада",
  },
] as const;

/**
 * Here stock is required, unlike in the full list, and an absent term column differs from an empty
 * cell.
 */
export const STOCK_UPDATE_COLUMNS = [
  { field: "article", header: "Артикул", required: true, hint: "Артикул из прайса" },
  { field: "stockQty", header: "В наличии", required: true, hint: "Сколько единиц на складе; 0 — нет" },
  {
    field: "deliveryDays",
    header: "Срок, дн.",
    required: false,
    hint: "Нет колонки — срок не меняется; пусто или 0 — со склада",
  },
] as const;

export const PRICE_LIST_FILE_NAMES = {
  template: "KALVOR_шаблон_прайс.xlsx",
  current: "KALVOR_прайс.xlsx",
} as const;

/**
 * The file limit is 10 × 1024 × 1024 bytes. The parsers below see one row at a time and do not
 * apply these limits.
 */
export const PRICE_LIST_LIMITS = { MAX_ROWS: 20_000, MAX_FILE_BYTES: 10_485_760 } as const;

/**
 * Derives the permitted cell names from a column list. Every cell is optional, because even a
 * required column may be missing from a row.
 */
type Cells<C extends readonly { field: string }[]> = Partial<Record<C[number]["field"], string>>;

export interface PriceListItem {
  article: string;
  /**
   * The normalized article, by which lists and requests are matched; `article` keeps the seller's
   * own spelling.
   */
  articleKey: string;
  name: string;
  /** None: any brand. */
  brand: string | null;
  price: number;
  unit: string;
  /**
   * Null means not stated, which differs from 0, none left.
   */
  stockQty: number | null;
  /** None: from stock. */
  deliveryDays: number | null;
}

export interface StockUpdateItem extends Pick<PriceListItem, "article" | "articleKey"> {
  stockQty: number;
  /** Absent where the file says nothing about it. */
  deliveryDays?: number | null;
}

/** Exactly one of the two is filled. */
interface ParsedRow<I> {
  item: I | null;
  errors: string[];
}

/** Null for an empty cell, `undefined` for one that is no number. */
function cellNumber(cell = ""): number | null | undefined {
  // Whitespace goes first, so that the currency sign is at the very end where the pattern looks
  // for it: "12 500,50 руб." becomes "12500.50". Just the first comma turns into a point, so
  // "1,234,5" stays unreadable and gives undefined. A cell with nothing but a currency sign counts
  // as empty.
  const text = cell
    .replace(/\s/g, "")
    .replace(",", ".")
    .replace(/(руб\.?|₽|р\.)$/i, "");
  return text === "" ? null : (parseDecimal(text) ?? undefined);
}

const MOST_STOCK = 1_000_000_000;
const MOST_PRICE = 100_000_000;
const MOST_DAYS = 365;

/**
 * Callers deal with null themselves; undefined, a cell that is no number, fails here. Fractions
 * are allowed, as units may be litres.
 */
const isStock = (value: number | undefined) => value !== undefined && value >= 0 && value <= MOST_STOCK;
const isTerm = (value: number | undefined) =>
  value !== undefined && Number.isInteger(value) && value >= 0 && value <= MOST_DAYS;

const WRONG_STOCK = "В наличии: число не меньше нуля";
const WRONG_TERM = `Срок, дн.: целое число от 0 до ${MOST_DAYS}`;

/**
 * Errors come out in the order of the checks, which follows the columns.
 */
export function parsePriceListRow(row: Cells<typeof PRICE_LIST_COLUMNS>): ParsedRow<PriceListItem> {
  const errors: string[] = [];
  const check = (isRight: boolean, message: string) => {
    if (!isRight) errors.push(message);
  };
  const article = row.article?.trim() ?? "";
  const articleKey = normalizeArticle(article);
  const name = row.name?.trim() ?? "";
  const brand = row.brand?.trim() || null;
  const price = cellNumber(row.price);
  const unit = row.unit?.trim() || "шт";
  const stockQty = cellNumber(row.stockQty);
  const deliveryDays = cellNumber(row.deliveryDays);
  // Limits apply to the rounded price, the one that is stored, so 0.004 is refused as zero. An
  // unreadable price also becomes 0 here and fails the same check.
  const rounded = round2(price ?? 0);

  check(articleKey !== "", "Артикул: укажите артикул");
  // Skipped when the key is empty, so that one bad article gives one message.
  check(articleKey === "" || article.length <= 100, "Артикул: не длиннее 100 символов");
  check(name !== "", "Наименование: укажите наименование");
  check(name.length <= 200, "Наименование: не длиннее 200 символов");
  check((brand ?? "").length <= 60, "Марка: не длиннее 60 символов");
  // An empty price gets its own message; zero, a negative, too large or unreadable one share the
  // other.
  if (price === null) errors.push("Цена с НДС: укажите цену");
  else check(rounded > 0 && rounded <= MOST_PRICE, "Цена с НДС: число больше нуля, до 100 000 000");
  check(unit.length <= 20, "Единица: не длиннее 20 символов");
  // Null passes because the column is optional, while undefined goes on to isStock and is refused.
  check(stockQty === null || isStock(stockQty), WRONG_STOCK);
  check(deliveryDays === null || isTerm(deliveryDays), WRONG_TERM);
  if (errors.length > 0) return { item: null, errors };
  // A term of 0 is stored as null, since both mean from stock. Stock of 0 is kept, because it says
  // something other than an empty cell.
  const item = {
    article,
    articleKey,
    name,
    brand,
    price: rounded,
    unit,
    stockQty: stockQty ?? null,
    deliveryDays: deliveryDays || null,
  };
  return { item, errors };
}

/** Changes what is known of an article that the price list already has. */
export function parseStockRow(row: Cells<typeof STOCK_UPDATE_COLUMNS>): ParsedRow<StockUpdateItem> {
  const errors: string[] = [];
  const article = row.article?.trim() ?? "";
  const articleKey = normalizeArticle(article);
  const stockQty = cellNumber(row.stockQty);
  const deliveryDays = cellNumber(row.deliveryDays);
  if (articleKey === "") errors.push("Артикул: укажите артикул");
  // An empty cell is an error here, so stock cannot be wiped out by leaving it blank; 0 has to be
  // written.
  if (stockQty === null) errors.push("В наличии: укажите количество, 0 — нет");
  else if (!isStock(stockQty)) errors.push(WRONG_STOCK);
  if (deliveryDays !== null && !isTerm(deliveryDays)) errors.push(WRONG_TERM);
  if (errors.length > 0) return { item: null, errors };
  // Without the column the property is left out, and the known term can stay. An empty cell or 0
  // gives an explicit null, from stock.
  const term = row.deliveryDays === undefined ? {} : { deliveryDays: deliveryDays || null };
  return { item: { article, articleKey, stockQty: stockQty ?? 0, ...term }, errors };
}
