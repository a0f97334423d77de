import type { QueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError } from "@/core/errors";
import { becomes } from "@/core/taken";
import { requestDetail } from "@/requests/queries";
import { oneDeed } from "@/ui/oneDeed";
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
    const isHis = becomes(requestDetail(id), ({ assignedTo }) => assignedTo?.id === engineerId);
    const assigned = oneDeed<unknown>()(engineerId, {
      send: () => api(at("requests", id, "assign"), { method: "POST", body: { engineerId }, user }),
      look: isHis(queries),
    });
    await assigned.catch((error: unknown) => {
      failures.push(`${number} — ${error instanceof ApiError ? error.message : "нет связи"}`);
    });
  }
  return reassignedText(steps.length - failures.length, failures);
}
