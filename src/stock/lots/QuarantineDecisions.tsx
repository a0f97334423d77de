/*
 * Shows a button for each decision still open on a quarantined lot, and swaps the buttons for a
 * form once one is pressed. `openDecisions` and `largestQuantity` follow the same limits, so an
 * offered action has a quantity above zero to decide on.
 */
import { useState } from "react";
import { QUARANTINE_ACTION_LABELS, type QuarantineAction } from "@/model/parts/quarantine";
import type { StockLot } from "@/model/parts/stockLots";
import { withComma } from "@/model/text/decimals";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import { quantityError } from "../quantityError";
import { decisionBody, largestQuantity, openDecisions } from "./lotRules";
import { useLotChange } from "./useLotChange";

/** What becomes of the parts in quarantine. */
export function QuarantineDecisions({ lot }: { lot: StockLot }) {
  // Null means that the buttons are shown; closing the form sets it back, and the list is worked
  // out anew from the lot.
  const [chosen, setChosen] = useState<QuarantineAction | null>(null);
  if (chosen) return <DecisionForm lot={lot} action={chosen} close={() => setChosen(null)} />;
  return openDecisions(lot).map((action) => (
    <PrimaryButton
      key={action}
      secondary
      title={QUARANTINE_ACTION_LABELS[action]}
      onPress={() => setChosen(action)}
    />
  ));
}

interface Props {
  lot: StockLot;
  action: QuarantineAction;
  close(): void;
}

function DecisionForm({ lot, action, close }: Props) {
  // One limit fills the field, bounds the body and feeds the error text, so the three can't
  // disagree.
  const most = largestQuantity(action, lot);
  // Starts with all that can be decided, written with a comma: 2.5 is shown as "2,5", which
  // `decisionBody` reads back as 2.5.
  const form = useForm({ quantity: withComma(most), reason: "" });
  return (
    <Form
      of={form}
      change={useLotChange(lot, close)}
      cancel={close}
      body={(typed) => decisionBody(action, most, typed)}
      lacks={({ quantity, reason }) => [!quantity.trim() && "количество", tooShort(reason, 3, "основание")]}
      save={QUARANTINE_ACTION_LABELS[action]}
    >
      <FormField
        of={form}
        name="quantity"
        label="Количество решения"
        keyboardType="decimal-pad"
        error={({ quantity }) => quantityError(quantity, most)}
      />
      <FormField
        of={form}
        name="reason"
        label={action === "RESTORE" ? "Результат повторного осмотра" : "Основание решения"}
        multiline
        maxLength={500}
      />
    </Form>
  );
}
