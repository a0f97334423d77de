import { Text } from "react-native";
import { DateField } from "@/ui/DateField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { typedPeriod } from "./reportPeriod";
import type { useReportPeriod } from "./useReportPeriod";

interface Props {
  of: ReturnType<typeof useReportPeriod>;
  /** Asks anew for the period that is shown already. */
  again(): void;
  onShow(): void;
}

/** Chooses the days of a report. */
export function PeriodForm({ of: { form, applied, apply }, again, onShow }: Props) {
  const { text } = useTheme();
  const isWrong = useRule(form, (typed) => !typedPeriod(typed));
  const show = () => {
    const period = typedPeriod(form.get());
    if (!period) return;
    onShow();
    if (period.from === applied.from && period.to === applied.to) again();
    else apply(period);
  };
  return (
    <>
      <SideBySide>
        <DateField of={form} name="from" label="С даты" />
        <DateField of={form} name="to" label="По дату" />
      </SideBySide>
      {isWrong && <Text style={text.caption}>Выберите период до 93 дней.</Text>}
      <PrimaryButton secondary title="Показать" disabled={isWrong} onPress={show} />
    </>
  );
}
