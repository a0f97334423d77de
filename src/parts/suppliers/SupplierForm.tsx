/*
 * Collects the details of a new supplier and posts them. `supplierBody` turns the typed texts into
 * the request body, and `useChange` sends it and reports back. The texts live in a store given by
 * the caller, so this form has to clear them itself after a success.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears, hasKept } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { SupplierContact } from "@/model/parts/priceRecords";
import type { SupplierContactInput } from "@/model/parts/sellerBodies";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { useChange } from "@/ui/useChange";
import { supplierContacts } from "../queries";
import { NO_SUPPLIER, type SupplierTexts, supplierBody } from "./supplierRules";

interface Props {
  /**
   * The keys are those of `NO_SUPPLIER`; the fields below, the body and the reset rely on the same
   * names.
   */
  form: FormStore<keyof SupplierTexts>;
  close(): void;
}

export function SupplierForm({ form, close }: Props) {
  const add = useChange<SupplierContactInput, SupplierContact>({
    // The key travels with the request so that a repeated send can be told from a second, separate
    // supplier.
    send: (body, { key }) =>
      api<SupplierContact>(at("supplier-contacts"), { method: "POST", body, idempotencyKey: key }),
    taken: (body) =>
      appears(
        "supplier",
        supplierContacts(),
        (all) => all,
        (contact) => hasKept(contact, { ...body, email: body.email?.toLowerCase() }),
      ),
    refresh: [["supplier-contacts"]],
    refused: ["Не сохранено", "Повторите"],
    fields: Object.keys(NO_SUPPLIER),
    // The name is taken from the contact in the server's answer. The store is blanked before
    // closing, or the next opening would show the supplier just added. The dialog is not waited
    // for.
    done: ({ name }) => {
      void tell("Добавлен", `${name} — в «Моих поставщиках»`);
      form.fill(NO_SUPPLIER);
      close();
    },
  });
  return (
    <Form of={form} body={supplierBody} change={add} save="Сохранить" cancel={close}>
      <FormField of={form} name="name" label="Название" placeholder="Гидравлика-Сервис" />
      <FormField of={form} name="city" label="Город" placeholder="Тверь" />
      <FormField
        of={form}
        name="brands"
        label="Марки через запятую"
        placeholder="Komatsu, Hitachi"
        hint="Пусто — любые"
      />
      <FormField of={form} name="contactName" label="Контактное лицо" placeholder="Степан, отдел продаж" />
      <FormField
        of={form}
        name="phone"
        label="Телефон"
        placeholder="+7 900 000-00-00"
        keyboardType="phone-pad"
      />
      <FormField
        of={form}
        name="email"
        label="Почта — на неё уйдёт ссылка"
        placeholder="zakaz@example.com"
        keyboardType="email-address"
        autoCapitalize="none"
      />
    </Form>
  );
}
