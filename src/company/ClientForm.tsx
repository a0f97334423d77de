/*
 * A form that creates a client and hands the saved one to its caller. `useForm` holds the typed
 * texts; the kind and the tax number are read from it as rules, which set the labels, show the КПП
 * field and feed the duplicate check. On saving, that check may stop the request, and the notice
 * at the end of the form offers the way on.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears, hasKept } from "@/core/taken";
import type { Client } from "@/model/company/clientBodies";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { CatalogDuplicateNotice } from "./CatalogDuplicateNotice";
import { clientOptions } from "./catalogQueries";
import {
  CLIENT_KIND_CHOICES,
  CLIENT_KIND_TEXTS,
  type ClientBody,
  type ClientTexts,
  clientBody,
  kindOf,
} from "./clientFormRules";
import { useCatalogDuplicateCheck } from "./useCatalogDuplicateCheck";

interface Props {
  /** `FormScreen` where the form fills a screen of its own. */
  holder?: typeof Form;
  /**
   * Called with the saved client, never for an attempt that the duplicate check stopped.
   */
  onCreated(client: Client): void;
  onCancel?(): void;
}

/**
 * Starts as a person, so the КПП field is hidden until the kind becomes LEGAL.
 */
const EMPTY: ClientTexts = { kind: "PERSON", name: "", phone: "", address: "", inn: "", kpp: "" };

/** The one place where clients are created. */
export function ClientForm({ holder: Holder = Form, onCreated, onCancel }: Props) {
  const form = useForm(EMPTY);
  const kind = useRule(form, kindOf);
  const inn = useRule(form, (typed) => typed.inn);
  const texts = CLIENT_KIND_TEXTS[kind];
  const duplicates = useCatalogDuplicateCheck({ kind: "clients", inn }, true);
  const create = useChange({
    send: async (body: ClientBody, { key, user }): Promise<Client | null> => {
      // Asked before anything is sent. A refusal is no error: it returns null, and no client is
      // posted.
      if (!(await duplicates.maySave(key))) return null;
      // The key of this attempt goes along as the idempotency key, the same one that the duplicate
      // check was given.
      return api<Client>(at("clients"), { method: "POST", body, idempotencyKey: key, user });
    },
    // Tells by the list of clients whether the save took effect: a client that holds what was
    // typed has to appear there.
    taken: (body) =>
      appears(
        "client",
        clientOptions(),
        ({ items }) => items,
        (client) => hasKept(client, body),
      ),
    refresh: [["clients"]],
    // Null means the check held the save back, so the form stays open for a decision.
    done: (client) => client && onCreated(client),
    refused: ["Не получилось", "Клиент не сохранён"],
    fields: ["name", "phone", "address", "inn", "kpp"],
  });
  return (
    <Holder of={form} body={clientBody} change={create} save="Сохранить клиента" cancel={onCancel}>
      <FormChoice of={form} name="kind" label="Кто клиент" options={CLIENT_KIND_CHOICES} />
      <FormField of={form} name="name" label={texts.name} placeholder={texts.sample} autoCapitalize="words" />
      <FormField
        of={form}
        name="phone"
        label="Телефон"
        placeholder="+7 900 123-45-67"
        keyboardType="phone-pad"
      />
      <FormField of={form} name="address" label="Адрес" placeholder="Где стоит техника" />
      <FormField of={form} name="inn" label={texts.inn} hint={texts.innHint} keyboardType="number-pad" />
      {kind === "LEGAL" && (
        <FormField of={form} name="kpp" label="КПП" hint="9 цифр" keyboardType="number-pad" />
      )}
      <CatalogDuplicateNotice check={duplicates} kind="clients" />
    </Holder>
  );
}
