/*
 * Runs staff request bodies through the creation and update schemas and compares either the parsed
 * value or the list of messages, each led by its field's path. Both tests spread changes over one
 * shared valid user.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import { createUserSchema, updateUserSchema } from "./userBodies";

/**
 * Valid but not in normal form: the capitals and outer spaces make each accepted case check the
 * clean-up too.
 */
const USER = { email: "Anton@Example.com", fullName: " Соколов Антон ", role: "ENGINEER" };
const STORED = { ...USER, email: "anton@example.com", fullName: "Соколов Антон" };

// A blank phone stays an empty text, apart from null. The address is not trimmed, so its trailing
// space is refused, while "Ян " is trimmed to two characters and misses the minimum of three.
test.each<[object, unknown]>([
  [
    { phone: " ", workHoursPerDay: null, fleetBranchName: null },
    { ...STORED, phone: "", workHoursPerDay: null, fleetBranchName: null },
  ],
  [{ phone: "9000000001" }, { ...STORED, phone: "+7 900 000-00-01" }],
  [
    { email: "anton@example.com ", fullName: "Ян ", equipmentIds: ["17"] },
    [
      "email: Некорректный адрес электронной почты",
      "fullName: Укажите фамилию, имя и отчество",
      "equipmentIds.0: Некорректный идентификатор",
    ],
  ],
])("a new user with %j", (fields, expected) => {
  expect(outcome(createUserSchema, { ...USER, ...fields })).toStrictEqual(expected);
});

test("administration changes neither address nor password", () => {
  // The update schema omits both fields and a plain object drops unknown keys, so they vanish
  // without an error.
  expect(outcome(updateUserSchema, { ...USER, password: "parol12345", isActive: false })).toStrictEqual({
    fullName: "Соколов Антон",
    role: "ENGINEER",
    isActive: false,
  });
  expect(createUserSchema.safeParse({ ...USER, role: "OWNER" }).success).toBe(false);
});
