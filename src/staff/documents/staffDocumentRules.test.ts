/*
 * Pins down the rules for licences, document names, the category text and the fields a form sends.
 * The day is passed in as an argument, so the licence cases don't depend on the clock.
 */
import { expect, it } from "vitest";
import type { PermitCategory } from "@/model/staff/permits";
import { permitIssue, staffDocumentFields, staffDocumentName, withCategory } from "./staffDocumentRules";

const licence = (validUntil: string | null, ...categories: PermitCategory[]) => ({ validUntil, categories });

// Today is 2026-12-23 in each case. A licence ending the day before has expired, one ending today
// still counts, and one without an end date doesn't expire. With two expired licences the later
// end is named.
it.each([
  [[], "B", "Нет удостоверения тракториста-машиниста"],
  [[licence("2026-12-22", "B"), licence(null, "B")], "B", null],
  [[licence("2026-12-23", "B", "C")], "D", "Нет категории D для Э-14"],
  [[licence("2026-12-23")], null, null],
  [[licence("2026-03-01", "B"), licence("2026-11-05", "B")], "B", "Удостоверение истекло 05.11.2026"],
] as const)("licences %o for category %s: %s", (licences, category, issue) => {
  // `as const` makes the category lists readonly, while `permitIssue` takes mutable arrays, hence
  // the copies.
  const held = licences.map((one) => ({ ...one, categories: [...one.categories] }));
  expect(permitIssue(held, category, "Э-14", "2026-12-23")).toBe(issue);
});

it("names a document", () => {
  const name = (
    kind: "OTHER" | "OPERATOR_LICENSE",
    title: string | null,
    categories: PermitCategory[] = [],
  ) => staffDocumentName({ kind, title, categories });
  expect(name("OTHER", null)).toBe("Другой документ");
  expect(name("OPERATOR_LICENSE", "дубликат", ["B", "C"])).toBe(
    "Удостоверение тракториста-машиниста · категории B, C · дубликат",
  );
});

it("keeps categories in their order, and sends them only for a licence", () => {
  expect(withCategory("C,E", "A")).toBe("A,C,E");
  expect(withCategory("A,C", "A")).toBe("C");
  // The blank title passes for a medical but not for `OTHER`, and the category "B" is dropped
  // because this is no licence.
  const typed = {
    kind: "MEDICAL",
    title: " ",
    number: "7 ",
    issuedAt: "1.2.2026",
    validUntil: "",
    categories: "B",
  };
  const sent = { title: "", number: "7", issuedAt: "2026-02-01", validUntil: "" };
  expect(staffDocumentFields(typed)).toEqual({ ...sent, kind: "MEDICAL", categories: "" });
  expect(staffDocumentFields({ ...typed, kind: "OTHER" })).toBeNull();
  expect(staffDocumentFields({ ...typed, validUntil: "31.02.2026" })).toBeNull();
});
