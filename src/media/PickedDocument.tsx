import { tell } from "@/device/dialogs";
import type { FilePart } from "@/device/diskType";
import { pickDocument } from "@/device/documentPicker";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useHoldsButtons } from "@/ui/underWay";
import { useChange } from "@/ui/useChange";

interface Props {
  title: string;
  file: FilePart | null;
  onPick(file: FilePart): void;
  /** What the user reads when the phone gives no file. */
  failed: string;
}

/** The PDF or image that a form will send. Another press picks another one. */
export function PickedDocument({ title, file, onPick, failed }: Props) {
  const pick = useChange({
    send: pickDocument,
    done: (picked) => picked && onPick(picked),
    refused: () => void tell("Не получилось", failed),
  });
  // The phone may have to fetch the file from a cloud first.
  useHoldsButtons(pick.busy);
  return <PrimaryButton secondary title={file?.name ?? title} busy={pick.busy} onPress={pick.run} />;
}
