/*
 * Feeds in details of odd shapes: what is no list gives no errors, and elements without a field or
 * a text as message are passed over.
 */
import { expect, test } from "vitest";
import { fieldErrors } from "./fieldErrors";

test.each([
  ["a text", "name", {}],
  ["nothing", null, {}],
  ["an object", { field: "name", message: "Пусто" }, {}],
  [
    "a list with odd elements",
    [
      null,
      "name",
      { field: "name" },
      { field: "name", message: null },
      { message: "Пусто" },
      { field: 3, message: "Не число" },
    ],
    { 3: "Не число" },
  ],
  [
    "two messages for one field",
    [
      { field: "name", message: "Пусто" },
      { field: "name", message: "Слишком коротко" },
    ],
    { name: "Слишком коротко" },
  ],
])("field errors of %s", (_, details, errors) => {
  // A numeric field becomes a text key, and the later of two messages replaces the earlier.
  expect(fieldErrors(details)).toEqual(errors);
});
