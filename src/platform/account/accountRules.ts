// What the platform's server applies to accounts and the mail that confirms their addresses.

/** The day of the legal documents that users accept. */
export const LEGAL_DOCS_VERSION = "2026-11-06";

export const EMAIL_CONFIRM_TTL_HOURS = 48;
export const EMAIL_CONFIRM_RESEND_MINUTES = 2;
export const EMAIL_CHANGE_PER_HOUR = 5;

/** After these years the personal data of a removed user are replaced by the texts below. */
export const ANONYMIZE_AFTER_YEARS = 3;

export const anonymizedName = (n: number) => `Сотрудник №${n}`;

/** The top-level domain `invalid` is reserved: no mail can ever reach the address. */
export const anonymizedEmail = (n: number) => `removed-${n}@invalid`;
