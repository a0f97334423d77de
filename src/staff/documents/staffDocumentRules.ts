/*
 * Holds the rules for staff documents: their kinds and names, whether licences cover a machine,
 * and how a typed form becomes the fields to send. Categories live in the form as one text such as
 * "A,C" and in a document as a list; `readCategories` turns the first into the second, for
 * toggling a category and for comparing a stored document with what was sent.
 */
import { hasKept } from "@/core/taken";
import type { DocumentTerm } from "@/equipment/documents/documentRules";
import { PERMIT_CATEGORIES, type PermitCategory } from "@/model/staff/permits";
import { type CodeOf, codes } from "@/model/text/codes";
import { dots } from "@/model/text/texts";
import { readDay } from "@/model/time/dateInput";
import { formatIsoDate } from "@/model/time/days";
import type { Typed } from "@/ui/formStore";

/**
 * The codes, their labels and the `StaffDocumentKind` type all come from this one table, so a new
 * kind is added here.
 */
const kinds = codes({
  WORK_PERMIT: "Допуск к работе на машине",
  MEDICAL: "Медосмотр",
  OPERATOR_LICENSE: "Удостоверение тракториста-машиниста",
  OTHER: "Другой документ",
});
export const STAFF_DOCUMENT_KINDS = kinds.codes;
export const STAFF_DOCUMENT_KIND_LABELS = kinds.labels;
type StaffDocumentKind = CodeOf<typeof STAFF_DOCUMENT_KINDS>;

/** A medical conclusion tells of the holder's health, so no scan of it is kept. */
export const staffDocumentHasFile = (kind: string): boolean => kind !== "MEDICAL";

export interface StaffDocument extends DocumentTerm {
  id: string;
  kind: StaffDocumentKind;
  /** The name of another document, else a clarification. */
  title: string | null;
  number: string | null;
  issuedAt: string | null;
  /** Of a licence. */
  categories: PermitCategory[];
  file: { name: string; mime: string } | null;
}

type Named = Pick<StaffDocument, "kind" | "title" | "categories">;

export function staffDocumentName({ kind, title, categories }: Named): string {
  const label = STAFF_DOCUMENT_KIND_LABELS[kind];
  // The title of an `OTHER` document is its whole name; the label stands in when the title is null
  // or empty.
  if (kind === "OTHER") return title || label;
  return dots(label, categories.length > 0 && `категории ${categories.join(", ")}`, title);
}

/** Why an operator's licences do not let him drive a machine; nothing when they do. */
export function permitIssue(
  licences: readonly Pick<StaffDocument, "validUntil" | "categories">[],
  category: PermitCategory | null,
  machineLabel: string,
  today: string,
): string | null {
  if (licences.length === 0) return "Нет удостоверения тракториста-машиниста";
  // ISO days compare correctly as text, and the slice drops any time after the day. A licence is
  // still valid on its last day, and one without an end date stays valid.
  const valid = licences.filter(({ validUntil }) => !validUntil || validUntil.slice(0, 10) >= today);
  if (valid.length === 0) {
    // Every licence here has an end date before today, since one without would have been valid.
    // Sorting downwards puts the latest first: of 2026-03-01 and 2026-11-05 the message names
    // 05.11.2026.
    const [latest = ""] = licences.map(({ validUntil }) => validUntil ?? "").sort((a, b) => (a < b ? 1 : -1));
    return `Удостоверение истекло ${formatIsoDate(latest)}`;
  }
  // Without a category any valid licence is enough. Otherwise one valid licence must list it; an
  // expired licence with the category doesn't help.
  const isMissing = category && !valid.some(({ categories }) => categories.includes(category));
  return isMissing ? `Нет категории ${category} для ${machineLabel}` : null;
}

/** The typed categories are a text such as "B,C". */
export const readCategories = (typed: string): PermitCategory[] =>
  PERMIT_CATEGORIES.filter((category) => typed.split(",").includes(category));

export function withCategory(typed: string, changed: PermitCategory): string {
  const held = readCategories(typed);
  // The two tests differ for exactly the categories to keep: those held, except `changed`, plus
  // `changed` if it was not held. So "A,C" with A gives "C", and "C,E" with A gives "A,C,E", in
  // the order of `PERMIT_CATEGORIES` rather than of typing.
  const isHeld = (category: PermitCategory) => held.includes(category) !== (category === changed);
  return PERMIT_CATEGORIES.filter(isHeld).join(",");
}

type DocumentTyped = Typed<"kind" | "title" | "number" | "issuedAt" | "validUntil" | "categories">;

/** The fields to send, or nothing while the form can't be saved. */
export function staffDocumentFields(typed: DocumentTyped) {
  const issuedAt = readDay(typed.issuedAt);
  const validUntil = readDay(typed.validUntil);
  const title = typed.title.trim();
  // `undefined` marks a text that is no day, such as 31.02.2026, and blocks saving. A blank date
  // passes and is sent as an empty string.
  if (issuedAt === undefined || validUntil === undefined || (typed.kind === "OTHER" && !title)) return null;
  // Categories typed before the kind was changed may still be in the form, so they are emptied for
  // anything but a licence.
  return {
    kind: typed.kind,
    title,
    number: typed.number.trim(),
    issuedAt: issuedAt ?? "",
    validUntil: validUntil ?? "",
    categories: typed.kind === "OPERATOR_LICENSE" ? typed.categories : "",
  };
}

type DocumentFields = NonNullable<ReturnType<typeof staffDocumentFields>>;

/** Whether a document has the fields that were sent. */
export const isDocument = (
  document: StaffDocument,
  { categories, ...sent }: Partial<DocumentFields>,
): boolean =>
  hasKept(document, {
    ...sent,
    categories: categories === undefined ? undefined : readCategories(categories),
  });
