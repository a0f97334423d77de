/*
 * Marks a shipped part as received, with an optional note. The form turns the typed text into the
 * body, and `useClaimStep` is told how to post it and how to recognise it in a claim.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { hasKept } from "@/core/taken";
import { FormField } from "@/ui/FormField";
import { useForm } from "@/ui/useForm";
import { StepForm } from "./StepForm";
import { type StepProps, useClaimStep } from "./useClaimStep";

/** A maker outside the platform has got the part. */
export function ReceivedStep(props: StepProps) {
  const { claim } = props;
  const form = useForm({ note: "" });
  const receive = useClaimStep<{ note: string | null }>(props, {
    send: (body) =>
      api(at("manufacturer-claims", claim.id, "shipment", "received"), { method: "POST", body }),
    // A receipt that the earlier claim already had doesn't count: the date has to be new and the
    // note has to match what was sent.
    shows: ({ shipment }, { note }, before) =>
      !!shipment?.receivedAt && !before.shipment?.receivedAt && hasKept(shipment, { receivedNote: note }),
    fields: ["note"],
    told: () => "Получение детали отмечено",
  });
  // An empty note goes out as null.
  return (
    <StepForm
      step={props}
      of={form}
      body={({ note }) => ({ note: note || null })}
      change={receive}
      save="Сохранить"
    >
      <FormField
        of={form}
        name="note"
        label="Комментарий — необязательно"
        placeholder="Получена, передана на экспертизу"
        multiline
        numberOfLines={4}
      />
    </StepForm>
  );
}
