/*
 * Collects an address, a name and a contact, and posts them as a new site. The typed texts pass
 * through `siteBody`, which ties them to the client, then through the change, and the created site
 * is handed to `onCreated`.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears, hasKept } from "@/core/taken";
import type { Site } from "@/model/company/siteBodies";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import { tooShort } from "@/ui/tooShort";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { siteOptions } from "./catalogQueries";
import { type SiteBody, siteBody } from "./siteFormRules";

interface Props {
  /** Whose site it is; none: the company's own. */
  clientId: string | null;
  /**
   * Starting text of the address field; null or absent leaves it empty.
   */
  initialAddress?: string | null;
  onCreated(site: Site): void;
  onCancel(): void;
}

/** Creates the place where a machine is serviced, at the moment a request needs it. */
export function SiteForm({ clientId, initialAddress, onCreated, onCancel }: Props) {
  const form = useForm({ address: initialAddress ?? "", name: "", contactName: "", contactPhone: "" });
  // The key sent with the POST lets a repeat be told from a second site. A new site has no id
  // known beforehand, so it is looked for in the same client's list by comparing its content with
  // the sent body. The "sites" key begins the keys of both the active list and the options.
  const create = useChange({
    send: (body: SiteBody, { key }) => api<Site>(at("sites"), { method: "POST", body, idempotencyKey: key }),
    taken: (body) =>
      appears(
        "site",
        siteOptions(clientId),
        (sites) => sites,
        (site) => hasKept(site, body),
      ),
    refresh: [["sites"]],
    done: onCreated,
    refused: ["Не получилось", "Объект не сохранён"],
    fields: ["address", "name", "contactName", "contactPhone"],
  });
  // Only the address is required here, because a blank name is filled from it.
  return (
    <Form
      of={form}
      body={(typed) => siteBody(typed, clientId)}
      lacks={({ address }) => [tooShort(address, 3, "адрес")]}
      change={create}
      save="Сохранить объект"
      cancel={onCancel}
    >
      <FormField of={form} name="address" label="Адрес" placeholder="Город, улица, участок" />
      <FormField
        of={form}
        name="name"
        label="Название (если есть)"
        placeholder="Карьер-7"
        hint="Пусто — объект назовётся по адресу"
      />
      <FormField of={form} name="contactName" label="Контакт на объекте" placeholder="Мастер участка Лугин" />
      <FormField
        of={form}
        name="contactPhone"
        label="Телефон для связи"
        placeholder="+7 900 123-45-67"
        keyboardType="phone-pad"
      />
    </Form>
  );
}
