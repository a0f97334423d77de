/*
 * Adds a paper to a machine, or changes or deletes a stored one. The typed texts live in the form,
 * while the picked photo and the wish to remove the scan are kept beside it as state;
 * documentInput joins them into one body, which passes through edits.changed on its way to the
 * save. A new document is sent with POST and a stored one with PATCH, and the machine's document
 * list is then used to tell whether the change got through. Saving and deleting both end with a
 * message and leave the screen.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { useSession } from "@/core/session";
import { appears, taken, vanishes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { DocumentDates } from "@/media/DocumentDates";
import { openEquipmentDocument } from "@/media/documents";
import { removeTemporary } from "@/media/removeTemporary";
import { ScanControls } from "@/media/ScanControls";
import type { PickedPhoto } from "@/media/takePhoto";
import { readDay } from "@/model/time/dateInput";
import { ChangeButton } from "@/ui/ChangeButton";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { Refusal } from "@/ui/Refusal";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useEdits } from "@/ui/useEdits";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { useRule } from "@/ui/useRule";
import {
  type DocumentInput,
  documentInput,
  documentTexts,
  isForPassport,
  isSaved,
  scanType,
} from "./documentBody";
import { equipmentDocuments } from "./documentQueries";
import {
  DOCUMENT_OTHER_HINT,
  documentName,
  EQUIPMENT_DOCUMENT_KIND_LABELS,
  EQUIPMENT_DOCUMENT_KINDS,
  type EquipmentDocument,
} from "./documentRules";

interface Props {
  /**
   * Needed for a stored document too: it names the list in which a change or deletion is looked
   * for, though the PATCH and DELETE go by the document's own id.
   */
  equipmentId: string;
  /** The document to change; nothing for a new one. */
  document: EquipmentDocument | null;
}

/**
 * The kind is left out because the first choice depends on the user's role.
 */
const NEW = { title: "", number: "", issuedAt: "", validUntil: "", passport: "" };
/**
 * The scan is called «file» here, as in the request, so that a refusal of it can be shown by the
 * Refusal under the scan controls.
 */
const FIELDS = ["title", "number", "issuedAt", "validUntil", "file"];

export function DocumentForm({ equipmentId, document }: Props) {
  const { text } = useTheme();
  const { user } = useSession();
  // An engineer starts with OTHER and is offered no other kind. The passport switch is hidden as
  // well, and documentInput sends null for it instead of true or false.
  const isEngineer = user?.role === "ENGINEER";
  const leave = useLeave();
  const [photo, setPhoto] = useState<PickedPhoto | null>(null);
  // Only a mark until the form is saved. A picked photo outranks it: with both set, the photo is
  // sent and removeFile is null. If the photo is then dropped, the mark still stands and the
  // stored scan is removed on saving.
  const [isRemoved, setRemoved] = useState(false);
  // documentTexts turns absent values into empty strings and the passport flag into "yes" or "",
  // so that every value in the form is text.
  const form = useForm(
    document ? documentTexts(document) : { ...NEW, kind: isEngineer ? "OTHER" : "INSURANCE" },
  );
  const kind = useRule(form, (typed) => typed.kind);
  // False both for an empty date and for one that can't be read, so the promise of reminders
  // appears only once a real day is typed.
  const hasTerm = useRule(form, (typed) => !!readDay(typed.validUntil));
  const isShown = useRule(form, (typed) => typed.passport === "yes");
  // Judged by the scan as it will be after saving. OTHER with a new JPEG gives true; the same
  // paper with a stored PDF, or with its scan marked for removal, gives false. The typed "yes" may
  // outlast this, so the switch below and documentInput both check the two together.
  const canShow = isForPassport(kind, scanType({ photo, isRemoved }, document));
  const documents = equipmentDocuments(equipmentId);

  // Puts a stored document into the same shape as the form's body, so that the two can be compared
  // field by field. Without a photo or a removal, scan and removeFile come out null. A missing
  // document is passed through as it is.
  const sentIn = (one: EquipmentDocument | null | undefined) =>
    one && documentInput(documentTexts(one), one, isEngineer);
  // Sets the document as it was opened against its present state in the list, found by id. A
  // document that is no longer there gives undefined.
  const edits = useEdits({
    record: documents,
    shown: sentIn(document),
    bodyIn: (all) => sentIn(all.find(({ id }) => id === document?.id)),
    together: [["kind", "number", "issuedAt", "validUntil"]],
  });
  // The scan travels as the part «file»; the other fields keep their names.
  const bodyOf = ({ scan, ...fields }: Partial<DocumentInput>) =>
    formOf(fields, { file: scan && photoPart(scan, "document") });
  // A POST repeated after a lost answer could add a second document, so it carries the idempotency
  // key. A PATCH names its document by id and sends no key.
  const save = useChange({
    // This `user` is the one handed over with the change, and it hides the session's `user` from
    // above.
    send: async (input: Partial<DocumentInput>, { key, user }) =>
      document
        ? edits.send(input, async (whole) =>
            api<EquipmentDocument>(at("equipment-documents", document.id), {
              method: "PATCH",
              form: await bodyOf(whole),
              user,
            }),
          )
        : api<EquipmentDocument>(at("equipment", equipmentId, "documents"), {
            method: "POST",
            form: await bodyOf(input),
            idempotencyKey: key,
          }),
    // Decides from the document list whether the input has arrived. A stored document is found by
    // id; a new one has no id yet, so it is recognised by what it says and by having a scan if one
    // was sent.
    taken: (input) =>
      document
        ? taken(documents, (now, before) => {
            // Used on both lists: isSaved needs the earlier version to tell a replaced scan from
            // the old one. If the file looks the same before and after, the new scan doesn't count
            // as saved.
            const same = ({ id }: EquipmentDocument) => id === document.id;
            const saved = now.find(same);
            return saved && isSaved(input, saved, before?.find(same)) ? saved : undefined;
          })
        : appears(
            "document",
            documents,
            (all) => all,
            (added) => isSaved(input, added),
          ),
    refresh: [["operator"]],
    fields: FIELDS,
    refused: ["Не сохранено", "Проверьте связь"],
    // The photo's temporary file is removed only after success, so a failed save can still send it
    // again. The removal isn't awaited and doesn't hold up the message. `saved` may be absent, in
    // which case the plain message is shown.
    done: (saved) => {
      void removeTemporary(photo?.uri);
      tell(saved?.state === "EXPIRED" ? "Сохранено. Срок документа уже вышел" : "Документ сохранён");
      leave();
    },
  });

  return (
    <>
      <Form
        of={form}
        body={(typed) => edits.changed(documentInput(typed, document, isEngineer, photo, isRemoved))}
        lacks={({ kind, title }) => [kind === "OTHER" && !title.trim() && "название документа"]}
        change={save}
        save="Сохранить"
      >
        <Group gap="sm">
          <Text style={text.secondary}>Вид документа</Text>
          {EQUIPMENT_DOCUMENT_KINDS.filter((offered) => !isEngineer || offered === "OTHER").map((offered) => (
            <OptionRow
              key={offered}
              title={EQUIPMENT_DOCUMENT_KIND_LABELS[offered]}
              selected={offered === kind}
              onPress={() => form.fill({ kind: offered })}
            />
          ))}
        </Group>
        <FormField
          of={form}
          name="title"
          label={kind === "OTHER" ? "Название документа" : "Уточнение — необязательно (КАСКО Ингосстрах)"}
          placeholder={kind === "OTHER" ? DOCUMENT_OTHER_HINT : undefined}
        />
        {kind === "OTHER" && (
          <Text style={text.caption}>
            История машины до КАЛВОР: старые заказ-наряды, акты, фото отремонтированных узлов и агрегатов.
            «Выдан» — дата работ.
          </Text>
        )}
        <FormField of={form} name="number" label="Номер полиса, свидетельства" />
        <DocumentDates of={form} />
        <ScanControls
          openStored={document?.file ? () => openEquipmentDocument(document) : undefined}
          photo={photo}
          onPhoto={setPhoto}
          isRemoved={isRemoved}
          onRemove={() => setRemoved(true)}
        />
        <Refusal of="file" />
        {!isEngineer && kind === "OTHER" && (
          <OptionRow
            title="Показывать фото в паспорте машины"
            subtitle={
              canShow
                ? "Покупатель увидит снимок по ссылке паспорта"
                : "Только для фото — снимите или выберите из галереи"
            }
            selected={canShow && isShown}
            onPress={() => canShow && form.fill({ passport: isShown ? "" : "yes" })}
          />
        )}
        {hasTerm && (
          <Text style={text.caption}>
            Напомним диспетчерам и оператору машины за 30 и 7 дней до конца срока и в день, когда он выйдет.
          </Text>
        )}
      </Form>
      {document && (
        <ChangeButton
          secondary
          title="Удалить документ"
          disabled={save.busy}
          ask={() => ({
            title: "Удалить документ?",
            text: `${documentName(document)}${document.number ? `, № ${document.number}` : ""}. Напоминаний по нему больше не будет.`,
            yes: "Удалить",
            destructive: true,
          })}
          send={() => api(at("equipment-documents", document.id), { method: "DELETE" })}
          taken={() => vanishes(documents, (all) => all, document.id)}
          refresh={[["operator"]]}
          refused={["Не сохранено", "Проверьте связь"]}
          done={() => {
            tell("Документ удалён");
            leave();
          }}
        />
      )}
    </>
  );
}
