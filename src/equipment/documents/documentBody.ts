import { hasKept } from "@/core/taken";
import type { PickedPhoto } from "@/media/takePhoto";
import { readDay } from "@/model/time/dateInput";
import { formatIsoDate } from "@/model/time/days";
import type { Typed } from "@/ui/formStore";
import { DOCUMENT_PASSPORT_TYPES, type EquipmentDocument, type EquipmentDocumentKind } from "./documentRules";

const typedDay = (day: string | null) => (day ? formatIsoDate(day) : "");

export type DocumentTyped = Typed<"kind" | "title" | "number" | "issuedAt" | "validUntil" | "passport">;

/** What happens to a document's scan when the form is saved. */
interface ScanChange {
  photo: { mimeType: string } | null;
  isRemoved: boolean;
}

export function scanType(
  { photo, isRemoved }: ScanChange,
  document: EquipmentDocument | null,
): string | null {
  if (photo) return photo.mimeType;
  return isRemoved ? null : (document?.file?.mime ?? null);
}

/** Only photos of the other papers can stand in the passport that a buyer sees. */
export const isForPassport = (kind: string, type: string | null) =>
  kind === "OTHER" && !!type && DOCUMENT_PASSPORT_TYPES.includes(type);

/** The fields to send, or nothing while the form can't be saved. */
export function documentFields(typed: DocumentTyped) {
  const issuedAt = readDay(typed.issuedAt);
  const validUntil = readDay(typed.validUntil);
  const title = typed.title.trim();
  if (issuedAt === undefined || validUntil === undefined || (typed.kind === "OTHER" && !title)) return null;
  return {
    kind: typed.kind as EquipmentDocumentKind,
    title,
    number: typed.number.trim(),
    issuedAt: issuedAt ?? "",
    validUntil: validUntil ?? "",
  };
}

export const documentTexts = (document: EquipmentDocument): DocumentTyped => ({
  kind: document.kind,
  title: document.title ?? "",
  number: document.number ?? "",
  issuedAt: typedDay(document.issuedAt),
  validUntil: typedDay(document.validUntil),
  passport: document.inPassport ? "yes" : "",
});

export type DocumentInput = NonNullable<ReturnType<typeof documentFields>> & {
  scan: PickedPhoto | null;
  removeFile: true | null;
  inPassport: boolean | null;
};

/** All that the form sends: of a `document` that is changed, or of a new one. */
export function documentInput(
  typed: DocumentTyped,
  document: EquipmentDocument | null,
  isEngineer: boolean,
  photo: PickedPhoto | null = null,
  isRemoved = false,
): DocumentInput | null {
  const fields = documentFields(typed);
  const canShow = isForPassport(typed.kind, scanType({ photo, isRemoved }, document));
  return (
    fields && {
      ...fields,
      scan: photo,
      removeFile: document && !photo && isRemoved ? true : null,
      inPassport: isEngineer ? null : canShow && typed.passport === "yes",
    }
  );
}

/** Whether the server has the document as it was sent. A scan in place of one with the same name does not show. */
export function isSaved(
  { scan, removeFile, inPassport, ...fields }: Partial<DocumentInput>,
  now: EquipmentDocument,
  before?: EquipmentDocument,
): boolean {
  const hasFile = scan
    ? !!now.file && !(before?.file && hasKept(before.file, now.file))
    : !(removeFile && now.file);
  return hasFile && hasKept(now, { ...fields, inPassport: inPassport ?? undefined });
}
