/*
 * Draws two numeric inputs side by side over a form store that the caller owns and reads. Each
 * input checks only its own text, through `termError` under its own key, so a wrong term never
 * marks the other field.
 */
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { SideBySide } from "@/ui/SideBySide";
import type { TERMS } from "./estimateTotals";
import { termError } from "./termError";

/** An option's days of work and months of warranty. */
export function TermFields({ of: form }: { of: FormStore<keyof typeof TERMS> }) {
  return (
    <SideBySide>
      <FormField
        of={form}
        name="leadDays"
        label="Срок работ, дней"
        keyboardType="number-pad"
        error={({ leadDays }) => termError("leadDays", leadDays)}
      />
      <FormField
        of={form}
        name="warrantyMonths"
        label="Гарантия, месяцев"
        keyboardType="number-pad"
        error={({ warrantyMonths }) => termError("warrantyMonths", warrantyMonths)}
      />
    </SideBySide>
  );
}
