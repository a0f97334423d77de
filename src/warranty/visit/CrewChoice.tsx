/*
 * Binds a no-or-yes choice to a form's crew field, storing the CREW constants as values.
 */
import { FormChoice } from "@/ui/FormChoice";
import type { FormStore } from "@/ui/formStore";
import { CREW } from "./visitForms";

interface Props<Name extends string> {
  /**
   * The form may have other fields too, but it must have "crew".
   */
  of: FormStore<Name | "crew">;
  label: string;
}

/** Whether a crew from outside may come. */
export const CrewChoice = <Name extends string>({ of: form, label }: Props<Name>) => (
  <FormChoice
    of={form}
    name="crew"
    label={label}
    options={[
      { value: CREW.no, label: "Нет" },
      { value: CREW.yes, label: "Да" },
    ]}
  />
);
