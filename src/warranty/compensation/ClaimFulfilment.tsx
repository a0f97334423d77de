/*
 * Shows how far one granted compensation has been fulfilled and offers the steps that can still be
 * taken. The agreed, received and outstanding amounts come first, then the folded history of
 * promised days, then the bookings. Below them stands either a row of buttons or one form. Both
 * forms and the escalation send through useCompensationChange, and the texts come from
 * fulfilmentRules. Once the fulfilment is complete, buttons and forms disappear and only the
 * record remains.
 */
import { useState } from "react";
import type { ClaimCompensation, ManufacturerClaim } from "@/model/warranty/claimRecords";
import { Entries } from "@/ui/Entries";
import { Failure } from "@/ui/Failure";
import { Fold } from "@/ui/Fold";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { DueForm } from "./DueForm";
import { type FollowedCompensation, fulfilmentLines, promiseLines, receiptLines } from "./fulfilmentRules";
import { PartReceiptForm, ReceiptForm } from "./ReceiptForms";
import { useCompensationChange } from "./useCompensationChange";

interface Props {
  claim: Pick<ManufacturerClaim, "id" | "requestId">;
  item: ClaimCompensation;
  /** The user may act on claims. */
  writable: boolean;
  /** The user may take parts into stock. */
  stockWrite: boolean;
}

/** One compensation that the maker granted, until all of it has come. */
export function ClaimFulfilment({ item, ...rest }: Props) {
  const { fulfilment } = item;
  // Without a fulfilment nothing is rendered. Putting the checked value back into the item gives
  // Followed a type in which it is present, so no code below has to test for it again.
  return fulfilment && <Followed {...rest} item={{ ...item, fulfilment }} />;
}

function Followed({ claim, item, writable, stockWrite }: Props & { item: FollowedCompensation }) {
  const { promises = [], complete, canEscalate } = item.fulfilment;
  // One state holds both forms, so they cannot be open together. While it is not null the buttons
  // are hidden, and so is a failed escalation.
  const [open, setOpen] = useState<"due" | "receipt" | null>(null);
  const escalate = useCompensationChange(claim, item);
  const close = () => setOpen(null);
  // The kind decides which right counts: a part needs stockWrite, money or hours need writable. A
  // user with stockWrite alone can therefore book a part, but neither set a day nor escalate.
  const isPart = item.kind === "PART";
  const Receipt = isPart ? PartReceiptForm : ReceiptForm;
  return (
    <>
      <Lines of={fulfilmentLines(item)} />
      {promises.length > 0 && (
        <Fold title="История обещаний завода">
          <Entries of={promises} by={(promise) => promise.at}>
            {(promise) => <Lines of={promiseLines(promise)} />}
          </Entries>
        </Fold>
      )}
      <Lines of={receiptLines(item)} />
      {!complete && !open && (
        <SideBySide buttons>
          {writable && <PrimaryButton secondary title="Срок возмещения" onPress={() => setOpen("due")} />}
          {writable && canEscalate && (
            <PrimaryButton
              secondary
              title="Передать руководителю"
              busy={escalate.busy}
              onPress={() => escalate.run({ action: "ESCALATE" })}
            />
          )}
          {(isPart ? stockWrite : writable) && (
            <PrimaryButton
              secondary
              title={isPart ? "Оприходовать деталь на склад" : "Отметить получение"}
              onPress={() => setOpen("receipt")}
            />
          )}
        </SideBySide>
      )}
      {!complete && open === "due" && <DueForm claim={claim} item={item} close={close} />}
      {!complete && open === "receipt" && <Receipt claim={claim} item={item} close={close} />}
      {!open && <Failure of={[escalate]} />}
    </>
  );
}
