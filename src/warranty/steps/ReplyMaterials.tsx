/*
 * Collects what goes along with a reply: a corrected serial number and engine hours, photos and
 * one document. The numbers live in the form store, while the file and the photos belong to the
 * parent and change through its callbacks. A summary of the changes is derived from both, and the
 * document and the photos share one limit on the number of files.
 */
import { tell } from "@/device/dialogs";
import type { FilePart } from "@/device/diskType";
import { pickDocument } from "@/device/documentPicker";
import { fileSize } from "@/device/files";
import { PickedPhotos } from "@/media/PickedPhotos";
import type { PickedPhoto } from "@/media/takePhoto";
import { useNewDocument } from "@/media/useNewDocument";
import { CREDENTIAL_DOCUMENT } from "@/model/staff/credentials";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { noteKeystroke } from "@/ui/keystrokes";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Refusal } from "@/ui/Refusal";
import { useRule } from "@/ui/useRule";
import { changeLines, hoursError, photosAllowed, type ReplyTyped } from "./replyRules";

interface Props {
  of: FormStore<keyof ReplyTyped>;
  claim: ManufacturerClaim;
  file: FilePart | null;
  onFile(file: FilePart | null): void;
  photos: PickedPhoto[];
  onPhotos(photos: PickedPhoto[]): void;
}

/** What a maker on the platform gets besides the words: corrected data, photos and a paper. */
export function ReplyMaterials({ of: form, claim, file, onFile, photos, onPhotos }: Props) {
  // The picker's result goes straight to the parent's `onFile`; the last argument is the message
  // for a pick that fails.
  const pick = useNewDocument(
    pickReplyFile,
    onFile,
    () => void tell("Файл не выбран", "Откройте файлы и попробуйте снова"),
  );
  // One text: a rule's answer has to be a plain value.
  const changes = useRule(form, (typed) => changeLines(claim, typed).join("\n"));
  // A chosen document takes one place from the photos, so their limit drops by one. The button for
  // a document is disabled only when photos alone fill the limit and there is no file yet; with a
  // file, picking again takes no further place.
  return (
    <>
      <FormField of={form} name="serialNumber" label="Уточнённый заводской номер" maxLength={100} />
      <FormField
        of={form}
        name="engineHours"
        label="Уточнённые моточасы"
        keyboardType="number-pad"
        error={hoursError}
      />
      {(changes !== "" || photos.length > 0 || file) && (
        <Lines
          of={[
            { text: "Что получит завод", kind: "heading" },
            ...changes.split("\n"),
            photos.length > 0 && `Новые фотографии · ${photos.length}`,
          ]}
        />
      )}
      {file && (
        <Group gap="sm">
          <Lines of={[file.name]} />
          <PrimaryButton
            secondary
            title="Убрать файл"
            onPress={() => {
              noteKeystroke();
              // Gives the place back to the photos, whose limit is computed from `file`.
              onFile(null);
            }}
          />
        </Group>
      )}
      <PickedPhotos
        photos={photos}
        onChange={onPhotos}
        limit={photosAllowed(!!file)}
        label="Снять или выбрать фото"
      />
      <PrimaryButton
        secondary
        title="Выбрать PDF или фото до 5 МБ"
        busy={pick.busy}
        disabled={!file && photos.length >= photosAllowed(false)}
        onPress={pick.run}
      />
      <Refusal of="file" />
    </>
  );
}

async function pickReplyFile(): Promise<FilePart | null> {
  const file = await pickDocument(CREDENTIAL_DOCUMENT.MIME);
  // A dismissed picker gives no file and returns before any size is read. A file of exactly the
  // maximum size still passes.
  if (!file || (await fileSize(file.uri)) <= CREDENTIAL_DOCUMENT.MAX_BYTES) return file;
  // Waits for the message before ending with null, the same result as when nothing was picked.
  await tell("Файл больше 5 МБ", "Выберите файл меньшего размера");
  return null;
}
