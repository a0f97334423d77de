import { monthForm } from "@/model/finance/repairCosts";
import { MonthField } from "@/ui/MonthField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";

interface Props {
  /** The month on the screen, YYYY-MM. */
  shown: string;
  show(month: string): void;
  /** Stands under the field while the text is no month. */
  error?: string;
}

/** Turns a report to another month. */
export function MonthPicker({ shown, show, error }: Props) {
  const form = useForm({ month: shown });
  const isOther = useRule(form, ({ month }) => month !== shown);
  const isMonth = useRule(form, ({ month }) => monthForm.safeParse(month).success);
  return (
    <>
      <MonthField of={form} name="month" label="Месяц" error={isMonth ? undefined : error} />
      {isOther && (
        <PrimaryButton
          secondary
          title="Показать месяц"
          disabled={!isMonth}
          onPress={() => show(form.get().month)}
        />
      )}
    </>
  );
}
