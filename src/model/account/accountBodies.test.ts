/*
 * Checks what the account schemas accept, how they change it and which messages they refuse it
 * with. The registration tests start from one valid body and override single fields, so each
 * refusal comes from the fields named in its case. The rest covers sign-in, its emailed code and
 * the length of a push token.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import {
  loginSchema,
  loginVerifySchema,
  mePushTokenSchema,
  type RegisterOrganizationInput,
  registerOrganizationSchema,
} from "./accountBodies";

/**
 * The spaces and capitals are there on purpose: the parsed result must have lost them.
 */
const REGISTRATION: RegisterOrganizationInput = {
  mode: "FACTORY",
  organizationName: " Завод ",
  fullName: "Соколов Антон",
  email: " Anton@Example.com ",
  password: "parol12345",
  consent: true,
  termsAccepted: true,
};

test("a registration as it is stored", () => {
  const sent = {
    ...REGISTRATION,
    inn: "",
    phone: "8 (900) 000-00-01",
    visitSource: "VK",
    visitCampaign: "a.b",
  };
  // An empty INN counts as not given. The source does not match its pattern and turns into null
  // instead of failing the registration, while the campaign passes unchanged.
  expect(registerOrganizationSchema.parse(sent)).toEqual({
    ...REGISTRATION,
    organizationName: "Завод",
    email: "anton@example.com",
    phone: "+7 900 000-00-01",
    afterDemo: false,
    visitSource: null,
    visitCampaign: "a.b",
  });
  expect(registerOrganizationSchema.parse(REGISTRATION)).toMatchObject({ visitSource: null });
});

const INN_FORM = "inn: ИНН — 10 цифр у организации или 12 у ИП и самозанятого";
const INN_PERSON = "inn: ИНН ИП или самозанятого — 12 цифр";
const NO_ORGANISATION = "legalForm: Сервисный инженер — самозанятый или ИП";

// A lone space is not the empty string that counts as no INN, so it is trimmed and refused. Twelve
// digits pass the pattern, but a factory without a legal form is taken as an organisation, which
// needs ten. A solo engineer without one is taken as self-employed and needs twelve. In the last
// case "Ян " has three characters only before trimming, and all five messages come at once.
test.each<[object, string[]]>([
  [{ inn: " " }, [INN_FORM]],
  [{ inn: "12345" }, [INN_FORM]],
  [{ inn: "123456789012" }, ["inn: ИНН организации — 10 цифр"]],
  [{ inn: "1234567890", legalForm: "IP" }, [INN_PERSON]],
  [{ inn: "1234567890", mode: "SOLO_ENGINEER" }, [INN_PERSON]],
  [{ inn: "1234567890", mode: "SOLO_ENGINEER", legalForm: "LEGAL" }, [NO_ORGANISATION]],
  [
    { organizationName: " я ", fullName: "Ян ", email: "почта", consent: false, termsAccepted: undefined },
    [
      "organizationName: Укажите название организации или ваше имя",
      "fullName: Укажите ФИО",
      "email: Некорректный адрес электронной почты",
      "consent: Нужно согласие на обработку персональных данных",
      "termsAccepted: Нужно принять пользовательское соглашение",
    ],
  ],
])("a registration with %j is refused", (fields, refusals) => {
  expect(outcome(registerOrganizationSchema, { ...REGISTRATION, ...fields })).toEqual(refusals);
});

test("only people leave the field empty that nobody sees", () => {
  expect(registerOrganizationSchema.safeParse({ ...REGISTRATION, website: "" }).success).toBe(true);
  // The field is not trimmed, so even one space is too long.
  expect(registerOrganizationSchema.safeParse({ ...REGISTRATION, website: " " }).success).toBe(false);
});

const CHALLENGE = "0b8f7c1e-52a4-4c0e-9f0b-6a1de1f2a001";

test("sign-in", () => {
  expect(outcome(loginSchema, { email: " a@example.com", password: "" })).toEqual([
    "email: Некорректный адрес электронной почты",
    "password: Введите пароль",
  ]);
  // Sign-in neither trims nor lowercases the address, unlike registration. One character is enough
  // for an existing password, since the rule for new ones is not applied here.
  expect(outcome(loginSchema, { email: "A@example.com", password: "1" })).toEqual({
    email: "A@example.com",
    password: "1",
  });
  const code = (text: string) => outcome(loginVerifySchema, { challengeId: CHALLENGE, code: text });
  // The code stays text, which keeps its leading zero.
  expect(code(" 012345 ")).toEqual({ challengeId: CHALLENGE, code: "012345" });
  expect(code("01234a")).toEqual(["code: Код — 6 цифр из письма"]);
});

test("a push token has 512 characters at most", () => {
  const fits = (length: number) =>
    mePushTokenSchema.safeParse({ provider: "RUSTORE", token: "t".repeat(length) }).success;
  expect([512, 513].map(fits)).toEqual([true, false]);
});
