/*
 * Adds a staff document or changes and deletes an existing one. The stored record is turned into
 * form texts by `textsOf` and back into a request by `staffDocumentFields`, the same way the typed
 * texts are, so that `useEdits` can compare like with like. A new document is posted whole, while
 * a change passes through `edits` and is patched. The scan travels beside the fields, as a newly
 * picked photo or a wish to remove the stored file. Saving and deleting are separate changes that
 * refresh the same data.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { appears, taken, vanishes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { DocumentDates } from "@/media/DocumentDates";
import { removeTemporary } from "@/media/removeTemporary";
import { ScanControls } from "@/media/ScanControls";
import type { PickedPhoto } from "@/media/takePhoto";
import { formatDateInput } from "@/model/time/dateInput";
import { ChangeButton } from "@/ui/ChangeButton";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { Refusal } from "@/ui/Refusal";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useEdits } from "@/ui/useEdits";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import { LicenceCategories } from "./LicenceCategories";
import { openScan, staffDocuments, staffDocumentsKey } from "./staffDocumentQueries";
import {
  isDocument,
  STAFF_DOCUMENT_KIND_LABELS,
  STAFF_DOCUMENT_KINDS,
  type StaffDocument,
  staffDocumentFields,
  staffDocumentHasFile,
  staffDocumentName,
} from "./staffDocumentRules";

interface Props {
  userId: string;
  /** The document to change; nothing for a new one. */
  document: StaffDocument | null;
}

/**
 * One request before it becomes a form. `scan` is a newly picked photo, not the stored file, and
 * `removeFile` is true only to drop the stored one; null in both leaves the file alone.
 */
type DocumentInput = NonNullable<ReturnType<typeof staffDocumentFields>> & {
  scan: PickedPhoto | null;
  removeFile: true | null;
};

const REFUSED = ["Не сохранено", "Проверьте связь"] as const;
const typedDay = (day: string | null | undefined) => (day ? formatDateInput(day) : "");

/**
 * Everything is text here, as the fields hold it: days in the typed format, categories joined by
 * commas. A new document starts as MEDICAL with the rest empty.
 */
const textsOf = (document: StaffDocument | null) => ({
  kind: document?.kind ?? "MEDICAL",
  title: document?.title ?? "",
  number: document?.number ?? "",
  issuedAt: typedDay(document?.issuedAt),
  validUntil: typedDay(document?.validUntil),
  categories: document?.categories.join(",") ?? "",
});

/** What a document's form sends while nobody touches it. */
function sentIn(document: StaffDocument | null | undefined): DocumentInput | null {
  // Takes the same road as typed texts, so differences of format alone do not look like edits.
  const fields = document ? staffDocumentFields(textsOf(document)) : null;
  return fields && { ...fields, scan: null, removeFile: null };
}

export function StaffDocumentForm({ userId, document }: Props) {
  const { text } = useTheme();
  const leave = useLeave();
  const [photo, setPhoto] = useState<PickedPhoto | null>(null);
  // Only a wish until saving; the stored file stays when the form is left without it.
  const [isRemoved, setRemoved] = useState(false);
  const form = useForm(textsOf(document));
  // Read through the rule so that the categories, the title's label and the scan controls follow
  // the chosen kind.
  const kind = useRule(form, (typed) => typed.kind);
  const list = staffDocuments(userId, false);
  // An operator's machines show whether his licence suits them.
  const refresh = [staffDocumentsKey(userId), ["operator"]] as const;

  const edits = useEdits({
    record: list,
    shown: sentIn(document),
    // The same conversion as for `shown`, applied to the record now in the list. A new document
    // has no id to find, which gives null.
    bodyIn: (all) => sentIn(all.find(({ id }) => id === document?.id)),
    together: [["kind", "number", "issuedAt", "validUntil"]],
  });
  // The photo is taken out of the plain fields and sent as the file part instead. Partial, because
  // a change need not carry every field.
  const formFor = ({ scan, ...fields }: Partial<DocumentInput>) =>
    formOf(fields, { file: scan && photoPart(scan, "document") });
  const save = useChange({
    refresh,
    // A change sends what `edits` hands back as `whole`, not the raw input. Only the creation
    // carries an idempotency key, since repeating it could add a second document.
    send: async (input: Partial<DocumentInput>, { key, user }) =>
      document
        ? edits.send(input, async (whole) =>
            api<StaffDocument>(at("staff-documents", document.id), {
              method: "PATCH",
              form: await formFor(whole),
              user,
            }),
          )
        : api<StaffDocument>(at("users", userId, "documents"), {
            method: "POST",
            form: await formFor(input),
            idempotencyKey: key,
          }),
    taken: ({ scan, removeFile, ...sent }) => {
      // A new document has no id yet, so it is recognised by its contents alone.
      if (!document)
        return appears(
          "document",
          list,
          (all) => all,
          (one) => isDocument(one, sent),
        );
      // One scan in place of another does not show.
      const isScanned = ({ file }: StaffDocument) => (scan ? !document.file && !!file : !removeFile || !file);
      // A first scan counts once the record has a file, and a removal once it has none. A scan
      // replacing a stored one is never taken as arrived, because the record would look the same
      // before and after. With neither, the fields decide.
      return taken(list, (all) =>
        all.find((one) => one.id === document.id && isDocument(one, sent) && isScanned(one)),
      );
    },
    fields: ["categories", "title", "number", "issuedAt", "validUntil", "file"],
    refused: REFUSED,
    // `saved` may be missing, and the plain message is shown then. The picked photo's temporary
    // copy is no longer needed and is removed without waiting.
    done: (saved) => {
      void removeTemporary(photo?.uri);
      tell(saved?.state === "EXPIRED" ? "Сохранено. Срок документа уже вышел" : "Документ сохранён");
      leave();
    },
  });

  const bodyOf = (typed: Parameters<typeof staffDocumentFields>[0]): DocumentInput | null => {
    const fields = staffDocumentFields(typed);
    if (!fields) return null;
    // A photo picked before switching to a kind without a file is left out of the request, though
    // it stays in the state if the kind is switched back.
    const scan = staffDocumentHasFile(fields.kind) ? photo : null;
    // Removal makes sense only for an existing document, and a new scan wins over it: after
    // removing the old file and picking another, only the scan is sent.
    return { ...fields, scan, removeFile: document && !scan && isRemoved ? true : null };
  };

  // The body holds what `edits` finds changed against the record. Only OTHER must have a title, as
  // its kind says nothing about the document, and one of blanks counts as missing. Deletion is
  // disabled while a saving runs, so the two do not compete for the same record.
  return (
    <FormScreen
      of={form}
      body={(typed) => edits.changed(bodyOf(typed))}
      lacks={({ title }) => [kind === "OTHER" && !title.trim() && "название документа"]}
      change={save}
      save="Сохранить"
    >
      <Group gap="sm">
        <Text style={text.secondary}>Вид документа</Text>
        {STAFF_DOCUMENT_KINDS.map((offered) => (
          <OptionRow
            key={offered}
            title={STAFF_DOCUMENT_KIND_LABELS[offered]}
            selected={offered === kind}
            onPress={() => form.fill({ kind: offered })}
          />
        ))}
      </Group>
      {kind === "OPERATOR_LICENSE" && <LicenceCategories of={form} />}
      <Refusal of="categories" />
      <FormField
        of={form}
        name="title"
        label={kind === "OTHER" ? "Название документа" : "Уточнение — необязательно"}
      />
      <FormField of={form} name="number" label="Номер" />
      <DocumentDates of={form} />
      {staffDocumentHasFile(kind) ? (
        <ScanControls
          openStored={document?.file ? () => openScan(document) : undefined}
          photo={photo}
          onPhoto={setPhoto}
          isRemoved={isRemoved}
          onRemove={() => setRemoved(true)}
        />
      ) : (
        <Text style={text.caption}>
          Скан медосмотра не прикладывается: заключение — данные о здоровье. Достаточно номера и срока.
        </Text>
      )}
      <Refusal of="file" />
      <Text style={text.caption}>
        Напомним администратору, диспетчерам и сотруднику за 30 и 7 дней до конца срока и в день, когда он
        выйдет.
      </Text>
      {document && (
        <ChangeButton
          secondary
          title="Удалить документ"
          disabled={save.busy}
          ask={() => ({
            title: "Удалить документ?",
            text: `${staffDocumentName(document)}${document.number ? `, № ${document.number}` : ""}. Напоминаний по нему больше не будет.`,
            yes: "Удалить",
            destructive: true,
          })}
          send={() => api(at("staff-documents", document.id), { method: "DELETE" })}
          taken={() => vanishes(list, (all) => all, document.id)}
          refresh={refresh}
          refused={REFUSED}
          done={() => {
            tell("Документ удалён");
            leave();
          }}
        />
      )}
    </FormScreen>
  );
}
