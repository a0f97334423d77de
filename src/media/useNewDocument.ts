import type { FilePart } from "@/device/diskType";
import { noteKeystroke } from "@/ui/keystrokes";
import { useHoldsButtons } from "@/ui/underWay";
import { type Change, useChange } from "@/ui/useChange";

/** A press that gives a form a file, or several. The phone may have to fetch it from a cloud first: until then, nothing is sent. */
export function useNewDocument<Picked = FilePart>(
  pick: () => Promise<Picked | null>,
  onPick: (picked: Picked) => void,
  refused: () => void,
): Change {
  const picked = useChange({
    send: pick,
    taken: "onPhone",
    done: (file) => {
      if (!file) return;
      noteKeystroke();
      onPick(file);
    },
    refused,
  });
  useHoldsButtons(picked.busy);
  return picked;
}
