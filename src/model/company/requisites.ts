/*
 * Checks the Russian requisites of a company or a client and answers with issues, each tying a
 * message to a field; an empty list means that nothing was found. A company goes straight to
 * `requisitesFormatIssues`, which adds the bank checks. A client has its ИНН and КПП tested by
 * `clientRequisitesIssues`, which hands the rest to that same company check. What is absent is a
 * separate question, answered by `missingRequisites`.
 */
import type { ClientKind, CompanyMode } from "./companies";

export const LEGAL_FORMS = ["LEGAL", "IP", "SELF_EMPLOYED"] as const;
export type LegalForm = (typeof LEGAL_FORMS)[number];

/** What an act cannot do without, in the order in which a lack is told. */
export const REQUISITE_LABELS = {
  name: "название",
  inn: "ИНН",
  kpp: "КПП",
  address: "юридический адрес",
  phone: "телефон",
} as const;
export type RequisiteKey = keyof typeof REQUISITE_LABELS;

interface Numbers {
  inn?: string | null;
  kpp?: string | null;
  ogrn?: string | null;
  bik?: string | null;
  bankAccount?: string | null;
  corrAccount?: string | null;
}

export interface RequisitesInput extends Numbers {
  legalForm?: LegalForm | null;
}

export interface RequisiteIssue {
  field: keyof RequisitesInput;
  message: string;
}

const isDigits = (text: string, length: number) => text.length === length && /^[0-9]+$/.test(text);

/** The check digit of an ОГРН or ОГРНИП; digit by digit, as 15 digits and more lose precision as a number. */
export function ogrnChecksumOk(ogrn: string): boolean {
  // Thirteen digits are divided by 11, any other length by 13, so `ogrnProblem` settles the length
  // first where the legal form is known.
  const divisor = ogrn.length === 13 ? 11 : 13;
  let remainder = 0;
  // Long division: the remainder stays below 13, so no step exceeds 129, however long the number
  // is.
  for (const digit of ogrn.slice(0, -1)) remainder = (remainder * 10 + Number(digit)) % divisor;
  // A remainder of 10 counts as 0: in 1000000000000 the first twelve digits leave 10 when divided
  // by 11, which fits the last digit 0.
  return remainder % 10 === Number(ogrn.slice(-1));
}

/** The Bank of Russia's control key, which ties an account to its bank. */
function controlKeyOk(bankDigits: string, account: string): boolean {
  const weights = [7, 1, 3];
  // The three bank digits come first, so the account's own digits start again at weight 7. Only
  // the last digit of each product counts: bank digits 044 give 0, 4 and 2 (from 12), so the
  // account must add a sum ending in 4.
  const sum = [...(bankDigits + account)].reduce(
    (total, digit, index) => total + ((Number(digit) * weights[index % 3]!) % 10),
    0,
  );
  return sum % 10 === 0;
}

/**
 * Returns the first problem found, or undefined. Without a legal form the length isn't tested and
 * the check digit alone decides.
 */
function ogrnProblem(ogrn: string, legalForm: LegalForm | null | undefined): string | undefined {
  if (legalForm === "SELF_EMPLOYED") return "У самозанятого ОГРНИП нет";
  if (legalForm === "LEGAL" && !isDigits(ogrn, 13)) return "ОГРН — 13 цифр";
  if (legalForm === "IP" && !isDigits(ogrn, 15)) return "ОГРНИП — 15 цифр";
  if (!ogrnChecksumOk(ogrn)) return "Не сходится контрольная цифра — проверьте номер по выписке";
}

function bankIssues({ bik, bankAccount, corrAccount }: Numbers): RequisiteIssue[] {
  const issues: RequisiteIssue[] = [];
  // Undefined for both a missing and a malformed БИК, so the control keys are tested only against
  // nine digits and a bad БИК isn't told again as a bad account.
  const validBik = bik && isDigits(bik, 9) ? bik : undefined;
  if (bik && !validBik) issues.push({ field: "bik", message: "БИК — 9 цифр" });

  if (bankAccount) {
    if (!isDigits(bankAccount, 20)) {
      issues.push({ field: "bankAccount", message: "Расчётный счёт — 20 цифр" });
    } else if (!bik) {
      issues.push({ field: "bik", message: "Укажите БИК — по нему проверяется счёт" });
    } else if (validBik && !controlKeyOk(validBik.slice(-3), bankAccount)) {
      const message = "Счёт не сходится с БИК — проверьте счёт и БИК по договору с банком";
      issues.push({ field: "bankAccount", message });
    }
  }

  // The two accounts use different parts of the БИК: for 123456789 the settlement account is
  // tested with 789, this one with 056.
  if (corrAccount) {
    if (!isDigits(corrAccount, 20) || !corrAccount.startsWith("30101")) {
      issues.push({ field: "corrAccount", message: "Корр. счёт — 20 цифр, начинается с 30101" });
    } else if (validBik && !controlKeyOk(`0${validBik.slice(4, 6)}`, corrAccount)) {
      issues.push({ field: "corrAccount", message: "Корр. счёт не сходится с БИК" });
    }
  }
  return issues;
}

/** The form of a company's requisites. What is not given is not tested; the ИНН's control digits never are. */
export function requisitesFormatIssues(
  requisites: RequisitesInput,
  companyMode: CompanyMode,
): RequisiteIssue[] {
  const { legalForm, inn, kpp, ogrn } = requisites;
  const organisation = legalForm === "LEGAL";
  const issues: RequisiteIssue[] = [];
  if (companyMode === "SOLO_ENGINEER" && organisation) {
    issues.push({ field: "legalForm", message: "Сервисный инженер — самозанятый или ИП" });
  }
  // Without a legal form the company is measured like an ИП: 12 digits here, and no КПП below.
  if (inn && !isDigits(inn, organisation ? 10 : 12)) {
    const message = organisation ? "ИНН организации — 10 цифр" : "ИНН ИП или самозанятого — 12 цифр";
    issues.push({ field: "inn", message });
  }
  if (kpp && !organisation) issues.push({ field: "kpp", message: "КПП бывает только у организации" });
  else if (kpp && !isDigits(kpp, 9)) issues.push({ field: "kpp", message: "КПП — 9 цифр" });
  const ogrnMessage = ogrn && ogrnProblem(ogrn, legalForm);
  if (ogrnMessage) issues.push({ field: "ogrn", message: ogrnMessage });
  return [...issues, ...bankIssues(requisites)];
}

/** The requisites of a client by its kind: its ИНН is worded for clients, the rest as for a company. */
export function clientRequisitesIssues(client: Numbers & { kind: ClientKind }): RequisiteIssue[] {
  const { kind, inn, kpp, ogrn, bik, bankAccount, corrAccount } = client;
  const organisation = kind === "LEGAL";
  const issues: RequisiteIssue[] = [];
  if (organisation) {
    if (!inn) issues.push({ field: "inn", message: "Укажите ИНН организации" });
    else if (!isDigits(inn, 10)) issues.push({ field: "inn", message: "ИНН организации — 10 цифр" });
    if (kpp && !isDigits(kpp, 9)) issues.push({ field: "kpp", message: "КПП — 9 цифр" });
  } else {
    if (!inn && kind === "IP") issues.push({ field: "inn", message: "Укажите ИНН предпринимателя" });
    else if (inn && !isDigits(inn, 12)) {
      issues.push({ field: "inn", message: "ИНН предпринимателя или физлица — 12 цифр" });
    }
    if (kpp) issues.push({ field: "kpp", message: "КПП бывает только у организации" });
  }
  if (kind === "PERSON" && ogrn) issues.push({ field: "ogrn", message: "У физлица ОГРН нет" });

  // ИНН and КПП are left out, as they were tested above. A person passes as an ИП to reach the
  // bank checks, with the ОГРН set to null so that it isn't told twice.
  const rest: RequisitesInput = {
    legalForm: organisation ? "LEGAL" : "IP",
    ogrn: kind === "PERSON" ? null : ogrn,
    bik,
    bankAccount,
    corrAccount,
  };
  // SERVICE_CENTER keeps out the rule that refuses an organisation to a solo engineer.
  return [...issues, ...requisitesFormatIssues(rest, "SERVICE_CENTER")];
}

/** Only an organisation can lack a КПП. */
export function missingRequisites(
  company: { legalForm?: LegalForm | null } & { [K in RequisiteKey]?: string | null },
): RequisiteKey[] {
  // String keys come out in the order of their declaration, which sets the order of the answer: an
  // ИП with only a name and a phone gets inn, then address.
  const keys = Object.keys(REQUISITE_LABELS) as RequisiteKey[];
  return keys.filter((key) => !company[key]?.trim() && (key !== "kpp" || company.legalForm === "LEGAL"));
}
