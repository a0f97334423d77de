/*
 * Takes two typed dates and hands them on as the period of a report. While `typedPeriod` can make
 * no period of them, a hint is drawn and the button is disabled. A press calls `onShow`, marks the
 * report's query as stale and then applies the period, in that order.
 */
import { type QueryKey, useQueryClient } from "@tanstack/react-query";
import { Text } from "react-native";
import { DateField } from "@/ui/DateField";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { type Period, typedPeriod } from "./reportPeriod";
import type { useReportPeriod } from "./useReportPeriod";

interface Props {
  of: ReturnType<typeof useReportPeriod>;
  /** What the report of a period is read from. */
  read(period: Period): { queryKey: QueryKey };
  onShow(): void;
}

/** Chooses the days of a report. */
export function PeriodForm({ of: { form, apply }, read, onShow }: Props) {
  const { text } = useTheme();
  const queries = useQueryClient();
  const isWrong = useRule(form, (typed) => !typedPeriod(typed));
  const show = () => {
    // Read from the form at the moment of the press; the check after it also narrows the type for
    // the calls below.
    const period = typedPeriod(form.get());
    if (!period) return;
    onShow();
    // Also the period that is shown already is asked for anew.
    queries.invalidateQueries({ queryKey: read(period).queryKey });
    // Comes after the invalidation, so an answer cached earlier for this period is already stale
    // when the report turns to it.
    apply(period);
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
