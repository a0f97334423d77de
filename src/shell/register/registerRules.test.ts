/*
 * Holds registerBody to the server's own schema: a filled form has to pass it, and a form with one
 * fault has to give null. The last test covers the mode that a link may bring.
 */
import { expect, test } from "vitest";
import { registerOrganizationSchema } from "@/model/account/accountBodies";
import { newRegistration, type RegisterForm, registerBody, TICKED } from "./registerRules";

/**
 * The repeat differs on purpose: comparing it is left to the screen, and the body comes out all
 * the same. The blanks around the e-mail have to be trimmed.
 */
const filled: RegisterForm = {
  ...newRegistration("SOLO_ENGINEER"),
  organizationName: "ИП Соколов А. В.",
  fullName: "Соколов Артём Вадимович",
  email: " sokolov@example.com ",
  password: "karier-2026",
  repeat: "other",
  consent: TICKED,
  termsAccepted: TICKED,
};
const body = (typed: Partial<RegisterForm>) =>
  registerBody({ ...filled, ...typed }, { afterDemo: true, timeZone: "Asia/Tomsk" });

test("a ready form gives a body that the server takes", () => {
  const sent = body({});
  expect(sent).toMatchObject({
    legalForm: "SELF_EMPLOYED",
    email: "sokolov@example.com",
    inn: "",
    timeZone: "Asia/Novosibirsk",
    afterDemo: true,
  });
  // An empty phone is left out of the body, whereas an empty inn is sent as "".
  expect(sent).not.toHaveProperty("phone");
  expect(registerOrganizationSchema.safeParse(sent).error?.issues).toBeUndefined();
});

test.each<Partial<RegisterForm>>([
  { mode: "" },
  { organizationName: " И " },
  { fullName: "Ян " },
  { email: "sokolov" },
  { password: "123456789" },
  { consent: "" },
  { termsAccepted: "" },
])("nothing goes out with %o", (typed) => {
  expect(body(typed)).toBeNull();
});

test("a link may name the mode, but only one that there is", () => {
  expect(newRegistration("FACTORY")).toMatchObject({ mode: "FACTORY", legalForm: "LEGAL" });
  expect(newRegistration("BANK").mode).toBe("");
  // A parameter given twice arrives as an array, which is no mode even if both values are.
  expect(newRegistration(["FACTORY", "FACTORY"]).mode).toBe("");
});
