/*
 * Runs the credential form in one of three modes chosen by the route: a kind alone adds a record,
 * `renewalOfId` adds one linked to its predecessor, and `editId` patches a refused renewal. Number
 * and term live in the form, while brand, title and photo are React state; `body` joins the two
 * through `credentialFields`, which yields nothing until all is complete. The joined input then
 * goes to `save`, whose `send` and `taken` must agree on where the record is kept. On success the
 * temporary photo is removed, a message is shown and the screen is left.
 */
import { Stack, useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { appears, books, hasKept } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { DocumentPhoto } from "@/media/DocumentPhoto";
import { removeTemporary } from "@/media/removeTemporary";
import type { PickedPhoto } from "@/media/takePhoto";
import { BRANDS } from "@/model/equipment/brands";
import {
  CREDENTIAL_KINDS,
  type CredentialKind,
  isVerifiedKind,
  PERMIT_SUGGESTIONS,
} from "@/model/staff/credentials";
import { readDay } from "@/model/time/dateInput";
import { DateField } from "@/ui/DateField";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Refusal } from "@/ui/Refusal";
import { TagField } from "@/ui/TagField";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useLeave } from "@/ui/useLeave";
import { CREDENTIAL_KEYS, companyCredentials, engineerProfile } from "./credentialQueries";
import type { Credential } from "./credentialRecords";
import { credentialFields, credentialLacks, credentialTexts, isCompanyKind } from "./credentialRules";

/**
 * Route parameters are plain strings, so an absent or unknown kind is read as PERMIT instead of
 * reaching the rules below.
 */
const kindOf = (name: string | undefined): CredentialKind =>
  CREDENTIAL_KINDS.find((known) => known === name) ?? "PERMIT";

/**
 * What one saving works with. `send` and `taken` both read the values from here and not from the
 * state, which may have changed meanwhile.
 */
interface CredentialInput {
  fields: NonNullable<ReturnType<typeof credentialFields>>;
  photo: PickedPhoto | null;
}

/** Adds a credential, renews an attestation, or corrects a renewal that was refused. */
export function EngineerCredentialScreen() {
  const { text } = useTheme();
  const leave = useLeave();
  const params = useLocalSearchParams<{
    kind?: string;
    renewalOfId?: string;
    editId?: string;
    initialBrand?: string;
    initialTitle?: string;
  }>();
  const { renewalOfId, editId, initialBrand = "", initialTitle = "" } = params;
  const kind = kindOf(params.kind);
  const isVerified = isVerifiedKind(kind);
  // A correction counts as a renewal too: it gets the same texts and shows a known brand as fixed
  // text.
  const isRenewal = !!renewalOfId || !!editId;
  const texts = credentialTexts(kind, isRenewal);
  // The route's values only seed the state on the first render; later edits are not overwritten by
  // them.
  const [brand, setBrand] = useState(initialBrand);
  const [title, setTitle] = useState(initialTitle);
  const [photo, setPhoto] = useState<PickedPhoto | null>(null);
  // Given to both `credentialLacks` and `credentialFields`, so the list of what is missing and the
  // decision to send rest on the same values.
  const given = { kind, brand, title, hasPhoto: !!photo };
  const form = useForm({ number: "", validUntil: "" });
  const save = useChange({
    send: async ({ fields, photo: scan }: CredentialInput, { key }) => {
      // A correction does not send the link to the predecessor, as the patched record already has
      // it.
      const body = await formOf(
        { kind, renewalOfId: editId ? null : renewalOfId, ...fields },
        { file: scan && photoPart(scan, "document") },
      );
      // The company's endpoint is used only for adding. A correction goes to the engineer's own
      // record whatever the kind.
      const own = editId ? at("me", "credentials", editId) : at("me", "credentials");
      return api<Credential>(isCompanyKind(kind) && !editId ? at("company", "credentials") : own, {
        method: editId ? "PATCH" : "POST",
        form: body,
        idempotencyKey: key,
      });
    },
    taken: ({ fields }) => {
      // A correction must also have left REJECTED. If only the photo was changed, the refused
      // record already holds the same texts and would pass for the saved one.
      const isIt = (one: Credential) => hasKept(one, { kind, renewalOfId, ...fields });
      // Another photo does not show.
      if (editId)
        return books(`credential ${editId}`, engineerProfile(), ({ credentials }) =>
          credentials.find((one) => one.id === editId && one.status !== "REJECTED" && isIt(one)),
        );
      // Searches where `send` put the record: the company's list for a company kind, the
      // engineer's profile for the rest. The name keeps a renewal of one credential apart from a
      // plain addition of the same kind.
      const name = renewalOfId ? `renewal of ${renewalOfId}` : kind;
      return isCompanyKind(kind)
        ? appears(name, companyCredentials(), (all) => all, isIt)
        : appears(name, engineerProfile(), ({ credentials }) => credentials, isIt);
    },
    refresh: CREDENTIAL_KEYS,
    fields: ["brand", "title", "number", "validUntil", "file"],
    refused: ["Не сохранено", "Проверьте связь"],
    done: (saved) => {
      // Not awaited, so the message and the way back do not depend on the removal. There may be no
      // photo at all, as with a permit.
      void removeTemporary(photo?.uri);
      // Anything but PENDING, a missing answer included, is told as simply saved.
      if (saved?.status === "PENDING") tell("Отправлено на проверку", "Решение придёт уведомлением");
      else tell("Сохранено", "Допуск добавлен");
      leave();
    },
  });
  return (
    <FormScreen
      of={form}
      body={(typed) => {
        // Null while a required part is missing or the day cannot be read, as with 31.02.2027; the
        // photo is added only to complete fields.
        const fields = credentialFields(typed, given);
        return fields && { fields, photo };
      }}
      lacks={() => credentialLacks(given)}
      change={save}
      save={isVerified ? "Отправить на проверку" : "Сохранить"}
    >
      <Stack.Screen options={{ title: texts.screen }} />
      <Text role="heading" style={text.heading}>
        {texts.heading}
      </Text>
      {isRenewal && initialBrand ? (
        <Text style={text.body}>{`Марка · ${initialBrand}`}</Text>
      ) : (
        isVerified && (
          <OneTag
            sending={save.busy}
            label="Марка"
            value={brand}
            onChange={setBrand}
            suggestions={BRANDS}
            placeholder="ЧТЗ, Komatsu…"
          />
        )
      )}
      <Refusal of="brand" />
      <OneTag
        sending={save.busy}
        label={texts.title}
        value={title}
        onChange={setTitle}
        suggestions={isVerified ? [] : PERMIT_SUGGESTIONS}
      />
      <Refusal of="title" />
      <FormField of={form} name="number" label="Номер документа" />
      <DateField
        of={form}
        name="validUntil"
        label="Действует до (пусто — бессрочно)"
        placeholder="31.12.2027"
        error={({ validUntil }) => (readDay(validUntil) === undefined ? "Формат: 31.12.2027" : undefined)}
      />
      <DocumentPhoto label={texts.photo} photo={photo} onPhoto={setPhoto} />
      <Refusal of="file" />
    </FormScreen>
  );
}

interface OneTagProps {
  sending: boolean;
  label: string;
  value: string;
  onChange(value: string): void;
  suggestions: readonly string[];
  placeholder?: string;
}

/** One text, typed or picked from a dictionary. */
function OneTag({ value, onChange, ...field }: OneTagProps) {
  // The tag field works on a list, the form on one text. With "ЧТЗ" held and "Komatsu" chosen the
  // list is ["ЧТЗ", "Komatsu"], and the last one is kept; an emptied list becomes "".
  return (
    <TagField
      {...field}
      values={value ? [value] : []}
      // One more than it holds, so that a new choice takes the old one's place.
      max={2}
      onChange={(values) => onChange(values.at(-1) ?? "")}
    />
  );
}
