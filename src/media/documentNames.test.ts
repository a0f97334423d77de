/*
 * Pins the names under which documents are kept on the phone and offered for download. The cases
 * cover cleaning a free name, dropping prefixes that a number already carries, and the header that
 * holds an ASCII name beside the full one.
 */
import { expect, test } from "vitest";
import {
  actContentDisposition,
  actFileName,
  actFileNameAscii,
  contentDisposition,
  contractorActFileName,
  fileNameFor,
  invoiceContentDisposition,
  invoiceFileName,
} from "./documentNames";

// The last case counts bytes: 98 letters of two bytes each and the four of ".pdf" make exactly
// 200, the most a name may have.
test.each([
  ["Акт 12/2024.pdf", "Акт_12_2024.pdf"],
  ["АКТ-15.pdf", "АКТ-15.pdf"],
  ["🚜.pdf", "_.pdf"],
  ["../../secret", ".._.._secret"],
  ["..", "file"],
  [".", "file"],
  ["", "file"],
  [`${"Ж".repeat(145)}.pdf`, `${"Ж".repeat(98)}.pdf`],
])("a document called %j is kept as %s", (name, expected) => {
  expect(fileNameFor(name)).toBe(expected);
});

test("numbers may carry their prefix already", () => {
  expect(["АКТ-15", "15"].map(actFileName)).toEqual(["АКТ-15.pdf", "АКТ-15.pdf"]);
  expect(["СЧ-АКТ-7", "7"].map(invoiceFileName)).toEqual(["СЧ-7.pdf", "СЧ-7.pdf"]);
  expect(actFileNameAscii("Щ-Ёж 5")).toBe("AKT-SCH-Ezh_5.pdf");
  expect(contractorActFileName("АКТ-9", "image/jpeg")).toEqual({
    name: "АКТ-подрядчика-9.jpg",
    ascii: "AKT-podryadchika-9.jpg",
  });
  expect(contractorActFileName("9", "application/zip").name).toBe("АКТ-подрядчика-9.bin");
});

test("a download is named in ASCII and in full", () => {
  expect(actContentDisposition("5")).toBe(
    `attachment; filename="AKT-5.pdf"; filename*=UTF-8''%D0%90%D0%9A%D0%A2-5.pdf`,
  );
  expect(invoiceContentDisposition("СЧ-АКТ-5")).toContain('filename="SCH-5.pdf"');
  // A quote in the ASCII name becomes "_", since it would end the quoted value early.
  expect(contentDisposition("a'(1)*!~.txt", 'a"b.txt', "inline")).toBe(
    `inline; filename="a_b.txt"; filename*=UTF-8''a%27%281%29%2A!~.txt`,
  );
});
