/*
 * Reads which requests are still with the absent engineer, then hands over those of the plan one
 * at a time. Every step ends in one of three places: the count of those done, the failures with
 * their reason, or the unknown ones. The text is built from these at the end.
 */
import type { QueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { doDeed } from "@/core/deed";
import { ApiError } from "@/core/errors";
import { becomes } from "@/core/taken";
import { requestDetail } from "@/requests/queries";
import type { ReassignStep } from "../absenceRules";
import { leftToReassign } from "./absenceQueries";
import { reassignedText } from "./reassignRules";

/**
 * Hands the requests over one after another, whatever becomes of each, and gives the result in words. What a colleague
 * has given to somebody else meanwhile stays with him.
 */
export async function runPlan(
  queries: QueryClient,
  absenceId: string,
  steps: readonly ReassignStep[],
  user: string | undefined,
  begins: (step: number) => void,
): Promise<string> {
  let done = 0;
  const failures: string[] = [];
  const unknown: string[] = [];
  // Reported before the read, so that the progress has a text while the list is on its way.
  begins(1);
  // A failed read is kept as a value: every step is then listed with that reason and nothing is
  // sent.
  const left = await leftToReassign(queries, absenceId).catch((failure: Error) => failure);
  for (const [index, { id, number, engineerId }] of steps.entries()) {
    begins(index + 1);
    const isLeft = !(left instanceof Error) && left.some((request) => request.id === id);
    if (!isLeft) {
      failures.push(`${number} — ${left instanceof Error ? reasonOf(left) : "передавать уже не нужно"}`);
      continue;
    }
    // The hand-over counts as taken when the request shows the new engineer, which settles a lost
    // answer. An error thrown here becomes an ordinary failure, so the loop goes on to the next
    // step.
    const outcome = await doDeed<unknown>(queries, {
      owner: {},
      openedAt: performance.now(),
      input: engineerId,
      taken: becomes(requestDetail(id), ({ assignedTo }) => assignedTo?.id === engineerId),
      send: () => api(at("requests", id, "assign"), { method: "POST", body: { engineerId }, user }),
    }).catch((failure: Error) => ({ failure, isUnknown: false }));
    // An unknown outcome is kept apart from the failures, as the request may have been reassigned
    // after all.
    if (!outcome.failure) done += 1;
    else if (outcome.isUnknown) unknown.push(number);
    else failures.push(`${number} — ${reasonOf(outcome.failure)}`);
  }
  return reassignedText(done, failures, unknown);
}

/**
 * An answer from the server brings its own message; any other error is worded as a lost
 * connection.
 */
const reasonOf = (failure: Error) => (failure instanceof ApiError ? failure.message : "нет связи");
