/*
 * Offers to open or remove a stored scan and to pick a photo in its place. It keeps no state: the
 * photo and the removal mark belong to the parent and change through the callbacks.
 */
import { StyleSheet, Text } from "react-native";
import { DocumentPhoto } from "@/media/DocumentPhoto";
import { openEquipmentDocument } from "@/media/documents";
import type { PickedPhoto } from "@/media/takePhoto";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";
import type { EquipmentDocument } from "./documentRules";

interface Props {
  /**
   * Null for a new document, which has no stored scan to open or remove.
   */
  document: EquipmentDocument | null;
  photo: PickedPhoto | null;
  onPhoto(photo: PickedPhoto | null): void;
  /**
   * Hides the stored scan's buttons and shows the warning instead. A picked photo hides both,
   * since it replaces the scan anyway.
   */
  isRemoved: boolean;
  onRemove(): void;
}

/** The scan of a document: the stored one, or the photo that will take its place. */
export function ScanControls({ document, photo, onPhoto, isRemoved, onRemove }: Props) {
  const { colors, text } = useTheme();
  return (
    <>
      <Text style={[text.secondary, styles.label]}>Фото документа — необязательно</Text>
      {document?.file && !photo && !isRemoved && (
        <>
          <PrimaryButton secondary title="Открыть скан" onPress={() => openEquipmentDocument(document)} />
          <PrimaryButton secondary title="Убрать скан" onPress={onRemove} />
        </>
      )}
      {isRemoved && !photo && (
        <Text style={[text.caption, { color: colors.warn }]}>Скан будет удалён при сохранении</Text>
      )}
      <DocumentPhoto photo={photo} onPhoto={onPhoto} />
    </>
  );
}

const styles = StyleSheet.create({
  label: { marginTop: spacing.lg },
});
