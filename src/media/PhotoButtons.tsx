import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useChange } from "@/ui/useChange";
import { PHOTO_NOT_KEPT, type PickedPhoto, pickFromLibrary, takePhoto } from "./takePhoto";

interface Props {
  /** The longer side in pixels at most. */
  maxDimension?: number;
  onPhoto(photo: PickedPhoto): void;
  testID?: string;
}

/** Takes a photo with the camera or from the gallery. */
export function PhotoButtons({ maxDimension, onPhoto, testID }: Props) {
  const pick = useChange({
    send: async (source: typeof takePhoto) => source(maxDimension),
    done: (photo) => photo && onPhoto(photo),
    refused: PHOTO_NOT_KEPT,
  });
  const sources = [
    { title: "Снять", name: "camera", source: takePhoto },
    { title: "Из галереи", name: "library", source: pickFromLibrary },
  ];
  return (
    <SideBySide>
      {sources.map(({ title, name, source }) => (
        <PrimaryButton
          key={name}
          secondary
          title={title}
          busy={pick.busy}
          testID={testID && `${testID}-${name}`}
          onPress={() => pick.run(source)}
        />
      ))}
    </SideBySide>
  );
}
