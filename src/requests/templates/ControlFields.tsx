import { CONTROL_KINDS, CONTROL_LABELS, type ControlKind } from "@/model/requests/controlSteps";
import type { ToleranceDraft } from "@/model/requests/tolerances";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { SideBySide } from "@/ui/SideBySide";
import { boundError, upperError } from "./repairTemplate";

/** What a step may demand of the engineer, with a name for nothing. */
export const controlChoices = (none: string): { value: ControlKind | ""; label: string }[] => [
  { value: "", label: none },
  ...CONTROL_KINDS.map((kind) => ({ value: kind, label: CONTROL_LABELS[kind] })),
];

interface Props {
  of: FormStore<keyof ToleranceDraft>;
  labels: { readonly [F in keyof ToleranceDraft]: string };
}

/** Within which bounds a measurement is right. */
export const ToleranceFields = ({ of: tolerance, labels }: Props) => (
  // The decimal pad has no minus.
  <>
    <FormField of={tolerance} name="unit" label={labels.unit} maxLength={20} />
    <SideBySide>
      <FormField
        of={tolerance}
        name="min"
        label={labels.min}
        keyboardType="numeric"
        error={({ min }) => boundError(min)}
      />
      <FormField of={tolerance} name="max" label={labels.max} keyboardType="numeric" error={upperError} />
    </SideBySide>
  </>
);
