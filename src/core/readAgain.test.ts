/*
 * Checks that a refresh started during a first read ends with what the second read brings.
 */
import { QueryClient, QueryObserver } from "@tanstack/react-query";
import { expect, it } from "vitest";
import { readAgain } from "./readAgain";

it("does not keep what a first read saw before the change", async () => {
  const queries = new QueryClient();
  const first = Promise.withResolvers<string>();
  // The first read takes the pending promise, the one after the change takes "new"; a joined read
  // would leave "old".
  const answers = [first.promise, Promise.resolve("new")];
  const queryFn = () => answers.shift() as Promise<string>;
  const stop = new QueryObserver(queries, { queryKey: ["feedback", "mine"], queryFn }).subscribe(() => {});
  const again = readAgain(queries, ["feedback"]);
  first.resolve("old");
  await again;
  expect(queries.getQueryData(["feedback", "mine"])).toBe("new");
  stop();
});
