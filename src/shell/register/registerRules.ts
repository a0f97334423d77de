import type { RegisterOrganizationInput } from "@/model/account/accountBodies";
import { COMPANY_MODES, type CompanyMode } from "@/model/company/companies";
import type { LegalForm } from "@/model/company/requisites";
import { LIMITS } from "@/model/server/limits";
import { supportedTimeZone } from "@/model/time/timeZones";
import { tooShort } from "@/ui/tooShort";

/** The fields that the server may find fault with. */
export const REGISTER_FIELDS = [
  "organizationName",
  "legalForm",
  "inn",
  "fullName",
  "email",
  "phone",
  "password",
  "consent",
  "termsAccepted",
] as const;

export type RegisterForm = Record<(typeof REGISTER_FIELDS)[number] | "mode" | "repeat", string>;

/** How a tick stands among the texts of the form. */
export const TICKED = "yes";

const isMode = (value: unknown): value is CompanyMode =>
  (COMPANY_MODES as readonly unknown[]).includes(value);

const isSolo = (mode: string) => mode === "SOLO_ENGINEER";

/** The legal form that most companies of a mode have. */
export const usualForm = (mode: string): LegalForm => (isSolo(mode) ? "SELF_EMPLOYED" : "LEGAL");

export function newRegistration(mode: string | string[] | undefined): RegisterForm {
  const chosen = isMode(mode) ? mode : "";
  return {
    mode: chosen,
    legalForm: usualForm(chosen),
    organizationName: "",
    inn: "",
    fullName: "",
    email: "",
    phone: "",
    password: "",
    repeat: "",
    consent: "",
    termsAccepted: "",
  };
}

/** What is asked differently of a company and of somebody who works alone. */
export const wordsFor = (mode: string) =>
  isSolo(mode)
    ? {
        name: "Как вас указывать в актах",
        example: "ИП Соколов А. В.",
        person: "Ваше ФИО",
        forms: [
          { value: "SELF_EMPLOYED", label: "Самозанятый" },
          { value: "IP", label: "ИП" },
        ],
      }
    : {
        name: "Название организации",
        example: "ООО «Ромашка»",
        person: "ФИО администратора",
        forms: [
          { value: "LEGAL", label: "Юрлицо" },
          { value: "IP", label: "ИП" },
        ],
      };

/** What the server would miss, in the order of the form. */
export function registrationLacks(typed: RegisterForm): (string | false)[] {
  const { mode, organizationName, fullName, email, password, consent, termsAccepted } = typed;
  return [
    tooShort(organizationName, 2, isSolo(mode) ? "как вас указывать" : "название"),
    tooShort(fullName, 3, "ФИО"),
    !email.includes("@") && "электронная почта",
    password.length < LIMITS.MIN_PASSWORD_LENGTH && `пароль из ${LIMITS.MIN_PASSWORD_LENGTH} символов`,
    (consent !== TICKED || termsAccepted !== TICKED) && "согласия",
  ];
}

/** What the server is sent; null while something that it needs is still missing. */
export function registerBody(
  typed: RegisterForm,
  { afterDemo, timeZone }: { afterDemo: boolean; timeZone?: string },
): RegisterOrganizationInput | null {
  const { mode, organizationName, fullName, password, inn } = typed;
  const [email, phone] = [typed.email.trim(), typed.phone.trim()];
  if (!isMode(mode) || registrationLacks(typed).some(Boolean)) return null;
  return {
    mode,
    legalForm: typed.legalForm as LegalForm,
    organizationName,
    inn,
    fullName,
    email,
    ...(phone && { phone }),
    timeZone: supportedTimeZone(timeZone),
    password,
    consent: true,
    termsAccepted: true,
    afterDemo,
  };
}
