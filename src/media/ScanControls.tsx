/*
 * Lets a form open, remove or replace the scan of a document. The parent holds both the new photo
 * and the removal mark, and together they decide what shows: a new photo hides the buttons of the
 * stored scan and the removal warning alike. The control for a new photo stays in every state.
 */
import { Text } from "react-native";
import { Group } from "@/ui/Group";
import { noteKeystroke } from "@/ui/keystrokes";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { SideBySide } from "@/ui/SideBySide";
import { useTheme } from "@/ui/theme";
import { DocumentPhoto } from "./DocumentPhoto";
import type { PickedPhoto } from "./takePhoto";

interface Props {
  /** Opens the stored scan; left out without one. */
  openStored?(): void;
  photo: PickedPhoto | null;
  onPhoto(photo: PickedPhoto | null): void;
  isRemoved: boolean;
  /**
   * Expected to lead to `isRemoved`, which swaps the two buttons for the warning that the scan
   * goes on saving.
   */
  onRemove(): void;
}

/** The scan of a document: the stored one, or the photo that will take its place. */
export function ScanControls({ openStored, photo, onPhoto, isRemoved, onRemove }: Props) {
  const { colors, text } = useTheme();
  return (
    <Group gap="sm">
      <Text style={text.secondary}>Фото документа — необязательно</Text>
      {openStored && !photo && !isRemoved && (
        <SideBySide buttons>
          <PrimaryButton secondary title="Открыть скан" onPress={openStored} />
          <PrimaryButton
            secondary
            title="Убрать скан"
            onPress={() => {
              noteKeystroke();
              onRemove();
            }}
          />
        </SideBySide>
      )}
      {isRemoved && !photo && (
        <Text style={[text.caption, { color: colors.warn }]}>Скан будет удалён при сохранении</Text>
      )}
      <DocumentPhoto photo={photo} onPhoto={onPhoto} />
    </Group>
  );
}
