/*
 * Shows the stock rows of the engineer's vans as one list and lets him ask for more through the
 * same screen. The component owns one text form: while asking is on, each row gets it for its
 * part, and the form below the list adds the note. What is typed there runs through askedParts and
 * refillBody from vanRules to become the request body, which the parent's change sends. The
 * requests made so far stand under the list, also when the rows are empty. Without a van the
 * header shows only the hint about getting one.
 */
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { RefillInput } from "@/model/parts/stockBodies";
import { STOCK_REFILL_STATUS_LABELS, type StockRefill, type VehicleStock } from "@/model/parts/stockRecords";
import { Entries } from "@/ui/Entries";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { List } from "@/ui/List";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { type Change, useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { vehicleStock } from "../queries";
import { useVehicleStock } from "../useVehicleStock";
import { VanRow } from "./VanRow";
import { askedParts, isAskedSo, refillBody, refillLines } from "./vanRules";

const NO_VAN =
  "Склад в машине за вами не закреплён. Диспетчер заводит его в веб-кабинете: «Склад» → «Склады» → «Склад в машине».";
const TAKE_FROM_VAN = "При сдаче работ нажмите «Из машины» — запчасть спишется отсюда при закрытии заявки.";
const SAY_HOW_MUCH = "Укажите, сколько привезти, — пустые строки не попадут в запрос.";

/** What lies in the engineer's van, and his requests to fill it up. */
export function VehicleStockView() {
  const { text } = useTheme();
  const { stock } = useVehicleStock();
  const { data } = stock;
  // Holds the note and the quantities side by side. The rules take every key except note for a
  // part id, so another field that is no quantity would be read as a part.
  const form = useForm<string>({ note: "" });
  const [asking, setAsking] = useState(false);
  // Kept here: who closes the form without an answer still hears that the refill was asked for.
  const send = useChange({
    // The key goes with the request so that a repeated send can be recognised as the same one.
    send: (body: RefillInput, { key }) =>
      api(at("stock", "refills"), { method: "POST", body, idempotencyKey: key }),
    // A refill counts as this one when the warehouse, the note, the number of lines and each
    // part's quantity agree with the body.
    taken: (body) =>
      appears(
        "refill",
        vehicleStock(),
        ({ refills }) => refills,
        (refill) => isAskedSo(refill, body),
      ),
    done: () => {
      // Blanks every field that the form holds, the note included, so that the next request
      // doesn't start with the old quantities.
      form.fill(Object.fromEntries(Object.keys(form.get()).map((name) => [name, ""])));
      setAsking(false);
      tell("Отправлено", "Диспетчер получил запрос на пополнение. Ответ придёт уведомлением");
    },
    refused: ["Не отправлено", "Проверьте связь"],
  });
  // Stands after the hooks: a return above them would change their number between renders.
  if (stock.isLoading) return <Spinner />;
  const vans = data?.warehouses ?? [];
  // With no van the rows stay empty whatever the answer holds, so the header's hint stands alone.
  const rows = data && vans.length > 0 ? data.rows : [];
  const names = vans.map(({ name }) => name).join(", ");
  return (
    <List
      data={rows}
      extraData={asking}
      keyExtractor={({ warehouse, part }) => `${warehouse.id}/${part.id}`}
      renderItem={({ item }) => <VanRow row={item} named={vans.length > 1} form={asking ? form : null} />}
      refresh={[stock]}
      ListHeaderComponent={
        <Loaded of={stock} missing="Не удалось загрузить. Проверьте связь" retry="Повторить">
          {() => (
            <>
              <Text style={text.secondary}>
                {vans.length > 0 ? `${names}. ${asking ? SAY_HOW_MUCH : TAKE_FROM_VAN}` : NO_VAN}
              </Text>
              {vans.length > 0 && rows.length === 0 && (
                <Text style={text.body}>
                  В машине пусто. Попросите диспетчера переместить запчасти со склада.
                </Text>
              )}
            </>
          )}
        </Loaded>
      }
      ListFooterComponent={
        data && vans.length > 0 ? (
          <>
            {rows.length > 0 && !asking && (
              <PrimaryButton title="Попросить пополнить" onPress={() => setAsking(true)} />
            )}
            {asking && <AskForRefill of={form} van={data} send={send} close={() => setAsking(false)} />}
            <Refills of={data.refills} />
          </>
        ) : undefined
      }
      contentContainerStyle={styles.content}
    />
  );
}

interface AskProps {
  of: FormStore;
  /**
   * The whole stock answer, not one van: refillBody takes the first of its warehouses.
   */
  van: VehicleStock;
  send: Change<RefillInput>;
  close(): void;
}

/**
 * Keeps no state of its own. Cancelling only hides it, so the typed quantities are there when the
 * form is opened again.
 */
function AskForRefill({ of: form, van, send, close }: AskProps) {
  // Counts the quantities above zero: "2" for one part and "0" for another give 1.
  const count = useRule(form, (typed) => askedParts(typed).length);
  // Stricter than the count: one quantity that can't be read disables the button even when other
  // parts are filled in properly.
  const ready = useRule(form, (typed) => refillBody(typed, van) !== null);
  return (
    <>
      <FormField
        of={form}
        name="note"
        label="Комментарий диспетчеру"
        placeholder="Комментарий: на неделю ТО, к четвергу"
      />
      <PrimaryButton
        title={count > 0 ? `Отправить диспетчеру (${count})` : "Отправить диспетчеру"}
        disabled={!ready}
        busy={send.busy}
        onPress={() => {
          // Built anew from what the form holds at the press; null means there is nothing that can
          // be sent.
          const body = refillBody(form.get(), van);
          if (body) send.run(body);
        }}
      />
      <Lines of={[{ text: "Отмена", press: close }]} />
    </>
  );
}

function Refills({ of: refills }: { of: readonly StockRefill[] }) {
  const { text } = useTheme();
  if (refills.length === 0) return null;
  return (
    <View style={styles.refills}>
      <Text role="heading" style={text.label}>
        Запросы на пополнение
      </Text>
      <Entries of={refills}>
        {(refill) => <Lines of={refillLines(refill, STOCK_REFILL_STATUS_LABELS[refill.status])} />}
      </Entries>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1 },
  refills: { gap: spacing.lg, paddingTop: spacing.sm },
});
