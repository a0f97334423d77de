import { Failure } from "@/ui/Failure";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { type PickedPhoto, pickFromLibrary, takePhoto } from "./takePhoto";
import { useNewPhoto } from "./useNewPhoto";

interface Props {
  /** On the button that opens the camera. */
  take?: string;
  /** On the button that opens the gallery. */
  choose?: string;
  /** The longer side in pixels at most. */
  maxDimension?: number;
  onPhoto(photo: PickedPhoto): void;
  /** What is said when no photo could be taken in: in an alert, or "here" below the buttons. */
  refused?: readonly [title: string, text: string];
  disabled?: boolean;
  testID?: string;
}

/** Takes a photo with the camera or from the gallery. */
export function PhotoButtons(props: Props) {
  const { take = "Снять", choose = "Из галереи", maxDimension, onPhoto, refused, disabled, testID } = props;
  const pick = useNewPhoto(onPhoto, maxDimension, refused);
  const sources = [
    { title: take, name: "camera", source: takePhoto },
    { title: choose, name: "library", source: pickFromLibrary },
  ];
  return (
    <>
      <SideBySide>
        {sources.map(({ title, name, source }) => (
          <PrimaryButton
            key={name}
            secondary
            title={title}
            busy={pick.busy}
            disabled={disabled}
            testID={testID && `${testID}-${name}`}
            onPress={() => pick.run(source)}
          />
        ))}
      </SideBySide>
      <Failure of={[pick]} />
    </>
  );
}
