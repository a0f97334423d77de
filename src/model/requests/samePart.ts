export interface Named {
  name: string;
  article?: string | null;
  partId?: string | null;
}

const normal = (text: string | null | undefined) =>
  (text ?? "").trim().toLocaleLowerCase("ru").replace(/\s+/g, " ");

/** By the catalog, else by article, else by name: the first that both of them have. */
export function samePart(part: Named, line: Named): boolean {
  if (part.partId && line.partId) return part.partId === line.partId;
  const articles = [part.article, line.article].map(normal);
  if (articles[0] && articles[1]) return articles[0] === articles[1];
  return normal(part.name) === normal(line.name);
}
