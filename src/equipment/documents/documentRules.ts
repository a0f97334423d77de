import { type CodeOf, codes } from "@/model/text/codes";
import { dots, plural } from "@/model/text/texts";
import { daysBetweenIso } from "@/model/time/daySpans";
import { formatIsoDate } from "@/model/time/days";

const kinds = codes({
  INSURANCE: "Страховка (ОСАГО, КАСКО)",
  INSPECTION: "Техосмотр Гостехнадзора",
  REGISTRATION: "ПСМ, регистрация",
  CERTIFICATION: "Экспертиза, поверка, освидетельствование",
  PERMIT: "Пропуск, разрешение",
  OTHER: "Другой документ",
});
export const EQUIPMENT_DOCUMENT_KINDS = kinds.codes;
export const EQUIPMENT_DOCUMENT_KIND_LABELS = kinds.labels;
export type EquipmentDocumentKind = CodeOf<typeof EQUIPMENT_DOCUMENT_KINDS>;

export const DOCUMENT_OTHER_HINT = "Старый заказ-наряд, акт выполненных работ, фото отремонтированного узла";
/** Scans that a machine's passport can show. */
export const DOCUMENT_PASSPORT_TYPES: readonly string[] = ["image/jpeg", "image/png", "image/webp"];
/** Reminders, in days before the end of the term. */
export const DOCUMENT_NOTICE_DAYS = [30, 7, 0] as const;
export const DOCUMENT_FILE_MAX_BYTES = 10 * 1024 * 1024;
export const DOCUMENT_FILE_TYPES = [
  "application/pdf",
  "image/jpeg",
  "image/png",
  "image/heic",
  "image/webp",
] as const;

type DocumentState = "EXPIRED" | "SOON" | "VALID" | "NO_TERM";

/** How long a document is still good for. */
export interface DocumentTerm {
  /** The last day, YYYY-MM-DD; nothing for a document without a term. */
  validUntil: string | null;
  state: DocumentState;
  daysLeft: number | null;
}

export interface EquipmentDocument extends DocumentTerm {
  id: string;
  kind: EquipmentDocumentKind;
  title: string | null;
  number: string | null;
  issuedAt: string | null;
  file: { name: string; mime: string } | null;
  /** The scan is shown in the passport that a buyer of the machine can open. */
  inPassport: boolean;
  createdById: string;
}

/** The last day itself still counts as valid. */
export function documentState(
  validUntil: string | null,
  today: string,
): { state: DocumentState; daysLeft: number | null } {
  if (!validUntil) return { state: "NO_TERM", daysLeft: null };
  const daysLeft = daysBetweenIso(today, validUntil.slice(0, 10));
  if (daysLeft < 0) return { state: "EXPIRED", daysLeft };
  return { state: daysLeft <= DOCUMENT_NOTICE_DAYS[0] ? "SOON" : "VALID", daysLeft };
}

/** The reminder due now: each is sent at most once, and only the nearest. */
export function documentNoticeDue(
  validUntil: string | null,
  sent: number | null,
  today: string,
): (typeof DOCUMENT_NOTICE_DAYS)[number] | null {
  const { state, daysLeft } = documentState(validUntil, today);
  if (daysLeft === null || state === "VALID") return null;
  const due = daysLeft < 0 ? 0 : daysLeft <= 7 ? 7 : 30;
  return sent === null || due < sent ? due : null;
}

export function documentTerm({ state, daysLeft, validUntil }: DocumentTerm): string {
  const days = Math.abs(daysLeft ?? 0);
  const count = `${days} ${plural(days, "день", "дня", "дней")}`;
  switch (state) {
    case "EXPIRED":
      return `истёк ${count} назад`;
    case "SOON":
      return days === 0 ? "сегодня последний день" : `осталось ${count}`;
    case "VALID":
      return `до ${formatIsoDate(validUntil ?? "")}`;
    default:
      return "бессрочный";
  }
}

/** The colour in which a term is written. */
export const TERM_TONES = { EXPIRED: "crit", SOON: "warn", VALID: "safe", NO_TERM: "smoke" } as const;

export function documentName({ kind, title }: Pick<EquipmentDocument, "kind" | "title">): string {
  const label = EQUIPMENT_DOCUMENT_KIND_LABELS[kind];
  return kind === "OTHER" ? (title ?? label) : dots(label, title);
}

/** Engineers keep the papers of a machine's past, and change only those that they added. */
export function isEditable(
  document: Pick<EquipmentDocument, "kind" | "createdById">,
  user: { id: string; role: string },
): boolean {
  return user.role !== "ENGINEER" || (document.kind === "OTHER" && document.createdById === user.id);
}
