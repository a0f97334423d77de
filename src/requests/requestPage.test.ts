/*
 * Feeds requestPage malformed answers: without an array of items it throws, while an odd record is
 * kept and only its unreadable parts are replaced or dropped.
 */
import { expect, test } from "vitest";
import { requestPage } from "./requestPage";

test.each([null, "x", { items: null }, { items: "x" }])("%o is no list of requests", (answer) => {
  expect(() => requestPage(answer)).toThrow("Нет связи");
});

test("a request that can't be read stays in its list, without what is odd in it", () => {
  const client = { id: "4", name: "АО «Мостоотряд-9»" };
  // The client has its name and passes whole; assignedTo lacks the fullName text, so the entire
  // object becomes null.
  const odd = { id: "1", site: null, client, assignedTo: { id: "5" }, waiting: "x", plannedAt: "x" };
  const [item] = requestPage({ items: [odd] }).items;
  expect(item).toMatchObject({
    id: "1",
    status: "",
    site: { name: "" },
    client,
    assignedTo: null,
    plannedAt: null,
  });
  expect(item).not.toHaveProperty("waiting");
});
