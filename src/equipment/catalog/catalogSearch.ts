import { EQUIPMENT_KINDS } from "@/model/equipment/equipmentKinds";
import { tidy } from "@/model/text/tags";
import { EQUIPMENT_CATALOG, type EquipmentCatalogEntry } from "./equipmentCatalog";

/** The kinds of machine that the form suggests. */
export const CATALOG_KINDS: readonly string[] = [
  ...new Set([...EQUIPMENT_KINDS, ...EQUIPMENT_CATALOG.flatMap(({ kinds }) => Object.keys(kinds))]),
];

/** What two ways to write one name have in common: neither case, blanks nor the usual separators count. */
const keyOf = (text: string) =>
  text
    .toLowerCase()
    .replaceAll("ё", "е")
    .replace(/[\s\-_.«»"'/]+/g, "");

let brands: Map<string, EquipmentCatalogEntry> | undefined;

function brandIndex(): Map<string, EquipmentCatalogEntry> {
  if (brands) return brands;
  brands = new Map();
  // A brand's own name wins over the alias of any other, whichever stands first.
  for (const entry of EQUIPMENT_CATALOG) {
    brands.set(keyOf(entry.brand), entry);
    for (const alias of entry.aliases) {
      const key = keyOf(alias);
      if (!brands.has(key)) brands.set(key, entry);
    }
  }
  return brands;
}

export const findCatalogBrand = (brand: string): EquipmentCatalogEntry | null =>
  brandIndex().get(keyOf(brand)) ?? null;

/** The catalog's form of a typed brand; what it doesn't know stays as typed. */
export const canonicalBrand = (brand: string): string => findCatalogBrand(brand)?.brand ?? tidy(brand);

/** The kind and the catalog's form of a brand's model. */
function findModel(brand: string, model: string): { kind: string; name: string } | null {
  const key = keyOf(model);
  if (!key) return null;
  for (const [kind, names] of Object.entries(findCatalogBrand(brand)?.kinds ?? {})) {
    const name = names.find((known) => keyOf(known) === key);
    if (name) return { kind, name };
  }
  return null;
}

export const catalogKindOf = (brand: string, model: string): string | null =>
  findModel(brand, model)?.kind ?? null;

export const canonicalModel = (brand: string, model: string): string =>
  findModel(brand, model)?.name ?? tidy(model);

/** The candidates that begin with the typed text, then those that hold it, both in the catalog's order. */
function rank<Candidate>(
  candidates: readonly Candidate[],
  typed: string,
  namesOf: (candidate: Candidate) => readonly string[],
  limit?: number,
): Candidate[] {
  const key = keyOf(typed);
  if (!key) return candidates.slice(0, limit);
  const first: Candidate[] = [];
  const second: Candidate[] = [];
  for (const candidate of candidates) {
    const keys = namesOf(candidate).map(keyOf);
    if (keys.some((known) => known.startsWith(key))) first.push(candidate);
    else if (keys.some((known) => known.includes(key))) second.push(candidate);
  }
  return [...first, ...second].slice(0, limit);
}

const ownName = (name: string) => [name];

export const suggestBrands = (typed: string, limit?: number): string[] =>
  rank(EQUIPMENT_CATALOG, typed, ({ brand, aliases }) => [brand, ...aliases], limit).map(
    ({ brand }) => brand,
  );

export const suggestModels = (brand: string, typed: string, limit?: number): string[] =>
  rank(Object.values(findCatalogBrand(brand)?.kinds ?? {}).flat(), typed, ownName, limit);

export const suggestKinds = (typed: string, limit?: number): string[] =>
  rank(CATALOG_KINDS, typed, ownName, limit);
