/*
 * Records that a visit received less than was issued, or another lot, as a RECEIVE with a
 * discrepancy attached. The quantity sits in the form shared with CustodyRow, the kind and note in
 * a form of their own. disputedQuantity judges row, quantity and note together, and its null both
 * disables the button and stops the submit.
 */
import { STOCK_DISCREPANCY_CHOICES, type StockDiscrepancy } from "@/model/parts/stockCodes";
import { followUpPartKey } from "@/model/requests/followUpRules";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { tooShort } from "@/ui/tooShort";
import { useRule } from "@/ui/useRule";
import { disputedQuantity, partOf, receivedError } from "./custodyRules";
import type { CustodyRowProps } from "./useCustodyDrafts";

/** The engineer got less for his visit than was issued, or parts of another lot. */
export function DiscrepancyDraft({ row, drafts, change }: CustodyRowProps) {
  const { quantities, discrepancy } = drafts;
  const key = followUpPartKey(row);
  // A rule on one form sees only that form's values, so the note is taken out here for the checks
  // made on quantities.
  const note = useRule(discrepancy, (typed) => typed.note);
  // Compared with null because 0 is an answer too: nothing matched.
  const ready = useRule(quantities, (typed) => disputedQuantity(row, typed[key] ?? "", note) !== null);
  const submit = () => {
    // Both forms are read and judged again at the press, so what goes out is the text as it stands
    // then.
    const typed = discrepancy.get();
    const quantity = disputedQuantity(row, quantities.get()[key] ?? "", typed.note);
    if (quantity === null) return;
    // The cast checks nothing at run time: the value has to be one of the choices offered below.
    const kind = typed.kind as StockDiscrepancy;
    change.run({
      ...partOf(row),
      action: "RECEIVE",
      quantity,
      discrepancy: { kind, note: typed.note.trim() },
    });
  };
  return (
    <>
      <FormChoice of={discrepancy} name="kind" label="Вид расхождения" options={STOCK_DISCREPANCY_CHOICES} />
      <FormField
        of={quantities}
        name={key}
        label="Получено по указанной партии"
        placeholder="0, если ничего не совпало"
        keyboardType="decimal-pad"
        error={(typed) => receivedError(row, typed[key] ?? "")}
      />
      <FormField
        of={discrepancy}
        name="note"
        label="Причина или маркировка другой партии"
        maxLength={500}
        multiline
      />
      <Missing
        of={quantities}
        names={(typed) => [!typed[key]?.trim() && "сколько получено", tooShort(note, 3, "причина")]}
      />
      <PrimaryButton
        title="Зафиксировать расхождение"
        disabled={!ready}
        busy={change.busy}
        onPress={submit}
      />
      <PrimaryButton secondary title="Отмена" onPress={() => drafts.dispute(null)} />
    </>
  );
}
