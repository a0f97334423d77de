/*
 * Draws the inputs for one estimate row and writes what is typed straight into that row's store.
 * The row's kind sets the labels, and `rowErrors` judges the whole row again for each message.
 * Messages about the name and the amount wait until an amount or a price has been typed, while a
 * price message shows at once.
 */
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormStore, Store } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { RowFrame } from "@/ui/RowFrame";
import { SideBySide } from "@/ui/SideBySide";
import { useRule } from "@/ui/useRule";
import { type EstimateRow, rowErrors } from "./estimateForm";

/**
 * The values must match the kinds of `EstimateRow`, because the choice writes them into the row's
 * `kind`.
 */
const KINDS = [
  { value: "WORK", label: "Работа" },
  { value: "PART", label: "Запчасть" },
];

interface Props {
  /**
   * Belongs to the row list of the screen; nothing typed is kept here.
   */
  row: Store<EstimateRow>;
  /** The last row stays. */
  remove: false | (() => void);
}

/** One work or part of an estimate. */
export function EstimateRowFields({ row, remove }: Props) {
  const texts = row as FormStore<keyof EstimateRow>;
  const isWork = useRule(row, ({ kind }) => kind === "WORK");
  const nameError = useRule(row, (typed) => rowErrors(typed).name);
  const amountError = useRule(row, (typed) => rowErrors(typed).amount);
  // Whoever is still typing what comes first has done nothing wrong.
  const isBegun = useRule(row, ({ amount, price }) => !!(amount + price).trim());
  // Needs no waiting: an empty price reads as 0 and gives no message, so one appears only for
  // typed text such as "-5".
  const priceError = useRule(row, (typed) => rowErrors(typed).price);
  return (
    <RowFrame>
      <FormChoice of={texts} name="kind" spoken="Что в строке" options={KINDS} />
      <FormField
        of={texts}
        name="name"
        label={isWork ? "Что сделать" : "Наименование"}
        error={isBegun ? nameError : undefined}
      />
      <SideBySide>
        <FormField
          of={texts}
          name="amount"
          label={isWork ? "Часы" : "Кол-во, шт"}
          keyboardType="decimal-pad"
          error={isBegun ? amountError : undefined}
          hint={amountError}
        />
        <FormField
          of={texts}
          name="price"
          label={isWork ? "Ставка, ₽/ч" : "Цена, ₽"}
          keyboardType="decimal-pad"
          error={priceError}
        />
      </SideBySide>
      {remove && <Lines of={[{ text: "Убрать строку", tone: "crit", press: remove }]} />}
    </RowFrame>
  );
}
