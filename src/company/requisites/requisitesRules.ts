/*
 * Turns company settings into the texts of a form and the texts back into what is sent. On the way
 * in a missing requisite becomes an empty text; on the way out grouped digits are joined and
 * fields foreign to the legal form are emptied. The flag `sameAddress` exists only in the form: it
 * is derived from a null `actualAddress` and folded back into it.
 */
import type { CompanyMode } from "@/model/company/companies";
import type { CompanySettings } from "@/model/company/companyBodies";
import { type LegalForm, REQUISITE_LABELS, type RequisiteKey } from "@/model/company/requisites";
import { normalizePhone } from "@/model/text/phones";
import type { Typed } from "@/ui/formStore";

/** "yes" while the actual address is the legal one. */
type RequisitesTyped = Typed<
  | "name"
  | "legalForm"
  | "inn"
  | "kpp"
  | "ogrn"
  | "address"
  | "actualAddress"
  | "sameAddress"
  | "phone"
  | "bankName"
  | "bik"
  | "corrAccount"
  | "bankAccount"
  | "timeZone"
>;

export const NAME_MIN = 2;

export const requisiteNames = (keys: readonly RequisiteKey[]) =>
  keys.map((key) => REQUISITE_LABELS[key]).join(", ");

const FORM_LABELS: Record<LegalForm, string> = { LEGAL: "Юрлицо", IP: "ИП", SELF_EMPLOYED: "Самозанятый" };

/**
 * `as const` keeps the values as literals, so that they can index `FORM_LABELS`.
 */
export const legalForms = (mode: CompanyMode) =>
  (mode === "SOLO_ENGINEER" ? (["SELF_EMPLOYED", "IP"] as const) : (["LEGAL", "IP"] as const)).map(
    (value) => ({ value, label: FORM_LABELS[value] }),
  );

export function requisitesForm(company: CompanySettings): RequisitesTyped {
  const { legalForm, actualAddress, timeZone } = company;
  // A null `actualAddress` ticks `sameAddress`; an empty text doesn't, so the two must not be
  // merged.
  return {
    name: company.name,
    legalForm: legalForm ?? "",
    inn: company.inn ?? "",
    kpp: company.kpp ?? "",
    ogrn: company.ogrn ?? "",
    address: company.address ?? "",
    actualAddress: actualAddress ?? "",
    sameAddress: actualAddress === null ? "yes" : "",
    phone: company.phone ?? "",
    bankName: company.bankName ?? "",
    bik: company.bik ?? "",
    corrAccount: company.corrAccount ?? "",
    bankAccount: company.bankAccount ?? "",
    timeZone,
  };
}

/** Typed in groups, as banks print them. */
const ungrouped = (digits: string) => digits.replace(/\s/g, "");

/** What is sent: an empty text clears a requisite, and so does one that the legal form doesn't have. */
export function requisitesBody({ sameAddress, ...typed }: RequisitesTyped) {
  // Null means that nothing can be sent. Spaces around the name don't count: " A " has a length of
  // 1.
  if (typed.name.trim().length < NAME_MIN) return null;
  // The spread has to come first, as the lines after it override what was typed. Typed "12 34"
  // goes out as "1234".
  return {
    ...typed,
    phone: normalizePhone(typed.phone),
    kpp: typed.legalForm === "LEGAL" ? typed.kpp : "",
    ogrn: typed.legalForm === "SELF_EMPLOYED" ? null : ungrouped(typed.ogrn),
    bik: ungrouped(typed.bik),
    corrAccount: ungrouped(typed.corrAccount),
    bankAccount: ungrouped(typed.bankAccount),
    actualAddress: sameAddress ? null : typed.actualAddress,
  };
}
export type RequisitesBody = NonNullable<ReturnType<typeof requisitesBody>>;
