import {
  type CatalogDuplicateCheck,
  type CatalogDuplicateMatch,
  catalogDuplicateCheckSchema,
} from "@/model/company/catalogDedup";

/** How one check stands, by the text of what was asked. */
interface DuplicateState {
  last: { asked: string; matches: readonly CatalogDuplicateMatch[] } | null;
  /** The user wants a card of its own for this number. */
  confirmed: string | null;
  /** How many presses it has stopped. */
  stopped: number;
}
export const NOTHING_ASKED: DuplicateState = { last: null, confirmed: null, stopped: 0 };

/** The question about the typed numbers; nothing when there is no whole number to ask about. */
export function duplicateQuestion(input: CatalogDuplicateCheck): string | null {
  const { data } = catalogDuplicateCheckSchema.safeParse(input);
  if (!data || (data.kind === "equipment" && !data.serialNumber && !data.plateNumber)) return null;
  return JSON.stringify(data);
}

/** What is known of the question; an edited number makes it another one. */
export function duplicateView({ last, confirmed }: Omit<DuplicateState, "stopped">, asked: string | null) {
  const matches = last && last.asked === asked ? last.matches : [];
  return { matches, checked: asked !== null && confirmed === asked };
}
