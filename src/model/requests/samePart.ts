interface Named {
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

type Counted = Named & { quantity: number };

/** Quantities are fractions: what is left of them may be a rounding error. */
const NOTHING = 0.000001;

/** How much of each part the lines leave open, and which of them cover the rest. */
export function coverParts<Part extends Counted, Line extends Counted>(
  parts: readonly Part[],
  lines: readonly Line[],
) {
  // One pool for all parts: what the first takes is gone for the next.
  const pool = lines.map((line) => ({ line, left: line.quantity }));
  return parts.map((part) => {
    let open = part.quantity;
    const by: Line[] = [];
    for (const entry of pool) {
      if (entry.left <= 0 || open <= 0 || !samePart(part, entry.line)) continue;
      const taken = Math.min(entry.left, open);
      entry.left -= taken;
      open -= taken;
      by.push(entry.line);
    }
    return { part, by, open: open <= NOTHING ? 0 : open };
  });
}
