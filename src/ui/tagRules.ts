import { normalizeTag } from "@/model/text/tags";

const DICTIONARY_CHIPS = 6;

const holds = (list: readonly string[], text: string) =>
  list.some((item) => item.toLowerCase() === text.toLowerCase());

/** The tags with the typed one added, or null when it is blank, there already or one too many. */
export function withTag(tags: readonly string[], typed: string, dictionary: readonly string[], max: number) {
  const tag = normalizeTag(typed, dictionary);
  return !tag || tags.length >= max || holds(tags, tag) ? null : [...tags, tag];
}

/** What the typed text would be added as when the dictionary doesn't know it, else an empty text. */
export function ownTag(typed: string, dictionary: readonly string[]): string {
  const tag = normalizeTag(typed, dictionary);
  return holds(dictionary, tag) ? "" : tag;
}

/** The dictionary's entries to offer for the typed text. */
export function offeredTags(typed: string, dictionary: readonly string[], tags: readonly string[]): string[] {
  const part = typed.trim().toLowerCase();
  if (!part) return [];
  return dictionary
    .filter((entry) => entry.toLowerCase().includes(part) && !tags.includes(entry))
    .slice(0, DICTIONARY_CHIPS);
}

/** Tags as the text that a form holds: one on each line. */
export const tagsText = (tags: readonly string[]): string => tags.join("\n");
export const readTags = (text: string): string[] => text.split("\n").filter(Boolean);
