/*
 * Shows the form that creates a machine or changes a saved one. The typed texts live in one form
 * store, which the fields, the suggestion chips and the duplicate check share. Saving turns them
 * into a body and sends it, as a POST for a new machine or a PATCH for an existing one. The
 * machine in the answer then goes to a second change, which uploads the picked photos under its
 * id. The caller hears of the machine only after that second step.
 */
import { useState } from "react";
import { Text } from "react-native";
import { CatalogDuplicateNotice } from "@/company/CatalogDuplicateNotice";
import { useCatalogDuplicateCheck } from "@/company/useCatalogDuplicateCheck";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears, holds } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { PickedPhotos } from "@/media/PickedPhotos";
import type { PickedPhoto } from "@/media/takePhoto";
import { uploadPicked } from "@/media/uploadPicked";
import type { Equipment } from "@/model/equipment/equipmentBodies";
import { EQUIPMENT_NUMBER_REQUIRED, equipmentNumber } from "@/model/equipment/equipmentNumber";
import { LIMITS } from "@/model/server/limits";
import { DateField } from "@/ui/DateField";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Suggestions } from "@/ui/Suggestions";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useEdits } from "@/ui/useEdits";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { equipmentDetail } from "./card/cardQueries";
import { canonicalBrand, catalogKindOf } from "./catalog/catalogSearch";
import { engineHoursError } from "./engineHoursError";
import {
  brandChips,
  EQUIPMENT_FIELDS,
  type EquipmentBody,
  type EquipmentTexts,
  equipmentBody,
  equipmentLacks,
  equipmentTexts,
  isSaved,
  kindChips,
  modelChips,
  warrantyError,
  warrantyHint,
} from "./equipmentFormRules";
import { equipmentNumbered } from "./queries";

interface Props {
  /** The machine to change; without it a new one is created. */
  item?: Equipment;
  /** Whose the new machine is; none: the company's own. */
  clientId: string | null;
  /** Called once the machine is saved and its photos are sent. */
  onCreated(machine: Equipment): void;
  onCancel(): void;
}

type FormOf = { form: FormStore<keyof EquipmentTexts> };

/** With the owner of a new machine: for another one it is another machine. */
type Input = Partial<EquipmentBody> & { clientId?: string | null };

/**
 * What the form would send for a saved machine that nobody touched. The machine takes the same way
 * through texts and back as typed input does, so a mere difference in formatting doesn't look like
 * an edit.
 */
const sentIn = (machine: Equipment) => equipmentBody(equipmentTexts(machine));

export function EquipmentForm({ item, clientId, onCreated, onCancel }: Props) {
  const { text } = useTheme();
  const form = useForm(equipmentTexts(item));
  const [photos, setPhotos] = useState<PickedPhoto[]>([]);
  const serialNumber = useRule(form, (typed) => typed.serialNumber);
  const plateNumber = useRule(form, (typed) => typed.plateNumber);
  const duplicates = useCatalogDuplicateCheck({ kind: "equipment", serialNumber, plateNumber }, !item);

  const edits = useEdits({
    record: equipmentDetail(item?.id ?? "new"),
    shown: item && sentIn(item),
    bodyIn: sentIn,
    together: [["manufacturer", "model"]],
  });

  // Apart from the machine, so that they also go when its answer was lost.
  const attach = useChange({
    send: (machine: Equipment, { user }) => uploadPicked(at("equipment", machine.id, "photos"), photos, user),
    taken: "repeatable",
    refresh: [["equipment", "detail"]],
    // Photos that fail don't undo the save. With 2 of 5 lost, the user is told "2 фото" and
    // onCreated still runs at once, since the dialog isn't awaited.
    done: (failed, machine) => {
      if (failed > 0)
        void tell("Техника сохранена", `${failed} фото не загрузились — добавьте их в веб-кабинете`);
      onCreated(machine);
    },
  });
  const save = useChange<Input, Equipment | null>({
    // The owner is taken out of the body first: a PATCH goes without clientId, and a POST carries
    // it only when a client is the owner. The POST also has an idempotency key, by which a server
    // can tell a repeated request from a second machine.
    send: async ({ clientId: owner, ...body }, { key, user }) => {
      // When the duplicate check says no, the null answer ends the save before the request: done
      // then finds no machine, so no photos go and the form stays open.
      if (!(await duplicates.maySave(key))) return null;
      return item
        ? edits.send(body, (whole) =>
            api<Equipment>(at("equipment", item.id), { method: "PATCH", body: whole, user }),
          )
        : api(at("equipment"), {
            method: "POST",
            body: owner ? { clientId: owner, ...body } : body,
            idempotencyKey: key,
            user,
          });
    },
    // Decides whether the change is already in place. An edit counts when the machine matches the
    // body. A new machine counts when one found under its number matches the body and has the same
    // owner, so an equal machine of another client is not mistaken for it. A missing clientId is
    // read as null, the form's value for the company's own.
    taken: ({ clientId: owner, ...body }) =>
      item
        ? holds(equipmentDetail(item.id), (machine) => isSaved(machine, body))
        : appears(
            "machine",
            equipmentNumbered(equipmentNumber(body) ?? ""),
            ({ items }) => items,
            (machine) => (machine.clientId ?? null) === owner && isSaved(machine, body),
          ),
    // Also after a lost answer: the machine may be there to choose.
    refresh: [["equipment"]],
    // The upload runs even when no photo was picked, because onCreated is called from its done and
    // nowhere else.
    done: (machine) => machine && attach.run(machine),
    refused: ["Не получилось", "Техника не сохранена"],
    refusedAs: { DUPLICATE: ["inventoryNumber", "Техника с таким номером уже есть"] },
    fields: EQUIPMENT_FIELDS,
  });

  // A new machine's input gets the owner's id, null included, while an empty body stays null. An
  // existing machine's input comes from edits and gets no owner, so this form can't move a machine
  // to another client.
  const inputOf = (body: EquipmentBody | null): Input | null | undefined =>
    item ? edits.changed(body) : body && { clientId, ...body };

  // The form counts as busy during the photo upload as well as the save, so it doesn't seem
  // finished while photos are still going. The hint at the serial number stays until
  // equipmentNumber finds a number among the typed texts.
  return (
    <Form
      of={form}
      body={(typed) => inputOf(equipmentBody(typed))}
      lacks={equipmentLacks}
      change={{ ...save, busy: save.busy || attach.busy }}
      save={item ? "Сохранить изменения" : "Сохранить технику"}
      cancel={onCancel}
    >
      <CatalogFields form={form} />
      <FormField
        of={form}
        name="inventoryNumber"
        label="Инвентарный номер"
        placeholder="EQP-2847"
        maxLength={50}
      />
      <FormField
        of={form}
        name="plateNumber"
        label="Госномер"
        placeholder="А123ВС 77"
        autoCapitalize="characters"
        maxLength={20}
      />
      <FormField
        of={form}
        name="serialNumber"
        label="Заводской номер (с шильдика)"
        autoCapitalize="characters"
        hint={(typed) => (equipmentNumber(typed) ? undefined : EQUIPMENT_NUMBER_REQUIRED)}
      />
      <FormField of={form} name="branchName" label="Филиал" maxLength={120} />
      <FormField
        of={form}
        name="engineHours"
        label="Наработка, моточасы"
        keyboardType="number-pad"
        error={engineHoursError}
      />
      <DateField
        of={form}
        name="warrantyUntil"
        label="Гарантия до"
        placeholder="30.09.2027"
        error={warrantyError}
        hint={(typed) => warrantyHint(typed, new Date())}
      />
      <PickedPhotos
        photos={photos}
        onChange={setPhotos}
        limit={LIMITS.MAX_PHOTOS_PER_EQUIPMENT}
        label="Фото — общий вид, шильдик, счётчик"
      />
      {item && <Text style={text.caption}>Новые фото добавятся к уже сохранённым у машины</Text>}
      <CatalogDuplicateNotice check={duplicates} kind="equipment" />
    </Form>
  );
}

/** Kind, brand and model, each with what the catalog knows of it. */
function CatalogFields({ form }: FormOf) {
  // The brand is left as typed until the field loses focus. Only then is its canonical spelling
  // filled in, which the model chips read in turn.
  return (
    <>
      <Group>
        <FormField of={form} name="kind" label="Тип техники" placeholder="Экскаватор-погрузчик" />
        <KindChips form={form} />
      </Group>
      <Group>
        <FormField
          of={form}
          name="manufacturer"
          label="Марка"
          placeholder="JCB"
          onBlur={() => form.fill({ manufacturer: canonicalBrand(form.get().manufacturer) })}
        />
        <BrandChips form={form} />
      </Group>
      <Group>
        <FormField of={form} name="model" label="Модель" placeholder="3CX" />
        <ModelChips form={form} />
      </Group>
    </>
  );
}

function KindChips({ form }: FormOf) {
  const typed = useRule(form, ({ kind }) => kind);
  return <Suggestions options={kindChips(typed)} onPick={(kind) => form.fill({ kind })} />;
}

function BrandChips({ form }: FormOf) {
  const typed = useRule(form, ({ manufacturer }) => manufacturer);
  return <Suggestions options={brandChips(typed)} onPick={(manufacturer) => form.fill({ manufacturer })} />;
}

function ModelChips({ form }: FormOf) {
  const brand = useRule(form, ({ manufacturer }) => manufacturer);
  const typed = useRule(form, ({ model }) => model);
  // A picked model also fills in the kind, but only a blank one: a kind the user has typed stays,
  // and a blank one stays blank when the catalog knows none for this brand and model. The kind is
  // read at the tap, as these chips don't otherwise follow it.
  const pick = (model: string) => {
    const { kind } = form.get();
    form.fill({ model, kind: kind.trim() ? kind : (catalogKindOf(brand, model) ?? kind) });
  };
  return <Suggestions options={modelChips(brand, typed)} onPick={pick} />;
}
