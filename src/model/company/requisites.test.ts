/*
 * Checks the rules for Russian company details: lengths that depend on the legal form, check
 * digits, and which details are still missing. The company's own details and those of its clients
 * go through separate functions with partly different messages. The made-up numbers below have
 * matching check digits, so a row can break one thing at a time.
 */
import { expect, test } from "vitest";
import type { ClientKind, CompanyMode } from "./companies";
import {
  clientRequisitesIssues,
  missingRequisites,
  ogrnChecksumOk,
  type RequisitesInput,
  requisitesFormatIssues,
} from "./requisites";

/**
 * The account is checked with the last three digits of the BIK in front, under the repeating
 * weights 7, 1, 3. For 123 and this account the sum is 130, and it must end in 0; an account
 * ending in 16 gives 131 and fails.
 */
const BANK = { bik: "049999123", bankAccount: "40702810600000000015", corrAccount: "30101810600000000123" };
/**
 * The first 12 digits modulo 11 leave 9, which is the last digit.
 */
const OGRN = "1027700000019";
/**
 * Here the first 14 digits are taken modulo 13, which again leaves 9.
 */
const OGRNIP = "304770000000019";

const texts = (issues: { field: string; message: string }[]) =>
  issues.map(({ field, message }) => `${field}: ${message}`);

// Without a legal form, a 10-digit ИНН is refused as for a sole trader. When the БИК is missing or
// malformed, the one message is about the БИК, and the accounts draw none.
test.each<[RequisitesInput, string[]]>([
  [{}, []],
  [{ legalForm: "LEGAL", inn: "1234567890", kpp: "123456789", ogrn: OGRN, ...BANK }, []],
  [{ legalForm: "IP", inn: "123456789012", ogrn: OGRNIP, ...BANK }, []],
  [
    { legalForm: "LEGAL", inn: "123456789012", kpp: "12345678" },
    ["inn: ИНН организации — 10 цифр", "kpp: КПП — 9 цифр"],
  ],
  [{ inn: "1234567890" }, ["inn: ИНН ИП или самозанятого — 12 цифр"]],
  [
    { legalForm: "IP", kpp: "-", ogrn: OGRN },
    ["kpp: КПП бывает только у организации", "ogrn: ОГРНИП — 15 цифр"],
  ],
  [{ legalForm: "SELF_EMPLOYED", ogrn: "1" }, ["ogrn: У самозанятого ОГРНИП нет"]],
  [{ legalForm: "LEGAL", ogrn: OGRNIP }, ["ogrn: ОГРН — 13 цифр"]],
  [
    { legalForm: "LEGAL", ogrn: "1027700000018" },
    ["ogrn: Не сходится контрольная цифра — проверьте номер по выписке"],
  ],
  [{ ...BANK, bik: null }, ["bik: Укажите БИК — по нему проверяется счёт"]],
  [{ ...BANK, bik: "04999912" }, ["bik: БИК — 9 цифр"]],
  [
    { ...BANK, bankAccount: "40702810600000000016", corrAccount: "30101810600000000124" },
    [
      "bankAccount: Счёт не сходится с БИК — проверьте счёт и БИК по договору с банком",
      "corrAccount: Корр. счёт не сходится с БИК",
    ],
  ],
  [
    { bankAccount: "4070 2810 6000 0000 0015", corrAccount: BANK.bankAccount },
    ["bankAccount: Расчётный счёт — 20 цифр", "corrAccount: Корр. счёт — 20 цифр, начинается с 30101"],
  ],
])("requisites %j", (requisites, issues) => {
  // The mode is fixed to one that accepts each legal form, so only the numbers are tested.
  expect(texts(requisitesFormatIssues(requisites, "FACTORY"))).toEqual(issues);
});

test("a sole engineer is no organisation, and is still checked as the one he claims to be", () => {
  const mode: CompanyMode = "SOLO_ENGINEER";
  // The wrong legal form does not end the check: the ИНН is still measured against the 10 digits
  // of an organisation.
  expect(texts(requisitesFormatIssues({ legalForm: "LEGAL", inn: "123456789012" }, mode))).toEqual([
    "legalForm: Сервисный инженер — самозанятый или ИП",
    "inn: ИНН организации — 10 цифр",
  ]);
});

test("a remainder of 10 makes the check digit 0", () => {
  // 102770000002 modulo 11 is 10, which is no single digit, so its last digit, 0, is used.
  expect(ogrnChecksumOk("1027700000020")).toBe(true);
});

// An empty ИНН is an error for LEGAL and IP but not for PERSON.
test.each<[ClientKind, RequisitesInput, string[]]>([
  ["LEGAL", {}, ["inn: Укажите ИНН организации"]],
  ["LEGAL", { inn: "1234567890", ogrn: OGRN, ...BANK }, []],
  [
    "LEGAL",
    { inn: "1", kpp: "1", ogrn: "1" },
    ["inn: ИНН организации — 10 цифр", "kpp: КПП — 9 цифр", "ogrn: ОГРН — 13 цифр"],
  ],
  ["IP", {}, ["inn: Укажите ИНН предпринимателя"]],
  ["IP", { inn: "123456789012", ogrn: OGRNIP }, []],
  ["PERSON", {}, []],
  [
    "PERSON",
    { inn: "1234567890", kpp: "123456789", ogrn: "1", bankAccount: BANK.bankAccount },
    [
      "inn: ИНН предпринимателя или физлица — 12 цифр",
      "kpp: КПП бывает только у организации",
      "ogrn: У физлица ОГРН нет",
      "bik: Укажите БИК — по нему проверяется счёт",
    ],
  ],
])("a client of kind %s with %j", (kind, requisites, issues) => {
  expect(texts(clientRequisitesIssues({ kind, ...requisites }))).toEqual(issues);
});

test("only an organisation lacks a КПП", () => {
  // A blank name counts as missing, while "1" is enough for the ИНН and the phone: this function
  // looks for presence, not format.
  const company = { name: " ", inn: "1", address: null, phone: "1" };
  expect(missingRequisites({ ...company, legalForm: "LEGAL" })).toEqual(["name", "kpp", "address"]);
  expect(missingRequisites({ ...company, legalForm: "IP" })).toEqual(["name", "address"]);
});
