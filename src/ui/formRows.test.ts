/*
 * Checks that rows are known by key, not by place, and that the first user change ends refilling.
 */
import { expect, test } from "vitest";
import { formRows } from "./formRows";

const names = (form: ReturnType<typeof formRows<{ name: string }>>) =>
  form.get().rows.map(({ name }) => name);

test("a row keeps its place and its key whatever happens to the others", () => {
  const form = formRows([{ name: "a" }, { name: "b" }]);
  const [a, b] = form.get().rows.map(({ key }) => key) as [string, string];
  form.remove(a);
  form.add({ name: "c" });
  form.row(b).fill({ name: "B" });
  expect(names(form)).toEqual(["B", "c"]);
  // The keys are row0, row1 and row2: the added row must not get the removed one's.
  expect(new Set([a, ...form.get().rows.map(({ key }) => key)]).size).toBe(3);
  // What still shows the removed row reads it until it has left the screen.
  expect(form.row(a).get().name).toBe("a");
});

test("newer first rows take the place of untouched ones only", () => {
  const form = formRows([{ name: "a" }]);
  form.refill([{ name: "b" }]);
  expect(names(form)).toEqual(["b"]);
  // Filling a single row counts as a change of the whole form, so the next refill is ignored.
  form.row(form.get().rows[0]!.key).fill({ name: "typed" });
  form.refill([{ name: "c" }]);
  expect(names(form)).toEqual(["typed"]);
});
