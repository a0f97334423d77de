/*
 * Draws the inputs of one replaced unit: its text fields, a choice among the request's photos, a
 * picker for a new photo and the button that removes the row. It keeps no state of its own. Texts
 * go into the shared form store under names built from the row's key, while photo choice, upload
 * and removal are handed up through callbacks.
 */
import { StyleSheet, Text, View } from "react-native";
import { PickedPhotos } from "@/media/PickedPhotos";
import type { PickedPhoto } from "@/media/takePhoto";
import { Chip } from "@/ui/Chip";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { noteKeystroke } from "@/ui/keystrokes";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";
import { nameOf, UNIT_FIELDS, type UnitRow } from "./replacementRules";
import { SerialField } from "./SerialField";

interface Props {
  requestId: string;
  form: FormStore;
  row: UnitRow;
  /** Its place in the list. */
  place: number;
  /** Ids of the photos that may show the nameplate. */
  photoIds: readonly string[];
  /**
   * Null stands for no photo. It leads the chips at index 0, so the first real photo is numbered
   * 1.
   */
  choosePhoto(photoId: string | null): void;
  /** Given while a new photo may be taken. */
  newPhoto?: {
    picked: PickedPhoto | undefined;
    /**
     * Emptying the picker gives an empty list, whose first element is undefined, and so clears the
     * pick.
     */
    pick(photo: PickedPhoto | undefined): void;
    upload(photo: PickedPhoto): void;
  };
  /**
   * True in every row while a photo for one of them goes up; no row can be removed until it ends.
   */
  uploading: boolean;
  remove(): void;
}

/** One replaced unit being written down. */
export function UnitRowFields(props: Props) {
  const { requestId, form, row, place, photoIds, choosePhoto, newPhoto, uploading, remove } = props;
  const { text } = useTheme();
  const picked = newPhoto?.picked;
  return (
    <>
      {UNIT_FIELDS.map(({ field, label, maxLength, ...more }) => {
        const common = { of: form, label, maxLength, testID: `replacement-${field}-${place}` };
        // Built from the key, not the place: the row with key 3 keeps `removed-3` when a row above
        // it goes.
        const name = nameOf(row, field);
        // Of `UNIT_FIELDS`, the two serial numbers carry a `check`, which also tells the field
        // what to ask about.
        return "check" in more ? (
          <SerialField key={field} {...common} name={name} requestId={requestId} check={more.check} />
        ) : (
          <FormField key={field} {...common} name={name} />
        );
      })}
      {photoIds.length > 0 && (
        <View role="radiogroup" aria-label="Фото шильдика" style={styles.photos}>
          <Text style={[text.secondary, styles.label]}>Фото шильдика</Text>
          {[null, ...photoIds].map((id, index) => (
            <Chip
              key={id}
              role="radio"
              label={id === null ? "Без фото" : `Фото ${index}`}
              selected={row.photoId === id}
              onPress={() => {
                noteKeystroke();
                choosePhoto(id);
              }}
            />
          ))}
        </View>
      )}
      {newPhoto && (
        <PickedPhotos
          photos={picked ? [picked] : []}
          onChange={([photo]) => newPhoto.pick(photo)}
          limit={1}
          label="Новое фото шильдика"
        />
      )}
      {newPhoto && picked && (
        <PrimaryButton
          secondary
          title="Загрузить фото шильдика"
          busy={uploading}
          onPress={() => newPhoto.upload(picked)}
        />
      )}
      <PrimaryButton secondary title="Убрать строку" disabled={uploading} onPress={remove} />
    </>
  );
}

const styles = StyleSheet.create({
  photos: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  label: { width: "100%" },
});
