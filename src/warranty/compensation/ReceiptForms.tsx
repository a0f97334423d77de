/*
 * Books what has come of a compensation: one form for money or hours, another for a part that goes
 * into stock. Both start from receiptTexts, share the fields for quantity, day and reference, and
 * send through useCompensationChange. The part form adds an article and a warehouse, and its body
 * has no action, which is how the sending code tells the two apart.
 */
import { useQuery } from "@tanstack/react-query";
import { Text } from "react-native";
import { todayIso } from "@/model/staff/credentials";
import { compensationUnit } from "@/model/warranty/claimRules";
import { warehouses } from "@/stock/queries";
import { Choice } from "@/ui/Choice";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { IsoDayField } from "@/ui/IsoDayField";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import {
  type FollowedCompensation,
  partReceiptBody,
  type ReceiptTyped,
  receiptLacks,
  receiptTexts,
  receiveBody,
  receivedError,
} from "./fulfilmentRules";
import { type CompensationFormProps, useCompensationChange } from "./useCompensationChange";

/** Money or hours have come. */
export function ReceiptForm({ claim, item, close }: CompensationFormProps) {
  // The quantity starts as all that remains, such as "2,5" for 2.5, or as "1" when no remainder is
  // known. The day starts as today.
  const form = useForm(receiptTexts(item, todayIso()));
  const change = useCompensationChange(claim, item, close);
  return (
    <Form
      of={form}
      body={receiveBody}
      lacks={receiptLacks}
      change={change}
      save="Сохранить возмещение"
      cancel={close}
    >
      <ReceivedFields of={form} item={item} />
    </Form>
  );
}

/** A part has come, and goes into one of the company's warehouses. */
export function PartReceiptForm({ claim, item, close }: CompensationFormProps) {
  const { text } = useTheme();
  const form = useForm(receiptTexts(item, todayIso()));
  // While the list is loading or has failed, data is an empty array. The form then has no
  // warehouse, names it as lacking and shows a caption instead of the choice.
  const { data = [], isError } = useQuery(warehouses());
  const active = data.filter(({ isActive }) => isActive);
  const wanted = useRule(form, ({ warehouseId }) => warehouseId);
  // The form may start with the warehouse of the last receipt. If that one is no longer active,
  // the first active one takes its place without being written to the form. That is why the body
  // gets warehouse?.id and not the typed warehouseId.
  const warehouse = active.find(({ id }) => id === wanted) ?? active[0];
  const change = useCompensationChange(claim, item, close);
  return (
    <Form
      of={form}
      body={(typed) => partReceiptBody(typed, item, warehouse?.id)}
      lacks={(typed) => [!warehouse && "склад", !typed.article.trim() && "артикул", ...receiptLacks(typed)]}
      change={change}
      save="Сохранить возмещение"
      cancel={close}
    >
      {warehouse ? (
        <Choice
          label="Склад"
          value={warehouse.id}
          options={active.map(({ id, name }) => ({ value: id, label: name }))}
          onChange={(warehouseId) => form.fill({ warehouseId })}
        />
      ) : (
        <Text style={text.caption}>
          {`Выберите действующий склад. ${isError ? "Не удалось загрузить список." : ""}`}
        </Text>
      )}
      <FormField of={form} name="article" label="Артикул" maxLength={100} />
      <ReceivedFields of={form} item={item} />
    </Form>
  );
}

interface FieldsProps {
  of: FormStore<keyof ReceiptTyped>;
  item: FollowedCompensation;
}

/**
 * The kind of the item sets the limit for the quantity: up to 1,000,000 for parts, and up to
 * 99,999,999 with at most two decimals for money or hours.
 */
const ReceivedFields = ({ of: form, item }: FieldsProps) => (
  <>
    <FormField
      of={form}
      name="quantity"
      label={`Получено, ${compensationUnit(item)}`}
      keyboardType="decimal-pad"
      error={({ quantity }) => receivedError(item, quantity)}
    />
    <IsoDayField of={form} name="receivedOn" label="Дата получения" placeholder="ГГГГ-ММ-ДД" />
    <FormField of={form} name="reference" label="Подтверждение" maxLength={200} />
  </>
);
