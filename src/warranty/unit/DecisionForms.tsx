/*
 * Gives the factory two forms: one records what becomes of a unit, the other that a return has
 * been sent. Both keep raw text in a form store and leave the final check to decisionStep and
 * returnStep, which give null while the input cannot be sent. The lacks lists repeat the length
 * limits of those functions, so a changed limit has to change in both places.
 */
import { SHIPMENT_DISPOSITION_LABELS, SHIPMENT_DISPOSITIONS } from "@/model/warranty/claimCodes";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { IsoDayField } from "@/ui/IsoDayField";
import { tooShort } from "@/ui/tooShort";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { type Disposition, decisionStep, returnStep } from "./dispositionRules";
import { SAID_MIN, type UnitStep } from "./unitSteps";
import { type UnitPlace, useUnitStep } from "./useUnitStep";

/**
 * Null passes through, so an incomplete form yields no body; a finished step is wrapped without a
 * file.
 */
const sent = (step: UnitStep | null) => step && { step };

const DECISIONS = SHIPMENT_DISPOSITIONS.map((value) => ({
  value,
  label: SHIPMENT_DISPOSITION_LABELS[value],
}));

/** The factory keeps the unit, sends it back or disposes of it. */
export function DecisionForm({ place, saved }: { place: UnitPlace; saved: Disposition }) {
  // The choice starts at STORE even when a decision is saved. If STORE is the saved one, body
  // gives null and lacks asks for a new decision until another is chosen.
  const form = useForm({ decision: "STORE", text: "", sendBy: "" });
  // Follows the choice in the form, not the saved decision. A day left over from an earlier choice
  // does no harm, as decisionStep reads sendBy for RETURN alone.
  const isReturn = useRule(form, ({ decision }) => decision === "RETURN");
  // The form can stay on screen after a decision, because a kept unit may still go back. The
  // callback therefore empties the comment and leaves the choice as it is.
  const decide = useUnitStep(place, () => form.fill({ text: "" }));
  return (
    <Form
      of={form}
      body={(typed) => sent(decisionStep(typed, saved))}
      lacks={({ decision, text }) => [
        decision === saved?.decision && "новое решение",
        tooShort(text, SAID_MIN, "комментарий к решению"),
      ]}
      change={decide}
      save="Записать решение по узлу"
    >
      <FormChoice
        of={form}
        name="decision"
        label={saved ? "Изменить решение" : "Решение по узлу"}
        options={DECISIONS}
      />
      <FormField
        of={form}
        name="text"
        label="Комментарий к решению"
        multiline
        maxLength={1500}
        testID="shipment-disposition-note"
      />
      {isReturn && <IsoDayField of={form} name="sendBy" label="Отправить до (ГГГГ-ММ-ДД)" />}
    </Form>
  );
}

/** The unit leaves the factory. */
export function ReturnForm({ place }: { place: UnitPlace }) {
  const form = useForm({ carrier: "", trackNumber: "", receiveBy: "" });
  // No callback is needed: once the shipment has a return, dispositionRights withdraws decide and
  // ShipmentDisposition no longer renders this form.
  const ship = useUnitStep(place);
  return (
    <Form
      of={form}
      body={(typed) => sent(returnStep(typed))}
      lacks={({ carrier, trackNumber }) => [
        tooShort(carrier, 2, "перевозчик"),
        tooShort(trackNumber, 2, "трек-номер"),
      ]}
      change={ship}
      save="Отметить отправку возврата"
    >
      <FormField
        of={form}
        name="carrier"
        label="Перевозчик возврата"
        maxLength={160}
        testID="shipment-return-carrier"
      />
      <FormField
        of={form}
        name="trackNumber"
        label="Трек-номер возврата"
        maxLength={160}
        testID="shipment-return-track"
      />
      <IsoDayField of={form} name="receiveBy" label="Получить до (ГГГГ-ММ-ДД)" />
    </Form>
  );
}
