/*
 * Checks how bodies about clients are cleaned and refused. Here `outcome` gives the parsed body,
 * or a list of "field: message" when the schema refuses it.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import { createClientSchema, listClientsSchema, updateClientSchema } from "./clientBodies";

/**
 * What the shortest accepted body becomes. Six fields are filled with null, while `ogrn`, `bik`,
 * `email` and others stay absent, a difference that `toStrictEqual` notices.
 */
const STORED = {
  kind: "PERSON",
  name: "Ян",
  inn: null,
  kpp: null,
  address: null,
  bankName: null,
  contactName: null,
  phone: null,
};

test.each<[object, unknown]>([
  [{}, STORED],
  [
    { email: "", phone: " 89000000001 ", ogrn: " " },
    { ...STORED, email: null, phone: "+7 900 000-00-01", ogrn: null },
  ],
  [{ email: " Yan@Example.com" }, { ...STORED, email: "yan@example.com" }],
  [{ kind: "LEGAL", inn: " " }, ["inn: Укажите ИНН организации"]],
  [{ ogrn: "1", bik: "1" }, ["ogrn: У физлица ОГРН нет", "bik: БИК — 9 цифр"]],
  [
    { name: " я ", email: " " },
    ["name: Укажите название или ФИО клиента", "email: Некорректный адрес электронной почты"],
  ],
])("a new client with %j", (fields, expected) => {
  // The row is spread last, so it can replace the kind and the name.
  expect(outcome(createClientSchema, { kind: "PERSON", name: "Ян", ...fields })).toStrictEqual(expected);
});

test("a change of one field clears no other", () => {
  // Fails if a default for creation leaks into the update: the result would then hold more nulls
  // than the phone.
  expect(outcome(updateClientSchema, { phone: "" })).toStrictEqual({ phone: null });
});

test("the list of clients", () => {
  expect(outcome(listClientsSchema, { isActive: "false" })).toEqual({
    isActive: false,
    page: 1,
    pageSize: 100,
  });
  expect(listClientsSchema.safeParse({ isActive: "0" }).success).toBe(false);
});
