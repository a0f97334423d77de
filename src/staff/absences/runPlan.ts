import type { QueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { doDeed } from "@/core/deed";
import { ApiError } from "@/core/errors";
import { becomes } from "@/core/taken";
import { requestDetail } from "@/requests/queries";
import type { ReassignStep } from "../absenceRules";
import { reassignedText } from "./reassignRules";

/** Hands the requests over one after another, whatever becomes of each, and gives the result in words. */
export async function runPlan(
  queries: QueryClient,
  steps: readonly ReassignStep[],
  user: string | undefined,
  begins: (step: number) => void,
): Promise<string> {
  const failures: string[] = [];
  for (const [index, { id, number, engineerId }] of steps.entries()) {
    begins(index + 1);
    const { failure } = await doDeed<unknown>(queries, {
      owner: {},
      openedAt: performance.now(),
      input: engineerId,
      taken: becomes(requestDetail(id), ({ assignedTo }) => assignedTo?.id === engineerId),
      send: () => api(at("requests", id, "assign"), { method: "POST", body: { engineerId }, user }),
    }).catch((error: unknown) => ({ failure: error }));
    if (failure) failures.push(`${number} — ${failure instanceof ApiError ? failure.message : "нет связи"}`);
  }
  return reassignedText(steps.length - failures.length, failures);
}
