import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { type PickedPhoto, pickFromLibrary, takePhoto } from "./takePhoto";
import { useNewPhoto } from "./useNewPhoto";

interface Props {
  /** On the button that opens the camera. */
  take?: string;
  /** The longer side in pixels at most. */
  maxDimension?: number;
  onPhoto(photo: PickedPhoto): void;
  testID?: string;
}

/** Takes a photo with the camera or from the gallery. */
export function PhotoButtons({ take = "Снять", maxDimension, onPhoto, testID }: Props) {
  const pick = useNewPhoto(onPhoto, maxDimension);
  const sources = [
    { title: take, name: "camera", source: takePhoto },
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
