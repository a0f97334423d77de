import { dropDraft, readDraft, writeDraft } from "@/core/drafts";

// The drafts of forms that hold nothing but texts. A form keeps its own through `useDraft`.

type Texts<Field extends string> = Record<Field, string>;

export interface FormDraft<Field extends string = string> {
  values: Texts<Field>;
  savedAt: string;
}

/** One for each form, user and record that the form is about. */
export const formDraftFile = (form: string, userId: string, subject: string): string =>
  `draft-${form}-${userId}-${subject}.json`;

/** Nothing unless all fields are there as texts; others are left out. */
export function parseFormDraft<Field extends string>(
  raw: unknown,
  fields: readonly Field[],
): FormDraft<Field> | null {
  const { values, savedAt } = (raw ?? {}) as { values?: Partial<Texts<Field>> | null; savedAt?: unknown };
  if (typeof savedAt !== "string" || !values) return null;
  if (!fields.every((field) => typeof values[field] === "string")) return null;
  return {
    values: Object.fromEntries(fields.map((field) => [field, values[field]])) as Texts<Field>,
    savedAt,
  };
}

export async function loadFormDraft<Field extends string>(
  form: string,
  userId: string,
  subject: string,
  fields: readonly Field[],
): Promise<FormDraft<Field> | null> {
  return parseFormDraft(await readDraft(formDraftFile(form, userId, subject)), fields);
}

/** Fails when the draft could not be written. */
export const saveFormDraft = (
  form: string,
  userId: string,
  subject: string,
  draft: FormDraft,
): Promise<void> => writeDraft(formDraftFile(form, userId, subject), draft);

export const clearFormDraft = (form: string, userId: string, subject: string): Promise<void> =>
  dropDraft(formDraftFile(form, userId, subject));

/** Whether anything but blanks was typed or taken away. */
export const formChanged = <Field extends string>(values: Texts<Field>, initial: Texts<Field>): boolean =>
  (Object.keys(initial) as Field[]).some((field) => values[field].trim() !== initial[field].trim());
