import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import type { useCountChange } from "./useCountChange";

interface Props {
  version: number;
  change: ReturnType<typeof useCountChange>;
  close(): void;
}

export function SheetEnd({ version, change, close }: Props) {
  return (
    <SideBySide buttons>
      <PrimaryButton
        secondary
        title="Отменить ведомость"
        disabled={change.busy}
        onPress={() => change.run({ action: "CANCEL", version })}
      />
      <PrimaryButton secondary title="К списку ведомостей" disabled={change.busy} onPress={close} />
    </SideBySide>
  );
}
