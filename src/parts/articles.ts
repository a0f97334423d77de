import type { ArticlePriceHint, ByArticle } from "@/model/parts/priceRecords";

/** Two articles are the same when this is: blanks, points, hyphens, dashes and case don't count. */
export function normalizeArticle(article: string): string {
  return article.toUpperCase().replace(/[\s.\-\u2010-\u2014]+/g, "");
}

/** Articles of one query for price hints. */
export const PRICE_HINTS_MAX_ARTICLES = 50;

/** The articles of lines, as queries for price hints name them. */
export function priceHintsArticles(lines: readonly { article: string }[]): string {
  const keys = new Set(lines.map(({ article }) => normalizeArticle(article)));
  keys.delete("");
  return [...keys].slice(0, PRICE_HINTS_MAX_ARTICLES).join(",");
}

export function priceHintFor(
  hints: ByArticle<ArticlePriceHint> | null | undefined,
  article: string,
): ArticlePriceHint | null {
  const key = normalizeArticle(article);
  return (key && hints?.[key]) || null;
}
