import { noteKeystroke } from "@/ui/keystrokes";
import { useHoldsButtons } from "@/ui/underWay";
import { type Change, useChange } from "@/ui/useChange";
import { PHOTO_NOT_KEPT, type PickedPhoto, type takePhoto } from "./takePhoto";

/** A press that gives a form a photo. Until the form has it, nothing is sent. */
export function useNewPhoto(
  onPhoto: (photo: PickedPhoto) => void,
  maxDimension?: number,
  refused: readonly [title: string, text: string] = PHOTO_NOT_KEPT,
): Change<typeof takePhoto> {
  const pick = useChange({
    send: async (source: typeof takePhoto) => source(maxDimension),
    taken: "onPhone",
    done: (photo) => {
      if (!photo) return;
      noteKeystroke();
      onPhoto(photo);
    },
    refused,
  });
  useHoldsButtons(pick.busy);
  return pick;
}
