/*
 * Lets cells of a count sheet be picked and sent back with a reason, or the whole sheet be
 * approved. The picked codes live in local state and the reason in a form, and the RETURN step
 * joins them. RETURN, APPROVE and the cancel button in SheetEnd share one change, so a single busy
 * flag covers all three.
 */
import { useState } from "react";
import { FormField } from "@/ui/FormField";
import { Missing } from "@/ui/Missing";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { CellButton, Cells } from "./Cells";
import type { SheetProps } from "./CountSheet";
import { SheetEnd } from "./SheetEnd";
import { useCountChange } from "./useCountChange";

/** Where a manager takes over the counted quantity, or sends cells back. */
export function Review({ sheet, changed, close }: SheetProps) {
  const [codes, setCodes] = useState<readonly string[]>([]);
  const form = useForm({ reason: "" });
  // The picks and the reason are done with once a step has gone through, so both are emptied
  // before the parent gets the changed sheet.
  const change = useCountChange(sheet, (answer) => {
    form.fill({ reason: "" });
    setCodes([]);
    changed(answer);
  });
  const hasReason = useRule(form, ({ reason }) => reason.trim() !== "");
  // Keeps the order of pressing: C7, C8 and then C7 again leaves just C8.
  const toggle = (code: string) =>
    setCodes(codes.includes(code) ? codes.filter((other) => other !== code) : [...codes, code]);
  return (
    <>
      <Cells sheet={sheet}>
        {({ code }) => {
          const isChosen = codes.includes(code);
          return (
            <CellButton
              title={`${isChosen ? "Выбрана" : "Пересчитать"} ${code}`}
              on={isChosen}
              onPress={() => toggle(code)}
            />
          );
        }}
      </Cells>
      <FormField of={form} name="reason" label="Причина возврата" multiline maxLength={1000} />
      <Missing
        of={form}
        names={({ reason }) => [codes.length === 0 && "ячейки", !reason.trim() && "причина возврата"]}
      />
      <PrimaryButton
        title="Вернуть на пересчёт"
        disabled={codes.length === 0 || !hasReason || change.busy}
        onPress={() => change.run({ action: "RETURN", reason: form.get().reason, codes: [...codes] })}
      />
      <PrimaryButton
        secondary={codes.length > 0 || hasReason}
        title="Подтвердить остаток"
        busy={change.busy}
        onPress={() => change.run({ action: "APPROVE" })}
      />
      <SheetEnd change={change} close={close} />
    </>
  );
}
