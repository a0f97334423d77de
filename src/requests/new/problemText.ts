import { LIMITS } from "@/model/server/limits";

export const TITLE_MAX = LIMITS.MAX_TITLE_LENGTH;
export const PROBLEM_MIN = 5;
const TITLE_MIN = 3;

const inOneLine = (text: string) => text.replace(/\s+/g, " ").trim();

/** The title and description of a request from the one text that the dispatcher wrote down. */
export function splitProblem(text: string): { title: string; description: string } | null {
  const description = text.trim();
  if (description.length < PROBLEM_MIN) return null;
  const [first = "", ...others] = description.split(/\r?\n/).map(inOneLine);
  // "ТО" alone is no title yet.
  const line = others.reduce(
    (title, next) => (title.length < TITLE_MIN ? inOneLine(`${title} ${next}`) : title),
    first,
  );
  const title = line.length > TITLE_MAX ? `${line.slice(0, TITLE_MAX - 1).trimEnd()}…` : line;
  return { title, description };
}

/** The other way round, for a request that starts from an earlier one. */
export function repeatProblem(title: string, description: string): string {
  const [name, text] = [title.trim(), description.trim()];
  return inOneLine(text).startsWith(name) ? text : `${name}\n${text}`;
}
