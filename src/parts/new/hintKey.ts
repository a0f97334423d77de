import type { ByArticle, OwnPriceHint, SupplierContact } from "@/model/parts/priceRecords";
import { priceHintsArticles } from "../articles";
import type { QuoteForm } from "./quoteFormRules";

/** What prices are asked for; empty without an article. */
export function hintKey({ brand, city, lines }: Pick<QuoteForm, "brand" | "city" | "lines">): string {
  const articles = priceHintsArticles(lines);
  return articles && [brand.trim(), city.trim(), articles].join("\n");
}

export function askedOf(key: string): { brand: string; city: string; articles: string } {
  const [brand = "", city = "", articles = ""] = key.split("\n");
  return { brand, city, articles };
}

/** Own suppliers who list one of the articles, then those who have answered lately. */
export function likelySuppliers(
  hints: ByArticle<OwnPriceHint[]> | undefined,
  contacts: readonly SupplierContact[],
): string[] {
  const listing = Object.values(hints ?? {}).flatMap((known) => known ?? []);
  const answering = contacts.filter(({ stats }) => (stats?.offers ?? 0) > 0);
  return [...new Set([...listing.map(({ contactId }) => contactId), ...answering.map(({ id }) => id)])];
}
