/*
 * Holds the rules that the credential rows and the form share: how a credential is named, what
 * state it shows, whether it may be deleted, and what the form needs and sends. They are pure
 * functions over a record or the form's values. `credentialFields` relies on `credentialLacks`, so
 * what is named as missing is also what blocks sending.
 */
import {
  COMPANY_CREDENTIAL_KINDS,
  CREDENTIAL_KIND_LABELS,
  CREDENTIAL_STATUS_LABELS,
  type CredentialKind,
  isVerifiedKind,
} from "@/model/staff/credentials";
import { dots } from "@/model/text/texts";
import { readDay } from "@/model/time/dateInput";
import { formatIsoDate } from "@/model/time/days";
import type { Typed } from "@/ui/formStore";
import type { Credential } from "./credentialRecords";

/**
 * The list is widened because `includes` on a narrower list would not accept every kind.
 */
export const isCompanyKind = (kind: CredentialKind): boolean =>
  (COMPANY_CREDENTIAL_KINDS as readonly CredentialKind[]).includes(kind);

type Titled = Pick<Credential, "kind" | "brand" | "title" | "validUntil"> &
  Partial<Pick<Credential, "number">>;

export function credentialTitle({ kind, brand, title, number, validUntil }: Titled): string {
  // Only a permit is named by its own title; the others go by label and brand. Trimming removes
  // the blank left when there is no brand.
  const name =
    kind === "PERMIT" ? title || "Допуск" : `${CREDENTIAL_KIND_LABELS[kind]} ${brand ?? ""}`.trim();
  // Number "7" and term "2027-12-31" end the title with "№ 7 · до 31.12.2027". Without a number
  // that part drops out, and no term reads "бессрочно".
  return dots(name, number && `№ ${number}`, validUntil ? `до ${formatIsoDate(validUntil)}` : "бессрочно");
}

export function credentialState({ status, expired, replacedAt, renewalOfId }: Credential) {
  // The order matters: a replaced credential says so even when it has also expired, and expiry
  // hides the status.
  const label = replacedAt ? "Заменена новой" : expired ? "срок вышел" : CREDENTIAL_STATUS_LABELS[status];
  const tones = { CONFIRMED: "safe", PENDING: "warn", REJECTED: "crit", SELF: "smoke" } as const;
  return { text: dots(label, renewalOfId && "Продление"), tone: expired ? "crit" : tones[status] } as const;
}

/** What a renewal stands on stays: the renewal itself, and what it replaced. */
export const isDeletable = ({ replacedAt, renewalId, renewalOfId, status }: Credential): boolean =>
  !replacedAt && !renewalId && !(renewalOfId && status === "CONFIRMED");

/**
 * The values kept outside the typed texts; of the photo only its presence counts.
 */
interface CredentialForm {
  kind: CredentialKind;
  brand: string;
  title: string;
  hasPhoto: boolean;
}

/** What has to be there besides the typed texts. */
export const credentialLacks = ({ kind, brand, title, hasPhoto }: CredentialForm) =>
  isVerifiedKind(kind) ? [!brand && "марка", !hasPhoto && "фото"] : [!title && "какой допуск"];

/** The typed part of what is sent, or nothing while something is missing. */
export function credentialFields(typed: Typed<"number" | "validUntil">, form: CredentialForm) {
  // Undefined means a day that cannot be read and blocks sending; an empty field passes as no
  // term.
  const validUntil = readDay(typed.validUntil);
  if (validUntil === undefined || credentialLacks(form).some(Boolean)) return null;
  // Empty texts become null, which is how a stored credential holds a missing value.
  return {
    brand: form.brand || null,
    title: form.title || null,
    number: typed.number.trim() || null,
    validUntil,
  };
}

/** The texts of the form that depend on what is added. */
export function credentialTexts(kind: CredentialKind, isRenewal: boolean) {
  if (isCompanyKind(kind)) {
    return {
      screen: isRenewal ? "Продление аттестации" : "Статус у производителя",
      heading: CREDENTIAL_KIND_LABELS[kind],
      title: "Уточнение — необязательно (регион, линейка техники)",
      photo: "Фото договора или сертификата производителя — обязательно",
    };
  }
  // Past the company kinds, whatever is not OEM_CERTIFIED gets the permit's wording.
  const isAttestation = kind === "OEM_CERTIFIED";
  return {
    screen: isRenewal ? "Продление аттестации" : "Аттестация или допуск",
    heading: isAttestation ? "Аттестация производителя" : "Допуск",
    title: isAttestation ? "Уточнение — необязательно (двигатели, трансмиссия)" : "Какой допуск",
    photo: isAttestation ? "Фото сертификата — обязательно" : "Фото удостоверения — необязательно",
  };
}
