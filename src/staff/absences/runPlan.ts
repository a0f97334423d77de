import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError } from "@/core/errors";
import type { ReassignStep } from "../absenceRules";
import { reassignedText } from "./reassignRules";

/** Hands the requests over one after another, whatever becomes of each, and gives the result in words. */
export async function runPlan(
  steps: readonly ReassignStep[],
  begins: (step: number) => void,
): Promise<string> {
  const failures: string[] = [];
  for (const [index, { id, number, engineerId }] of steps.entries()) {
    begins(index + 1);
    const assigned = api(at("requests", id, "assign"), { method: "POST", body: { engineerId } });
    await assigned.catch((error: unknown) => {
      failures.push(`${number} — ${error instanceof ApiError ? error.message : "нет связи"}`);
    });
  }
  return reassignedText(steps.length - failures.length, failures);
}
