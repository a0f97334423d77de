/*
 * Draws the form for one step of a settlement and sends it to the shipment's settlement path. The
 * action decides which fields appear, while settlementRules supplies the starting texts, what is
 * lacking and the body. The steps share one set of texts, so dueOn is a promised, a new or an
 * actual day, and text a reason or a result, depending on the step.
 */
import { useState } from "react";
import type { FilePart } from "@/device/diskType";
import { PickedDocument } from "@/media/PickedDocument";
import type { SupplierReturnShipment } from "@/model/parts/supplierReturns";
import {
  SUPPLIER_SETTLEMENT_CHOICES,
  supplierSettlementAmountLabel,
} from "@/model/parts/supplierSettlements";
import { Choice } from "@/ui/Choice";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { useReturnChange } from "../returns/useReturnChange";
import {
  amountError,
  type SettlementAction,
  type SettlementTexts,
  settlementFields,
  settlementLacks,
  settlementTexts,
} from "./settlementRules";

interface Props {
  path: string;
  shipment: SupplierReturnShipment;
  action: SettlementAction;
  close(): void;
}

/**
 * PLAN has no entry because it shows no text field; the check for it in the form also narrows the
 * action to the keys found here. A new action with a text needs its label added.
 */
const TEXT_LABELS = {
  ESCALATE: "Причина передачи руководителю",
  RESCHEDULE: "Причина переноса срока",
  COMPLETE: "Результат исполнения",
  INSTALLMENT: "Результат исполнения",
};

/** One step of a settlement: what the supplier promises, a new day, or what has come in. */
export function SettlementForm({ path, shipment, action, close }: Props) {
  const { settlement } = shipment;
  // The picked file lives outside the form's texts, so settlementLacks and settlementFields are
  // both told separately whether there is one. They must get the same answer, or a form that lacks
  // nothing could still yield no body.
  const [file, setFile] = useState<FilePart | null>(null);
  const form = useForm(settlementTexts(action, shipment));
  // These two steps report what has already happened, so they share the actual date and the paper.
  // An amount is asked of INSTALLMENT alone.
  const proves = action === "COMPLETE" || action === "INSTALLMENT";
  // The hook in the change prop must run on every render, so it stays outside any condition. The
  // placeholder tests remaining against undefined, so a remainder of 0 is still shown.
  return (
    <Form
      of={form}
      body={(typed) => settlementFields(action, typed, settlement, file !== null)}
      change={useReturnChange(`${path}/settlement`, shipment, file, close)}
      lacks={(typed) => settlementLacks(action, typed, settlement, file !== null)}
      save="Сохранить"
      cancel={close}
    >
      {action === "PLAN" && <PromisedFields of={form} hasDay={!!settlement?.dueOn} />}
      {action === "RESCHEDULE" && <DateField of={form} name="dueOn" label="Новый срок исполнения" />}
      {proves && <DateField of={form} name="dueOn" label="Фактическая дата" />}
      {action === "INSTALLMENT" && (
        <FormField
          of={form}
          name="amount"
          label="Получено за этот раз"
          placeholder={
            settlement?.remaining === undefined
              ? undefined
              : supplierSettlementAmountLabel(settlement.outcome, settlement.remaining)
          }
          keyboardType="decimal-pad"
          error={amountError}
        />
      )}
      {action !== "PLAN" && (
        <FormField of={form} name="text" label={TEXT_LABELS[action]} multiline maxLength={500} />
      )}
      {proves && (
        <PickedDocument
          title="Приложить документ об исполнении"
          file={file}
          onPick={setFile}
          failed="Не удалось выбрать документ"
        />
      )}
    </Form>
  );
}

interface PromisedProps {
  of: FormStore<keyof SettlementTexts>;
  /** A promised day is moved by a step of its own, which asks for the reason. */
  hasDay: boolean;
}

/**
 * The chosen outcome decides what else is asked: REFUSED hides the day and the amount, REFUND asks
 * for a sum, and other outcomes for a quantity. Choosing the current outcome again changes
 * nothing, so a typed amount survives it. Switching empties the amount but leaves the day as it
 * was.
 */
function PromisedFields({ of: form, hasDay }: PromisedProps) {
  const outcome = useRule(form, (typed) => typed.outcome);
  return (
    <>
      <Choice
        label="Решение поставщика"
        value={outcome}
        options={SUPPLIER_SETTLEMENT_CHOICES}
        // Pieces are no roubles.
        onChange={(chosen) => chosen !== outcome && form.fill({ outcome: chosen, amount: "" })}
      />
      {outcome !== "REFUSED" && (
        <>
          <DateField of={form} name="dueOn" label="Обещанный срок" editable={!hasDay} />
          <FormField
            of={form}
            name="amount"
            label={outcome === "REFUND" ? "Обещанная сумма, ₽" : "Обещанное количество"}
            keyboardType="decimal-pad"
            error={amountError}
          />
        </>
      )}
    </>
  );
}
