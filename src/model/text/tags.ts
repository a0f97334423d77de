import { BRAND_ALIASES, BRANDS } from "../equipment/brands";

/** Texts with equal keys name the same thing, however they are typed. */
function matchingKey(text: string): string {
  return text
    .trim()
    .toLowerCase()
    .replaceAll("ё", "е")
    .replace(/[\s\-_.«»"']+/g, " ")
    .trim();
}

/** Single blanks, none at the ends. */
export function tidy(text: string): string {
  return text.replace(/\s+/g, " ").trim();
}

/** The texts of a list as typed, with commas or semicolons between them. */
export const typedList = (text: string): string[] =>
  text
    .split(/[,;]/)
    .map((piece) => piece.trim())
    .filter(Boolean);

function capitalized(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}

const indexes = new WeakMap<readonly string[], Map<string, string>>();

function indexOf(list: readonly string[]): Map<string, string> {
  let index = indexes.get(list);
  if (!index) {
    index = new Map(list.map((item) => [matchingKey(item), item]));
    if (list === BRANDS) {
      for (const [brand, aliases] of Object.entries(BRAND_ALIASES)) {
        for (const alias of aliases) index.set(matchingKey(alias), brand);
      }
    }
    indexes.set(list, index);
  }
  return index;
}

/** The list's own form of a typed tag, or the tidied text when the list has none. */
export function normalizeTag(text: string, list: readonly string[]): string {
  const typed = tidy(text);
  return indexOf(list).get(matchingKey(typed)) ?? capitalized(typed);
}

/** The list's own forms of typed tags, each once. */
export function normalizeTags(texts: readonly string[], list: readonly string[]): string[] {
  const tags = new Map<string, string>();
  for (const text of texts) {
    const tag = list === BRANDS ? normalizeBrand(text) : normalizeTag(text, list);
    const key = matchingKey(tag);
    if (tag && !tags.has(key)) tags.set(key, tag);
  }
  return [...tags.values()];
}

const OUTER_QUOTES = /^[«»„“”"']+|[«»„“”"']+$/g;
const LEGAL_FORMS = "ООО|ПАО|НПАО|НАО|ОАО|ЗАО|АО|ОДО|УП|РУП|ФГУП|ГУП|МУП";
const LEADING_FORM = new RegExp(`^(?:${LEGAL_FORMS})\\.?(?=[\\s,«„“"'])[\\s,]*`, "i");
const TRAILING_FORM = new RegExp(
  `(?:\\s+|\\s*,\\s*)(?:${LEGAL_FORMS}|LLC|INC|LTD|LIMITED|PLC|GMBH|S\\.A|S\\.R\\.L)\\.?$`,
  "i",
);

/** The brand behind a typed name, which may be a company's name with its legal form and quotes. */
export function normalizeBrand(text: string): string {
  const typed = tidy(text);
  const bare = typed
    .replace(OUTER_QUOTES, "")
    .trim()
    .replace(LEADING_FORM, "")
    .replace(TRAILING_FORM, "")
    .trim()
    .replace(OUTER_QUOTES, "")
    .trim();
  return normalizeTag(bare || typed, BRANDS);
}

export function sameBrand(a: string, b: string): boolean {
  return normalizeBrand(a).toLowerCase() === normalizeBrand(b).toLowerCase();
}

export function hasBrand(list: readonly string[], brand: string): boolean {
  return list.some((item) => sameBrand(item, brand));
}

/** A typed city without "г." or "город" before it; there is no list of cities to match. */
export function normalizeCity(text: string): string {
  return capitalized(tidy(text.replace(/^\s*(?:г\.|г(?=\s)|город(?=\s))\s*/i, "")));
}
