import { type CodeOf, codes } from "../text/codes";

const kinds = codes({
  DEALER: "Официальный дилер",
  SERVICE_PARTNER: "Сервисный партнёр",
  OEM_CERTIFIED: "Аттестация производителя",
  PERMIT: "Допуск",
});
export const CREDENTIAL_KINDS = kinds.codes;
export const CREDENTIAL_KIND_LABELS = kinds.labels;
export type CredentialKind = CodeOf<typeof CREDENTIAL_KINDS>;

export const COMPANY_CREDENTIAL_KINDS = ["DEALER", "SERVICE_PARTNER"] as const;
export const ENGINEER_CREDENTIAL_KINDS = ["OEM_CERTIFIED", "PERMIT"] as const;

const statuses = codes({
  SELF: "без проверки",
  PENDING: "на проверке",
  CONFIRMED: "подтверждено",
  REJECTED: "отклонено",
});
export const CREDENTIAL_STATUSES = statuses.codes;
export const CREDENTIAL_STATUS_LABELS = statuses.labels;
export type CredentialStatus = CodeOf<typeof CREDENTIAL_STATUSES>;

/** Offered while a permit is typed; any other title may be typed too. */
export const PERMIT_SUGGESTIONS = [
  "Электробезопасность, группа III",
  "Электробезопасность, группа IV",
  "Работа на высоте",
  "Стропальщик",
  "Сварщик НАКС",
  "Пожарно-технический минимум",
  "Охрана труда",
  "Промышленная безопасность (Ростехнадзор)",
  "Удостоверение тракториста-машиниста",
] as const;

export const CREDENTIAL_DOCUMENT = {
  MAX_BYTES: 5 * 1024 * 1024,
  MIME: ["application/pdf", "image/jpeg", "image/png"],
} as const;

/** How long before its end the platform reminds of a credential. */
export const EXPIRY_NOTICE_DAYS = 30;

/** Verified kinds name a brand; a permit names a title instead and is taken on the engineer's word. */
export function isVerifiedKind(kind: CredentialKind): boolean {
  return kind !== "PERMIT";
}

interface Renewable {
  kind: CredentialKind;
  status: CredentialStatus;
  renewalId?: string | null;
  replacedAt?: string | null;
}

export function canRenewCredential({ kind, status, renewalId, replacedAt }: Renewable): boolean {
  return kind === "OEM_CERTIFIED" && status === "CONFIRMED" && !renewalId && !replacedAt;
}

const MOSCOW_OFFSET_MS = 3 * 60 * 60_000;

/** Today in Moscow, whatever the zone of the company or the phone. */
export function todayIso(now: Date = new Date()): string {
  return new Date(now.getTime() + MOSCOW_OFFSET_MS).toISOString().slice(0, 10);
}

/** A credential still holds on its last day. */
export function isCredentialExpired(validUntil: string | null | undefined, now: Date = new Date()): boolean {
  return validUntil != null && validUntil < todayIso(now);
}

export function badgeLabel({ kind, brand }: { kind: CredentialKind; brand: string }): string {
  return `${CREDENTIAL_KIND_LABELS[kind]} ${brand} ✓`;
}

export function badgeSource({ by }: { by?: string | null }): string {
  return by === "MANUFACTURER" ? "подтверждено производителем" : "подтверждено КАЛВОР";
}
