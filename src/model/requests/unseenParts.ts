import type { RequestDetail, RequestPart } from "./requestDetail";
import { samePart } from "./samePart";

/** A line of an engineer's report: what he used of a part. */
interface UsedPart {
  name: string;
  article?: string | null;
  partId?: string | null;
  /** The request's part that the line stands for. */
  plannedPartId?: string | undefined;
}

/**
 * The lines of a report with those of the request's parts that its engineer has not seen yet. A part that he has
 * already named himself adds no second line; one that he has seen and taken out stays out.
 */
export function withUnseenParts<Line extends UsedPart>(
  lines: readonly Line[],
  parts: readonly RequestPart[],
  seen: readonly string[],
  lineOf: (part: RequestPart) => Line,
): Line[] {
  const known = new Set(parts.map(({ id }) => id));
  const all = [...lines];
  for (const part of parts) {
    // What version 1.0 saved of a request may lack the ids.
    if (!part.id || seen.includes(part.id)) continue;
    const place = all.findIndex(
      ({ plannedPartId, ...line }) => !(plannedPartId && known.has(plannedPartId)) && samePart(line, part),
    );
    if (place < 0) all.push(lineOf(part));
    else all[place] = { ...all[place]!, plannedPartId: part.id };
  }
  return all;
}

/** The body of a completion, with the parts that the request has got since the report was written. */
export function completionWithParts<Body extends object>(
  body: Body,
  { parts }: Pick<RequestDetail, "parts">,
  seen: readonly string[],
): Body {
  const { parts: lines = [] } = body as { parts?: UsedPart[] };
  const lineOf = ({ id, name, article, quantity, unit }: RequestPart) => ({
    plannedPartId: id,
    name,
    article,
    quantity,
    unit,
  });
  return { ...body, parts: withUnseenParts(lines, parts, seen, lineOf) };
}
