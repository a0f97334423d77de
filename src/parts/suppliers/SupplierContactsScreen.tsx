/*
 * Lists the company's supplier contacts and lets a permitted user add one. The screen owns the
 * query, the form's store and the flag that opens the form, and hands cards and form what they
 * need. Both of them refresh the contacts by query key after a change, so nothing is passed back
 * up except the request to close.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { useCan } from "@/core/session";
import { Group } from "@/ui/Group";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useForm } from "@/ui/useForm";
import { supplierContacts } from "../queries";
import { SupplierCard } from "./SupplierCard";
import { SupplierForm } from "./SupplierForm";
import { NO_SUPPLIER } from "./supplierRules";

/** The buyer's own suppliers, who need not be on the platform. */
export function SupplierContactsScreen() {
  const { text } = useTheme();
  // One permission governs both the removal on each card and the adding below.
  const mayChange = useCan()("stock:write");
  // Used twice: `Screen` takes it for refreshing, `Loaded` for the waiting, failed and empty
  // states.
  const contacts = useQuery(supplierContacts());
  // What was typed outlasts the form.
  const form = useForm(NO_SUPPLIER);
  // Swaps the button for the form and silences the empty-list sentence meanwhile. Closing unmounts
  // `SupplierForm`, but the store above stays with the screen: a cancelled entry is still there on
  // reopening, and a successful one has been blanked by the form.
  const [isAdding, setAdding] = useState(false);
  return (
    <Screen refresh={[contacts]}>
      <Text style={text.body}>
        Магазины и продавцы, у которых вы берёте запчасти, но которых нет в КАЛВОР. Отметьте их в «Запрос цен»
        — каждому уйдёт ссылка, ответить можно без регистрации. Заказ у них — напрямую, без комиссии.
      </Text>
      <Loaded
        of={contacts}
        wait={<Spinner />}
        failed="Не удалось загрузить. Проверьте связь"
        retry="Повторить"
        empty={isAdding ? null : "Своих поставщиков пока нет."}
      >
        {(all) =>
          all.map((contact) => <SupplierCard key={contact.id} contact={contact} mayRemove={mayChange} />)
        }
      </Loaded>
      {mayChange && (
        <Group gap="lg">
          {isAdding ? (
            <SupplierForm form={form} close={() => setAdding(false)} />
          ) : (
            <PrimaryButton title="Добавить поставщика" onPress={() => setAdding(true)} />
          )}
        </Group>
      )}
    </Screen>
  );
}
