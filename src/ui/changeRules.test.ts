/*
 * Checks how a failure is split between a form's fields and the message beside them. The first
 * test goes by the code alone, the table by the details, for a form whose one field is inn.
 */
import { expect, test } from "vitest";
import { ApiError, OfflineError } from "@/core/errors";
import { refusalOf } from "./changeRules";

const refused = (status: number, details?: unknown) =>
  new ApiError(status, { code: "VALIDATION_ERROR", message: "Проверьте данные", details });

test("a refusal known by its code stands under its field", () => {
  const taken = new ApiError(409, { code: "DUPLICATE", message: "Уже есть" });
  // No field names are given, yet email gets its text: a code found in the map is settled before
  // names or details are looked at.
  expect(refusalOf(taken, [], "", { DUPLICATE: ["email", "Такая почта уже есть"] })).toEqual({
    fields: { email: "Такая почта уже есть" },
    message: null,
  });
});

test.each([
  ["a field on the form", refused(400, [{ field: "inn", message: "10 цифр" }]), { inn: "10 цифр" }, null],
  [
    "a field on the form and another",
    refused(400, [
      { field: "inn", message: "10 цифр" },
      { field: "ogrn", message: "13 цифр" },
    ]),
    { inn: "10 цифр" },
    "13 цифр",
  ],
  ["no field", refused(409), {}, "Проверьте данные"],
  ["no network", new OfflineError(), {}, "Нет связи с сервером. Проверьте интернет и повторите"],
  ["a fault of the phone", new Error("ENOSPC"), {}, "Не сохранено"],
])("a refusal for %s", (_case, failure, fields, message) => {
  expect(refusalOf(failure, ["inn"], "Не сохранено")).toEqual({ fields, message });
});
