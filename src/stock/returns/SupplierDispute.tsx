/*
 * Shows a shipment's dispute with the supplier and lets an editor record, refine or close it. The
 * buttons come from disputeSteps; pressing one stores its action, which puts the form in their
 * place until it is cancelled or its change is done. The form takes its starting texts, checks and
 * body from returnRules, and useReturnChange sends them with the picked paper to the dispute path.
 */
import { useState } from "react";
import type { FilePart } from "@/device/diskType";
import { PickedDocument } from "@/media/PickedDocument";
import type { SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import { ReturnDocument } from "./ReturnDocument";
import {
  type DisputeAction,
  disputedError,
  disputeFields,
  disputeLines,
  disputeSteps,
  disputeTexts,
} from "./returnRules";
import { useReturnChange } from "./useReturnChange";

interface Props {
  path: string;
  shipment: SupplierReturnShipment;
  canEdit: boolean;
}

/** The supplier accepted less than was sent to him. */
export function SupplierDispute({ path, shipment, canEdit }: Props) {
  // Null while no form is open. The buttons are hidden as long as it is set, so one action can't
  // turn directly into the other: the form is unmounted in between and its picked file dropped.
  const [step, setStep] = useState<DisputeAction | null>(null);
  // The version is sent along as previousVersion, so a shipment without one offers no steps.
  const { dispute, version } = shipment;
  return (
    <>
      {dispute && <Lines of={disputeLines(dispute)} />}
      <ReturnDocument kind="answer" path={path} of={dispute} />
      {step && <DisputeForm path={path} shipment={shipment} action={step} close={() => setStep(null)} />}
      {canEdit &&
        version &&
        !step &&
        disputeSteps(shipment).map(({ action, title }) => (
          <PrimaryButton key={action} secondary title={title} onPress={() => setStep(action)} />
        ))}
    </>
  );
}

interface FormProps {
  path: string;
  shipment: SupplierReturnShipment;
  action: DisputeAction;
  close(): void;
}

/**
 * RESOLVE shows just the reason and the paper, yet the form still holds a quantity that lacks
 * checks. It is not blank there because disputeTexts fills in sent minus accepted, "3" for 10 and
 * 7, and disputeFields leaves it out of the body.
 */
function DisputeForm({ path, shipment, action, close }: FormProps) {
  const [file, setFile] = useState<FilePart | null>(null);
  const form = useForm(disputeTexts(action, shipment));
  const opens = action === "OPEN";
  // The change prop calls a hook inside the JSX, so no early return may come before this and the
  // call may not move under a condition.
  return (
    <Form
      of={form}
      body={(typed) => disputeFields(action, shipment, typed)}
      change={useReturnChange(`${path}/dispute`, shipment, file, close)}
      lacks={({ quantity, dueOn, reason }) => [
        !quantity.trim() && "количество",
        opens && !dueOn.trim() && "срок решения",
        tooShort(reason, 3, opens ? "причина" : "решение"),
      ]}
      save="Сохранить спор"
      cancel={close}
    >
      {opens && (
        <>
          <FormField
            of={form}
            name="quantity"
            label="Спорное количество"
            keyboardType="decimal-pad"
            error={({ quantity }) => disputedError(shipment, quantity)}
          />
          <DateField of={form} name="dueOn" label="Срок решения" />
        </>
      )}
      <FormField
        of={form}
        name="reason"
        label={opens ? "Причина расхождения" : "Как решили спор"}
        multiline
        maxLength={500}
      />
      <PickedDocument
        title="Приложить ответ поставщика"
        file={file}
        onPick={setFile}
        failed="Не удалось выбрать ответ поставщика"
      />
    </Form>
  );
}
