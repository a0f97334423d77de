import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { FormField } from "@/ui/FormField";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { hasNewEvent } from "./claimStep";
import { StepForm } from "./StepForm";
import { type StepProps, useClaimStep } from "./useClaimStep";

/** Without its claim, the repair is one that the client pays for. */
export function WithdrawStep(props: StepProps) {
  const { claim } = props;
  const { text, tone } = useTheme();
  const form = useForm({ reason: "" });
  const withdraw = useClaimStep<{ reason: string }>(props, {
    send: (body) => api(at("manufacturer-claims", claim.id, "withdraw"), { method: "POST", body }),
    shows: (now, { reason }, before) => hasNewEvent(now, before, "WITHDRAWN", reason),
    fields: ["reason"],
    told: () => "Заявка стала коммерческим ремонтом",
  });
  return (
    <StepForm step={props} of={form} body={(typed) => typed} change={withdraw} save="Отозвать">
      <Text style={[text.secondary, tone.warn]}>
        Заявка станет коммерческим ремонтом и закроется обычным порядком — затраты останутся у вас.
      </Text>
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
