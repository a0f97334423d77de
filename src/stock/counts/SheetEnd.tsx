/*
 * Offers the two ways out of an open sheet: cancelling it through the change handed in, or going
 * back to the list. Both wait while that change is busy.
 */
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import type { useCountChange } from "./useCountChange";

interface Props {
  change: ReturnType<typeof useCountChange>;
  close(): void;
}

export function SheetEnd({ change, close }: Props) {
  return (
    <SideBySide buttons>
      <PrimaryButton
        secondary
        title="Отменить ведомость"
        disabled={change.busy}
        onPress={() => change.run({ action: "CANCEL" })}
      />
      <PrimaryButton secondary title="К списку ведомостей" disabled={change.busy} onPress={close} />
    </SideBySide>
  );
}
