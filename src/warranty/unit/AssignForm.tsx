/*
 * Lets the user pick an expert and a due day, either for a first assignment or in place of one
 * that stands. The chosen id and the typed day share one form store. From it assignment builds an
 * ASSIGN step, lacks names what is still empty, and useUnitStep gets the step to send.
 */
import { Text } from "react-native";
import { isoDayError } from "@/model/time/dateInput";
import type { ClaimShipment, ShipmentInspection } from "@/model/warranty/claimRecords";
import { Form } from "@/ui/Form";
import type { Typed } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { IsoDayField } from "@/ui/IsoDayField";
import { OptionRow } from "@/ui/OptionRow";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { type SentStep, type UnitPlace, useUnitStep } from "./useUnitStep";

interface Props {
  place: UnitPlace;
  experts: NonNullable<ClaimShipment["experts"]>;
  /** The assignment that another one takes the place of. */
  replaced: ShipmentInspection["expertise"];
  close(): void;
}

/** Who examines the unit, and until when. */
export function AssignForm({ place, experts, replaced, close }: Props) {
  const { text } = useTheme();
  // A reassignment starts with the expert and day that stand, a first assignment with both empty.
  // ShipmentReview changes the key when reassigning starts or ends, so the form is remounted and
  // these values are taken afresh.
  const form = useForm({ assigneeId: replaced?.assigneeId ?? "", dueOn: replaced?.dueOn ?? "" });
  const chosen = useRule(form, ({ assigneeId }) => assigneeId);
  const assign = useUnitStep(place, close);
  return (
    <Form
      of={form}
      body={assignment}
      lacks={lacks}
      change={assign}
      save={replaced ? "Сохранить назначение" : "Назначить экспертизу"}
      cancel={replaced && close}
      testID="shipment-review-submit"
    >
      <Group gap="sm">
        <Text style={text.body}>Ответственный за экспертизу</Text>
        {experts.map(({ id, name }) => (
          <OptionRow
            key={id}
            title={name}
            selected={id === chosen}
            onPress={() => form.fill({ assigneeId: id })}
          />
        ))}
      </Group>
      <IsoDayField of={form} name="dueOn" label="Срок экспертизы (ГГГГ-ММ-ДД)" testID="shipment-review-due" />
    </Form>
  );
}

function assignment({ assigneeId, dueOn }: Typed<"assigneeId" | "dueOn">): SentStep | null {
  // The day is required, so emptiness is tested apart from its format. A malformed day also gives
  // null here, though lacks does not list it, as that looks for empty values alone.
  const isComplete = assigneeId !== "" && dueOn.trim() !== "" && !isoDayError(dueOn);
  return isComplete ? { step: { action: "ASSIGN", assigneeId, dueOn: dueOn.trim() } } : null;
}

const lacks = ({ assigneeId, dueOn }: Typed<"assigneeId" | "dueOn">) => [
  !assigneeId && "ответственный",
  !dueOn.trim() && "срок экспертизы",
];
