/*
 * Lets the filer answer one reported shipment, either by confirming it with a booking of his own
 * or by disputing it with a note. The bookings on offer come from matchingReceipts, and both
 * answers run through the change handed in by the parent. That parent also closes the form after
 * success, so nothing here does.
 */
import { useState } from "react";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatIsoDate } from "@/model/time/days";
import type { ClaimCompensation, CompensationShipment } from "@/model/warranty/claimRecords";
import { Failure } from "@/ui/Failure";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Missing } from "@/ui/Missing";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import type { Change } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { matchingReceipts, type Reconciling } from "./reconciliationRules";

interface Props {
  item: ClaimCompensation;
  shipment: CompensationShipment;
  change: Change<Reconciling>;
}

/** The filer finds the booking that belongs to a report, or says what does not fit. */
export function MatchForm({ item, shipment, change }: Props) {
  const form = useForm({ note: "" });
  // Nothing is chosen in advance, even if just one booking fits: the filer has to pick it himself.
  const [receiptId, setReceiptId] = useState<string | null>(null);
  const isNoted = useRule(form, ({ note }) => !tooShort(note));
  // With bookings of 10, 10 and 5 and a shipment of 10, the 5 drops out, and so does a 10 that
  // another shipment already holds. If none is left, the form asks for the receipt to be booked
  // first.
  const receipts = matchingReceipts(item, shipment);
  // The choice is looked up again on each render. If fresh data no longer offers that booking,
  // chosen becomes undefined and the confirm button is disabled, although receiptId still holds
  // the old id.
  const chosen = receipts.find(({ id }) => id === receiptId);
  const shipmentId = shipment.id;
  return (
    <>
      {receipts.length === 0 && (
        <Lines of={[{ text: "Запишите получение этого объёма в блоке возмещения.", kind: "caption" }]} />
      )}
      <Group gap="sm">
        {receipts.map(({ id, on, quantity, reference }) => (
          <OptionRow
            key={id}
            title={dots(formatIsoDate(on), reference || formatNumber(quantity))}
            selected={id === receiptId}
            onPress={() => setReceiptId(id)}
          />
        ))}
      </Group>
      <PrimaryButton
        title="Подтвердить поступление"
        disabled={!chosen}
        busy={change.busy}
        onPress={() => chosen && change.run({ action: "CONFIRM", shipmentId, receiptId: chosen.id })}
      />
      <FormField of={form} name="note" label="Расхождение" multiline />
      <Missing of={form} names={({ note }) => [tooShort(note, 3, "расхождение")]} />
      <PrimaryButton
        secondary
        title="Сообщить о расхождении"
        disabled={!isNoted}
        busy={change.busy}
        onPress={() => change.run({ action: "DISPUTE", shipmentId, note: form.get().note })}
      />
      <Failure of={[change]} />
    </>
  );
}
