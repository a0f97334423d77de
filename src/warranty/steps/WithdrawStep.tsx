import { type QueryClient, useQueryClient } from "@tanstack/react-query";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { manufacturerClaim } from "../queries";
import { hasNewEvent } from "./claimStep";
import { type StepProps, useClaimStep } from "./useClaimStep";

/** Without its claim, the repair is one that the client pays for. */
export function WithdrawStep(props: StepProps) {
  const { requestId, claim } = props;
  const { text, tone } = useTheme();
  const queries = useQueryClient();
  const form = useForm({ reason: "" });
  const withdraw = useClaimStep<{ reason: string }>(props, {
    send: (body) =>
      api<ManufacturerClaim>(at("manufacturer-claims", claim.id, "withdraw"), {
        method: "POST",
        body,
      }).finally(() => readAllButClaim(queries, requestId)),
    shows: (now, { reason }) => hasNewEvent(now, claim, "WITHDRAWN", reason),
    refresh: [["manufacturer-claims"], ["today"], ["dashboard"], ["engineer-days"]],
    fields: ["reason"],
    told: () => "Заявка стала коммерческим ремонтом",
  });
  return (
    <Form of={form} body={(typed) => typed} change={withdraw} save="Отозвать">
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
    </Form>
  );
}

/** The claim itself is read again by the card below: the open form would lose it before it has closed. */
function readAllButClaim(queries: QueryClient, requestId: string) {
  const { queryKey: claimKey } = manufacturerClaim(requestId);
  void queries.invalidateQueries({ queryKey: claimKey, refetchType: "none" });
  void queries.invalidateQueries({
    queryKey: ["requests"],
    predicate: ({ queryKey }) => queryKey[1] !== claimKey[1],
  });
}
