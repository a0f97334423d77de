import { tell } from "@/device/dialogs";
import type { FilePart } from "@/device/diskType";
import { pickDocument } from "@/device/documentPicker";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useNewDocument } from "./useNewDocument";

interface Props {
  title: string;
  file: FilePart | null;
  onPick(file: FilePart): void;
  /** What the user reads when the phone gives no file. */
  failed: string;
}

/** The PDF or image that a form will send. Another press picks another one. */
export function PickedDocument({ title, file, onPick, failed }: Props) {
  const pick = useNewDocument(
    () => pickDocument(),
    onPick,
    () => void tell("Не получилось", failed),
  );
  return <PrimaryButton secondary title={file?.name ?? title} busy={pick.busy} onPress={pick.run} />;
}
