/*
 * Checks the lines that sum up a contractor and the cleaning of a typed page address, with exact
 * texts, so word forms, order and separators count too.
 */
import { expect, it } from "vitest";
import { contractorProfileLine, engineersSummaryLine, slugOf } from "./contractorRules";

const nobody = { engineers: 0, attested: [], experienced10: 0, experienced5: 0 };
/**
 * Counts run from 1 to 4, one brand more than the line shows, so D has to be missing.
 */
const attested = ["A", "B", "C", "D"].map((brand, index) => ({ brand, count: index + 1 }));

it.each([
  [nobody, ""],
  [{ ...nobody, engineers: 1, experienced5: 1 }, "1 инженер · стаж от 5 лет — 1"],
  [
    { engineers: 5, attested, experienced10: 2, experienced5: 4 },
    "5 инженеров · 1 аттестован A · 2 аттестованы B · 3 аттестованы C · стаж от 10 лет — 2",
  ],
])("sums up the engineers of %o", (summary, line) => {
  expect(engineersSummaryLine(summary)).toBe(line);
});

it("leaves out what is not known of a contractor", () => {
  const figures = { closedTotal: 12, arrivalHours: null, returnRate: 0, engineers: nobody };
  expect(contractorProfileLine(figures)).toBe("закрыто 12 · возвраты 0\u00A0%");
});

// Capital S must survive as a small letter, while Cyrillic, the underscore, the dot and the space
// go.
it("keeps of a typed address what an address may hold", () => {
  expect(slugOf("Ковш_Service.24-7 ")).toBe("service24-7");
});
