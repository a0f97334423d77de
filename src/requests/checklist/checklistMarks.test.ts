/*
 * Exercises the saved checklist marks through the file helpers, covering taps that race the first
 * read and files that hold something other than a list of strings.
 */
import { QueryClient } from "@tanstack/react-query";
import { expect, test } from "vitest";
import { documentFile, writeText } from "@/device/files";
import { loadChecklistMarks, saveChecklistMarks, toggleMark } from "./checklistMarks";

test("taps before the marks were read change those of the file", async () => {
  await saveChecklistMarks("u1", "r1", ["A", "B"]);
  const queries = new QueryClient();
  // From A and B, C is added, A is taken away and D is added, so B, C, D remain.
  await Promise.all(["C", "A", "D"].map((step) => toggleMark(queries, "u1", "r1", step)));
  expect(await loadChecklistMarks("u1", "r1")).toEqual(["B", "C", "D"]);
  expect(await loadChecklistMarks("u2", "r1")).toEqual([]);
});

test.each([
  ['["A", 1, null, "B"]', ["A", "B"]],
  ['{"A": true}', []],
  ["[", []],
])("the file %s", async (text, marks) => {
  await writeText(documentFile("checklist-u1-r2.json"), text);
  expect(await loadChecklistMarks("u1", "r2")).toEqual(marks);
});
