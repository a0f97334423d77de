/*
 * Lets the customer send files, a note or both on a warranty case, as new materials or in place of
 * a returned file. The chosen files belong to the parent and change through `onPick`, while the
 * note lives in the form here. Files pass from the picker through the size check into `picked` and
 * from there into the upload; their temporary copies are removed once they are refused, replaced
 * or sent.
 */
import { at } from "@/core/at";
import { uploadFiles } from "@/core/uploadFiles";
import type { FilePart } from "@/device/diskType";
import { pickDocuments } from "@/device/documentPicker";
import { fileSize } from "@/device/files";
import { removeTemporary } from "@/media/removeTemporary";
import { useNewDocument } from "@/media/useNewDocument";
import type { RepeatWarrantyCase } from "@/model/warranty/repeatRecords";
import { ErrorText } from "@/ui/ErrorText";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { customerCase } from "./caseQueries";
import { fitsUpload, type Materials, materialsLack, showsMaterials } from "./materialRules";
import { useCaseChange } from "./useCaseChange";

/** What the customer has chosen to send, and the returned file that it replaces. */
interface PickedMaterials {
  /**
   * Null when the files are new; otherwise the id of a file in the record's `materials`.
   */
  replacesId: string | null;
  files: readonly FilePart[];
  /** Why the last choice can't be sent. */
  error: string | null;
}

export const NO_MATERIALS: PickedMaterials = { replacesId: null, files: [], error: null };

interface Props {
  /** The request's. */
  id: string;
  record: RepeatWarrantyCase;
  picked: PickedMaterials;
  /**
   * Takes a function of the present value, because a change can come after the picker or an upload
   * has ended, when the `picked` of that render may be out of date.
   */
  onPick(change: (now: PickedMaterials) => PickedMaterials): void;
}

/** The customer sends the service photos, videos and papers, or answers in words. */
export function MaterialsForm({ id, record, picked, onPick }: Props) {
  const { replacesId, files, error } = picked;
  const form = useForm({ note: "" });
  const hasNote = useRule(form, ({ note }) => note !== "");
  const send = useCaseChange<RepeatWarrantyCase, Materials>(customerCase(id), {
    // `version` ties the upload to the case as it was read, and `key` lets a repeated request be
    // known as the same one. The `replacesId` field is left out altogether when nothing is
    // replaced.
    send: (sent, { version, key, user }) =>
      uploadFiles(at("requests", "warranty-inbox", id, "materials"), {
        fields: { note: sent.note, ...(sent.replacesId && { replacesId: sent.replacesId }) },
        files: { files: sent.files },
        ifMatch: version,
        idempotencyKey: key,
        user,
      }),
    sent: ({ response }) => response,
    shows: showsMaterials,
    adds: "materials",
    // It stands open on the card: until something is in it, it answers what the service asks now.
    isTyped: hasNote || files.length > 0,
    // Works from what was sent, not from what is chosen by now.
    done: (_, sent) => {
      drop(sent.files);
      form.fill({ note: "" });
      // Compares the array itself, not its contents: a choice made since then is another array and
      // stays.
      onPick((now) => (now.files === sent.files ? NO_MATERIALS : now));
    },
  });
  const pick = useNewDocument(
    () => pickMaterials(replacesId !== null),
    (chosen) => {
      // A new choice takes the place of the old one and isn't added to it, so the old copies have
      // no more use. That holds for a refused choice too, which arrives with no files and an
      // error.
      drop(files);
      // `chosen` carries no `replacesId`, so the file to be replaced stays the same through a new
      // choice.
      onPick((now) => ({ ...now, ...chosen }));
    },
    () => onPick((now) => ({ ...now, error: "Не удалось выбрать материалы" })),
  );
  // Undefined when nothing is replaced or the record no longer has the file; the line about it is
  // then left out.
  const replaced = record.materials.find((file) => file.id === replacesId);
  return (
    <Form
      of={form}
      body={({ note }) => {
        const materials = { note, files, replacesId };
        // An error from the last choice holds back even a note that would do alone, until a choice
        // that fits sets it to null. `lacks` adds nothing meanwhile, as the error has its own text
        // below the files.
        return !error && !materialsLack(materials, record) ? materials : null;
      }}
      lacks={({ note }) => [!error && materialsLack({ note, files, replacesId }, record)]}
      change={send}
      save="Передать материалы"
    >
      <FormField of={form} name="note" label="Материалы для сервиса" multiline maxLength={1500} />
      <Lines of={[replaced && `Замена · ${replaced.name}`]} />
      <PrimaryButton
        secondary
        title="Приложить фото, видео или PDF"
        busy={pick.busy}
        disabled={send.busy}
        onPress={pick.run}
      />
      <Lines of={files.map(({ name }) => name)} />
      {error && <ErrorText text={error} />}
    </Form>
  );
}

/** The picker makes copies of what it gives. */
function drop(files: readonly FilePart[]): void {
  // Removal is started and not waited for, so the caller goes on at once.
  for (const { uri } of files) void removeTemporary(uri);
}

/**
 * Null stands for nothing picked. A choice that doesn't fit is a result of its own, with no files
 * and the reason.
 */
async function pickMaterials(isReplacement: boolean): Promise<Omit<PickedMaterials, "replacesId"> | null> {
  const files = await pickDocuments(["image/*", "video/mp4", "application/pdf"], !isReplacement);
  if (files.length === 0) return null;
  const sizes = await Promise.all(files.map(({ uri }) => fileSize(uri)));
  // The choice is taken or refused as a whole: if the sizes don't fit, no file of it is kept.
  if (fitsUpload(sizes, isReplacement)) return { files, error: null };
  // Refused files don't get into `picked`, so this is the last place that knows their copies.
  drop(files);
  return { files: [], error: "До трёх файлов по 20 МБ" };
}
