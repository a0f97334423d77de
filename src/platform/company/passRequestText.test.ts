/*
 * Pins the whole text for one person without a vehicle, split at its line breaks, so that a moved,
 * missing or added line fails the test.
 */
import { expect, test } from "vitest";
import { passRequestText } from "./passRequestText";

test("the text for the guards", () => {
  const passport = {
    series: "2810",
    number: "123456",
    issuedBy: "УМВД",
    issuedAt: "2010-05-12",
    divisionCode: "690-001",
  };
  // The nulls choose the fallbacks: a site without an address leaves no comma after its name, a
  // person without a vehicle adds no line, and a contact without a phone gets the company's.
  const text = passRequestText({
    site: { name: "Карьер", address: null },
    company: { name: "Ковш", inn: "77", phone: "+7 1" },
    from: "2026-03-20",
    to: "2026-03-21",
    request: { number: "KV-1", machine: "Э-14" },
    people: [{ fullName: "Орлов И. В.", birthDate: "1985-03-12", passport, vehicle: null }],
    contact: { fullName: "Белова А. С.", phone: null },
  });
  expect(text.split("\n")).toEqual([
    "Заявка на пропуск",
    "Объект: Карьер",
    "Организация: Ковш, ИНН 77",
    "Даты визита: 20.03.2026 — 21.03.2026",
    "Цель: сервисные работы по заявке KV-1, Э-14",
    "",
    "1. Орлов И. В., 12.03.1985 г. р.",
    "   Паспорт 28 10 123456, выдан УМВД 12.05.2010, код подразделения 690-001",
    "",
    "Контакт: Белова А. С., +7 1",
  ]);
});
