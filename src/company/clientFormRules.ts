/*
 * Holds the wording for each kind of client and turns the typed form into the body to send, or
 * null when the name is too short. The kind is settled first, because it decides whether the KPP
 * is kept.
 */
import { CLIENT_KINDS, type ClientKind } from "@/model/company/companies";
import { normalizePhone } from "@/model/text/phones";

export type ClientTexts = Record<"kind" | "name" | "phone" | "address" | "inn" | "kpp", string>;

interface KindTexts {
  short: string;
  name: string;
  sample: string;
  inn: string;
  innHint: string;
}

export const CLIENT_KIND_TEXTS: Readonly<Record<ClientKind, KindTexts>> = {
  PERSON: {
    short: "Физлицо",
    name: "Фамилия, имя, отчество",
    sample: "Лугин Степан Андреевич",
    inn: "ИНН (если нужен в акте)",
    innHint: "12 цифр",
  },
  IP: {
    short: "ИП",
    name: "ИП (как в документах)",
    sample: "ИП Лугин Степан Андреевич",
    inn: "ИНН",
    innHint: "12 цифр",
  },
  LEGAL: {
    short: "Организация",
    name: "Название организации",
    sample: "ООО «Карьер-Строй»",
    inn: "ИНН",
    innHint: "10 цифр",
  },
};

/**
 * Fixes the order of the choices. A new kind must be added here by hand; the compiler demands it
 * only in the record above.
 */
export const CLIENT_KIND_CHOICES = (["PERSON", "IP", "LEGAL"] as const).map((value) => ({
  value,
  label: CLIENT_KIND_TEXTS[value].short,
}));

/**
 * The form holds plain strings, so the kind is looked up among the known ones; a string not found
 * there counts as PERSON.
 */
export const kindOf = ({ kind }: Pick<ClientTexts, "kind">): ClientKind =>
  CLIENT_KINDS.find((known) => known === kind) ?? "PERSON";

/** What is sent; the server trims it and checks the numbers. */
export function clientBody(typed: ClientTexts) {
  const { name, phone, address, inn, kpp } = typed;
  // Spaces do not count: " К " trims to one character and gives null.
  if (name.trim().length < 2) return null;
  const kind = kindOf(typed);
  return {
    kind,
    name,
    phone: normalizePhone(phone) || null,
    address: address || null,
    inn: inn || null,
    // Typed before the kind was changed, it stays in the form but is no part of this client.
    kpp: (kind === "LEGAL" && kpp) || null,
  };
}
export type ClientBody = NonNullable<ReturnType<typeof clientBody>>;
