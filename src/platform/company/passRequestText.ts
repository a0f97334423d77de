/*
 * Turns a visit's data into one plain text, a fixed order of lines joined by line breaks. Parts
 * that may be missing go through `joined`, which drops them along with their comma, while the
 * wording of passports and vehicles comes from the pass rules.
 */
import type { Passport, PassVehicle } from "@/company/pass/passRecords";
import { passportText, vehicleLine } from "@/company/pass/passRules";
import { formatIsoDate } from "@/model/time/days";

interface PassRequest {
  site: { name: string; address: string | null };
  company: { name: string; inn: string | null; phone: string | null };
  /** The first and the last day of the visit. */
  from: string;
  to: string;
  request: { number: string; machine: string };
  people: { fullName: string; birthDate: string; passport: Passport; vehicle: PassVehicle | null }[];
  /**
   * Null or empty, the phone gives way to the company's.
   */
  contact: { fullName: string; phone: string | null };
}

/**
 * Drops empty strings as well as nulls.
 */
const joined = (...parts: (string | null)[]) => parts.filter(Boolean).join(", ");

/**
 * A visit of one day shows its date once. The days are compared as texts, so both must be written
 * alike.
 */
export function visitLine(from: string, to: string): string {
  return from === to ? formatIsoDate(from) : `${formatIsoDate(from)} — ${formatIsoDate(to)}`;
}

/** What a site's guards get to read. The server writes it; the app only sends it on. */
export function passRequestText({ site, company, from, to, request, people, contact }: PassRequest): string {
  // People are numbered from 1 and take two lines each, or three with a vehicle; without one an
  // empty array is spread, which leaves no blank line.
  return [
    "Заявка на пропуск",
    `Объект: ${joined(site.name, site.address)}`,
    `Организация: ${joined(company.name, company.inn && `ИНН ${company.inn}`)}`,
    `Даты визита: ${visitLine(from, to)}`,
    `Цель: сервисные работы по заявке ${joined(request.number, request.machine)}`,
    "",
    ...people.flatMap(({ fullName, birthDate, passport, vehicle }, index) => [
      `${index + 1}. ${fullName}, ${formatIsoDate(birthDate)} г. р.`,
      `   Паспорт ${passportLine(passport)}`,
      ...(vehicle ? [`   Автомобиль: ${vehicleLine(vehicle)}`] : []),
    ]),
    "",
    `Контакт: ${joined(contact.fullName, contact.phone || company.phone)}`,
  ].join("\n");
}

/**
 * An empty authority or day of issue is left out together with the space between them.
 */
function passportLine(passport: Passport): string {
  const { issuedBy, issuedAt, divisionCode } = passport;
  const issued = [issuedBy, issuedAt && formatIsoDate(issuedAt)].filter(Boolean).join(" ");
  return `${passportText(passport)}, выдан ${issued}, код подразделения ${divisionCode}`;
}
