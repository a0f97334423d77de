/*
 * Withdraws a claim for a typed reason, after showing what this means for the repair. The
 * consequence and the final message both depend on whether the claim already has commercial work.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { useForm } from "@/ui/useForm";
import { hasNewEvent, withdrawalLines, withdrawnText } from "./claimStep";
import { StepForm } from "./StepForm";
import { type StepProps, useClaimStep } from "./useClaimStep";

export function WithdrawStep(props: StepProps) {
  const { claim } = props;
  const form = useForm({ reason: "" });
  const withdraw = useClaimStep<{ reason: string }>(props, {
    send: (body) => api(at("manufacturer-claims", claim.id, "withdraw"), { method: "POST", body }),
    // Looks for a new history entry with this reason; `hasNewEvent` trims the typed text before
    // comparing, so blanks around it don't matter.
    shows: (now, { reason }, before) => hasNewEvent(now, before, "WITHDRAWN", reason),
    fields: ["reason"],
    told: withdrawnText,
  });
  return (
    <StepForm step={props} of={form} body={(typed) => typed} change={withdraw} save="Отозвать">
      <Lines of={withdrawalLines(claim)} />
      <FormField
        of={form}
        name="reason"
        label="Причина"
        placeholder="Нарушение условий эксплуатации, ремонт за свой счёт"
        multiline
        numberOfLines={4}
      />
    </StepForm>
  );
}
