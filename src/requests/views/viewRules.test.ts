/*
 * Checks which view is shown for each state of the choice, and how the form's texts become a
 * stored query.
 */
import { expect, test } from "vitest";
import { EMPTY_VIEW, selectedView, toggleStatus, viewBody } from "./viewRules";

const view = (id: string, isDefault = false) => ({ id, name: id, query: "overdue=1", isDefault });
const views = [view("a"), view("pinned", true)];

// Undefined and null differ: only the first falls back to the pinned view.
test.each([
  ["the pinned view until one is chosen", undefined, "pinned"],
  ["the chosen one", "a", "a"],
  ["nothing after a view was deleted", null, undefined],
])("shows %s", (_case, chosenId, id) => {
  expect(selectedView(views, chosenId)?.id).toBe(id);
});

test("statuses are kept in the order of choice and taken out again", () => {
  let typed = { ...EMPTY_VIEW, name: " Мои ", search: " ЭКС 1 ", overdue: "1" };
  // The second "ASSIGNED" takes the first one out, which leaves "ON_OBJECT" and "DRAFT" in the
  // order chosen.
  for (const status of ["ON_OBJECT", "ASSIGNED", "DRAFT", "ASSIGNED"] as const)
    typed = { ...typed, ...toggleStatus(typed, status) };
  // The search is trimmed and encoded, with its inner space as a plus; the name keeps its spaces.
  expect(viewBody(typed)).toEqual({
    name: " Мои ",
    query: "search=%D0%AD%D0%9A%D0%A1+1&overdue=1&status=ON_OBJECT&status=DRAFT",
  });
});

// One row has a filter but a blank name, the other a name but only spaces to search for.
test.each([[{ name: "  ", overdue: "1" }], [{ name: "Мои", search: "  " }]])("%j can't be saved", (typed) => {
  expect(viewBody({ ...EMPTY_VIEW, ...typed })).toBeNull();
});
