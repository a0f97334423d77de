/*
 * Draws a row of filter chips for two kinds of filter. Each exported wrapper turns a fixed list of
 * codes into labelled options, and the shared row puts «Все» in front of them. No state is held
 * here: the chosen value comes in by props and each press goes back through onChange.
 */
import { ScrollView, StyleSheet } from "react-native";
import { EXCHANGE_FILTER_LABELS, EXCHANGE_FILTERS, type ExchangeFilter } from "@/model/exchange/exchange";
import { dots } from "@/model/text/texts";
import { Chip } from "@/ui/Chip";
import { spacing } from "@/ui/theme";
import { QUICK_FILTER_LABELS, QUICK_FILTERS, type QuickFilter } from "./homeRules";

interface Props<V> {
  value: V | null;
  onChange(value: V | null): void;
}

export function ExchangeChips(props: Props<ExchangeFilter>) {
  const options = EXCHANGE_FILTERS.map((value) => ({ value, label: EXCHANGE_FILTER_LABELS[value] }));
  return <Chips {...props} options={options} />;
}

export function QuickChips({
  counts,
  ...props
}: Props<QuickFilter> & { counts?: Record<QuickFilter, number> }) {
  // String turns a count of 0 into "0", which is truthy where the number isn't. Without counts the
  // second argument is undefined.
  const options = QUICK_FILTERS.map((value) => ({
    value,
    label: dots(QUICK_FILTER_LABELS[value], counts && String(counts[value])),
  }));
  return <Chips {...props} options={options} />;
}

/** Filters side by side, of which one or none holds. */
function Chips<V extends string>(props: Props<V> & { options: { value: V; label: string }[] }) {
  // null is a choice of its own: it marks «Все» as selected and, when pressed, goes to onChange to
  // clear the filter.
  const { value, options, onChange } = props;
  return (
    <ScrollView
      horizontal
      role="radiogroup"
      aria-label="Фильтр заявок"
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={styles.row}
    >
      {[{ value: null, label: "Все" }, ...options].map((option) => (
        <Chip
          key={option.value ?? "all"}
          role="radio"
          label={option.label}
          selected={option.value === value}
          onPress={() => onChange(option.value)}
        />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ row: { gap: spacing.sm } });
