import { at } from "@/core/at";
import { openFile } from "@/media/documents";
import { PrimaryButton } from "@/ui/PrimaryButton";

/** The act of a repair whose warranty may be claimed. */
export function OpenAct({ requestId, number }: { requestId: string; number: string }) {
  const file = { name: `Акт ${number}.pdf`, mime: "application/pdf" };
  return (
    <PrimaryButton
      secondary
      title="Открыть исходный акт"
      onPress={() => openFile(`/api/v1${at("requests", requestId, "act")}`, file)}
    />
  );
}
