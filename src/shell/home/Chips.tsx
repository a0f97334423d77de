/*
 * Draws filter chips for the exchange and for the home's quick filters. Each component turns its
 * list of values into labelled options and hands them to Filters, which puts «Все» in front.
 */
import { EXCHANGE_FILTER_LABELS, EXCHANGE_FILTERS, type ExchangeFilter } from "@/model/exchange/exchange";
import { dots } from "@/model/text/texts";
import { Chips } from "@/ui/Chips";
import { QUICK_FILTER_LABELS, QUICK_FILTERS, type QuickFilter } from "./homeRules";

interface Props<V> {
  value: V | null;
  onChange(value: V | null): void;
}

export function ExchangeChips(props: Props<ExchangeFilter>) {
  const options = EXCHANGE_FILTERS.map((value) => ({ value, label: EXCHANGE_FILTER_LABELS[value] }));
  return <Filters {...props} options={options} />;
}

export function QuickChips({
  counts,
  ...props
}: Props<QuickFilter> & { counts?: Record<QuickFilter, number> }) {
  // Without counts, dots gets undefined as its second part; a count of 0 is passed as the text
  // "0".
  const options = QUICK_FILTERS.map((value) => ({
    value,
    label: dots(QUICK_FILTER_LABELS[value], counts && String(counts[value])),
  }));
  return <Filters {...props} options={options} />;
}

/** One of them or none holds. */
function Filters<V extends string>(props: Props<V> & { options: { value: V; label: string }[] }) {
  // Outside, null means no filter; the chip «Все» stands for it here and is turned back into null
  // when chosen.
  const { value, options, onChange } = props;
  return (
    <Chips<V | "">
      label="Фильтр заявок"
      value={value ?? ""}
      options={[{ value: "", label: "Все" }, ...options]}
      onChange={(chosen) => onChange(chosen || null)}
    />
  );
}
