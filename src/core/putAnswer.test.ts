/*
 * Checks the two moments at which an answer could land wrongly in the cache: while an older read
 * is still under way, and after a sign-out has emptied it.
 */
import { QueryClient } from "@tanstack/react-query";
import { expect, it } from "vitest";
import { putAnswer } from "./putAnswer";

it("keeps the answer of a change when an earlier read ends later", async () => {
  const queries = new QueryClient();
  const reading = Promise.withResolvers<string>();
  // The read is cancelled by putAnswer, so its rejection is expected and swallowed.
  const read = queries.fetchQuery({ queryKey: ["link"], queryFn: () => reading.promise }).catch(() => {});
  putAnswer(queries, ["link"], "new");
  reading.resolve("old");
  await read;
  expect(queries.getQueryData(["link"])).toBe("new");
});

it("leaves nothing for the next user when it comes after a sign-out", () => {
  const queries = new QueryClient();
  queries.setQueryData(["me", "pass-data"], "old");
  queries.clear();
  putAnswer(queries, ["me", "pass-data"], "new");
  expect(queries.getQueryData(["me", "pass-data"])).toBeUndefined();
});
