/*
 * Runs awkward ids through path building and URL parsing.
 */
import { expect, test } from "vitest";
import { at } from "./at";

test.each([
  ["17", "/requests/17/act"],
  ["a/b?c=1#ы", "/requests/a%2Fb%3Fc%3D1%23%D1%8B/act"],
  ["..", "/requests/%252E%252E/act"],
  [".", "/requests/%252E/act"],
  ["", "/requests/%20/act"],
])("the id %j stays one segment of an address", (id, path) => {
  // Parsing resolves dot segments: a raw ".." would leave only "/act".
  expect(new URL(at("requests", id, "act"), "http://server").pathname).toBe(path);
});
