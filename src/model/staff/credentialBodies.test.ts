/*
 * Feeds raw form bodies to the credential schemas and checks what they are turned into and with
 * which message they are refused.
 */
import { expect, it } from "vitest";
import type { z } from "zod";
import {
  credentialSchema,
  manufacturerBrandsSchema,
  myCredentialSchema,
  rejectCredentialSchema,
} from "./credentialBodies";

const userId = "6f1f6d0e-4c43-4b0e-9d53-0a2f4a1b2c3d";

it("keeps one form of a brand, and nothing of blank fields", () => {
  // The title trims down to nothing and becomes null like the empty fields; `number` is left out
  // and gets null by default.
  const typed = { kind: "DEALER", userId: "", brand: " komatsu ", title: " ", validUntil: "" };
  expect(credentialSchema.parse(typed)).toEqual({
    kind: "DEALER",
    userId: null,
    brand: "Komatsu",
    title: null,
    number: null,
    validUntil: null,
  });
  // Both spellings come out as one brand, so the list shrinks to a single entry.
  expect(manufacturerBrandsSchema.parse({ brands: ["komatsu", "Komatsu "] }).brands).toEqual(["Komatsu"]);
});

// The empty body also lacks a brand, yet only `kind` is reported: the rules across fields run
// after the fields themselves have parsed.
it.each<[z.ZodType, object, string]>([
  [credentialSchema, { kind: "DEALER" }, "brand: Укажите марку"],
  [credentialSchema, { kind: "PERMIT", userId }, "title: Укажите, какой допуск"],
  [credentialSchema, { kind: "PERMIT", title: "Высота" }, "userId: Укажите инженера"],
  [credentialSchema, { kind: "DEALER", brand: "ЧТЗ", userId }, "userId: Статус организации — без инженера"],
  [credentialSchema, {}, "kind: Выберите вид"],
  [
    myCredentialSchema,
    { kind: "PERMIT", title: "Высота", validUntil: "2027-02-31" },
    "validUntil: Дата в формате ГГГГ-ММ-ДД",
  ],
  [myCredentialSchema, { kind: "DEALER", brand: "ЧТЗ" }, "kind: Аттестация или допуск"],
  [rejectCredentialSchema, {}, "reason: Укажите причину"],
  [rejectCredentialSchema, { reason: " нет " }, "reason: Укажите причину — от 5 знаков"],
])("%# refuses %o", (schema, body, refusal) => {
  // Comparing the whole list also fails the test on an extra issue, or on a body that is accepted.
  const issues = schema.safeParse(body).error?.issues ?? [];
  expect(issues.map(({ path, message }) => `${path.join(".")}: ${message}`)).toEqual([refusal]);
});
