/*
 * Shows the machines due for maintenance within a chosen number of days and creates requests for
 * them. The horizon picks the query, its rows feed the list and the budget heading, and the
 * selected ids are kept here so that the bar at the bottom can send them together. A row's own
 * button uses the same create change, with one id and a question first. After an answer the sent
 * ids leave the selection and the outcome is told.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { useCan } from "@/core/session";
import { books } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { Choice } from "@/ui/Choice";
import { List } from "@/ui/List";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { type CreateInput, PlanRow } from "./PlanRow";
import {
  type CreatedMaintenance,
  createdFor,
  creationNote,
  type MaintenancePlanRow,
  maintenanceBudget,
  maintenanceItems,
  roundedAmount,
} from "./planRules";

/**
 * Kept as strings, since the value serves as choice value, query key and query parameter alike.
 */
const HORIZONS = ["30", "60", "90"].map((days) => ({ value: days, label: `${days} дней` }));

/**
 * The days are part of the key, so each horizon has its own cached plan and going back to one can
 * show it at once.
 */
const maintenancePlan = (days: string) =>
  read<MaintenancePlanRow[]>(["maintenance-plan", days], at("maintenance-plan"), { query: { days } });

/** Which machines come due for maintenance by their engine hours, and requests for them. */
export function MaintenancePlanScreen() {
  const { colors, text } = useTheme();
  const mayCreate = useCan()("request:create");
  const [days, setDays] = useState("30");
  const [selected, select] = useState<readonly string[]>([]);
  const plan = useQuery(maintenancePlan(days));
  const create = useChange({
    // The bar passes no question, so its batch goes out directly; a single row brings its own and
    // is confirmed first.
    ask: ({ question }: CreateInput) => question ?? false,
    send: ({ ids }, { key }) =>
      api<CreatedMaintenance>(at("maintenance-plan", "requests"), {
        method: "POST",
        body: { items: maintenanceItems(plan.data ?? [], ids) },
        idempotencyKey: key,
      }),
    // After a lost answer the plan is compared with its earlier state: the creation counts as done
    // once each sent machine has an open request that it lacked before.
    taken: ({ ids }) =>
      books("requests", maintenancePlan(days), (now, before) => createdFor(ids, now, before)),
    refresh: [["requests"]],
    refused: ["Не получилось", "Проверьте связь"],
    // Takes every sent id out of the selection, also those the server skipped; the note gives the
    // reasons for these.
    done: (answer, { ids }) => {
      // Others may have been chosen before the answer came.
      select((now) => now.filter((id) => !ids.includes(id)));
      tell(...creationNote(answer));
    },
  });
  // Adds the id at the end, or takes it out if it is already there, so an id never appears twice.
  const toggle = (id: string) =>
    select(selected.includes(id) ? selected.filter((other) => other !== id) : [...selected, id]);
  return (
    <View style={styles.screen}>
      <List
        data={plan.data ?? []}
        keyExtractor={({ equipment }) => equipment.id}
        renderItem={({ item }) => (
          <PlanRow
            row={item}
            mayCreate={mayCreate}
            isSelected={selected.includes(item.equipment.id)}
            toggle={toggle}
            create={create}
          />
        )}
        ListHeaderComponent={
          <>
            <Text style={text.secondary}>
              Когда машины дойдут до ТО по моточасам — по наработке в сутки из показаний в заявках; где
              показаний мало — по одной смене.
            </Text>
            <Choice
              filters
              spoken="Срок плана"
              value={days}
              options={HORIZONS}
              onChange={(horizon) => {
                setDays(horizon);
                // Another horizon is another list. A machine kept from the old one could be out of
                // sight yet still counted on the button, while maintenanceItems would drop it from
                // what is sent.
                select([]);
              }}
            />
            {!!plan.data?.length && <Budget rows={plan.data} />}
          </>
        }
        ListEmptyComponent={
          <Loaded of={plan} wait={<Spinner />} missing="Нет связи — план загрузится, когда появится сеть.">
            {() => <Text style={text.secondary}>{`За ${days} дней ни одна машина не подойдёт к ТО.`}</Text>}
          </Loaded>
        }
        refresh={[plan]}
      />
      {mayCreate && selected.length > 0 && (
        <View style={[styles.bar, { backgroundColor: colors.void, borderTopColor: colors.iron }]}>
          <PrimaryButton
            title={`Создать заявки на ТО · ${selected.length}`}
            busy={create.busy}
            onPress={() => create.run({ ids: selected })}
          />
        </View>
      )}
    </View>
  );
}

function Budget({ rows }: { rows: readonly MaintenancePlanRow[] }) {
  const { text } = useTheme();
  // Machines without an expected cost are counted but add nothing to the sum: costs of 1000000
  // kopecks and null give a count of 2 and a total of 10000 roubles.
  const { count, total } = maintenanceBudget(rows);
  return (
    <View>
      <Text role="heading" style={text.heading}>{`${count} ТО · ~${roundedAmount(total)}`}</Text>
      <Text style={text.caption}>ожидаемые расходы без НДС — медиана прошлых ТО</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  bar: { padding: spacing.lg, borderTopWidth: StyleSheet.hairlineWidth },
});
