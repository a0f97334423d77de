/*
 * Runs a test deal on the server in one of several scenarios and lists the steps that come back.
 * Every scenario button goes through the same `trial` change, so one run under way disables them
 * all. The answer reaches `result` through `done`, and the heading and steps are drawn from it.
 */
import { useState } from "react";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { Failure } from "@/ui/Failure";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { useChange } from "@/ui/useChange";
import {
  NOMINAL_TRIAL_LABELS,
  NOMINAL_TRIALS,
  type NominalTrialResult,
  type NominalTrialScenario,
  trialStepText,
} from "./demoPayments";

const TITLE = "Тестовая сделка по номинальному счёту";

/** Walks a deal through the platform's account with money that does not exist. Folding it keeps the last result. */
export function NominalTrial() {
  // Null until the first answer. A failed run does not clear it: the old steps are only hidden
  // while `trial.error` is set, so that they don't stand beside a failure that belongs to a later
  // run.
  const [result, show] = useState<NominalTrialResult | null>(null);
  const trial = useChange({
    send: (scenario: NominalTrialScenario) =>
      api<NominalTrialResult>(at("demo-payments", "nominal-trial"), { method: "POST", body: { scenario } }),
    taken: "onPhone",
    refused: "here",
    done: show,
  });
  return (
    <Fold title={TITLE} openTitle="Свернуть тестовую сделку">
      <Section title={TITLE}>
        <Lines
          of={[{ text: "Синтетические деньги. Операции выполняются внутри Kalvor.", kind: "caption" }]}
        />
        {NOMINAL_TRIALS.map((scenario) => (
          <PrimaryButton
            key={scenario}
            secondary={scenario !== "PAYOUT"}
            title={NOMINAL_TRIAL_LABELS[scenario]}
            disabled={trial.busy}
            onPress={() => trial.run(scenario)}
          />
        ))}
        {result && !trial.error && (
          <Lines
            of={[
              NOMINAL_TRIAL_LABELS[result.scenario],
              ...result.steps.map((step) => ({ text: trialStepText(step), kind: "caption" }) as const),
            ]}
          />
        )}
        <Failure of={[trial]} />
      </Section>
    </Fold>
  );
}
