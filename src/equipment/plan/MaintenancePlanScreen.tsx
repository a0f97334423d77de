import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { useCan } from "@/core/session";
import { tell } from "@/device/dialogs";
import { Choice } from "@/ui/Choice";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { PlanRow } from "./PlanRow";
import {
  type CreatedMaintenance,
  creationNote,
  type MaintenancePlanRow,
  maintenanceBudget,
  maintenanceItems,
  roundedAmount,
} from "./planRules";

const HORIZONS = ["30", "60", "90"].map((days) => ({ value: days, label: `${days} дней` }));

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
    send: (ids: readonly string[]) =>
      api<CreatedMaintenance>(at("maintenance-plan", "requests"), {
        method: "POST",
        body: { items: maintenanceItems(plan.data ?? [], ids) },
      }),
    refresh: { keys: [["maintenance-plan"], ["requests"]], after: "success" },
    refused: ["Не получилось", "Проверьте связь"],
    done: (answer) => {
      select([]);
      tell(...creationNote(answer));
    },
  });
  const toggle = (id: string) =>
    select(selected.includes(id) ? selected.filter((other) => other !== id) : [...selected, id]);
  return (
    <View style={styles.screen}>
      <Screen refresh={[plan]}>
        <Text style={text.secondary}>
          Когда машины дойдут до ТО по моточасам — по наработке в сутки из показаний в заявках; где показаний
          мало — по одной смене.
        </Text>
        <Choice
          value={days}
          options={HORIZONS}
          onChange={(horizon) => {
            setDays(horizon);
            select([]);
          }}
        />
        <Loaded
          of={plan}
          wait={<Spinner />}
          failed={plan.data ? undefined : "Нет связи — план загрузится, когда появится сеть."}
          empty={`За ${days} дней ни одна машина не подойдёт к ТО.`}
        >
          {(rows) => (
            <>
              <Budget rows={rows} />
              {rows.map((row) => (
                <PlanRow
                  key={row.equipment.id}
                  row={row}
                  mayCreate={mayCreate}
                  isSelected={selected.includes(row.equipment.id)}
                  toggle={toggle}
                  create={create}
                />
              ))}
            </>
          )}
        </Loaded>
      </Screen>
      {mayCreate && selected.length > 0 && (
        <View style={[styles.bar, { backgroundColor: colors.void, borderTopColor: colors.iron }]}>
          <PrimaryButton
            title={`Создать заявки на ТО · ${selected.length}`}
            busy={create.busy}
            onPress={() => create.run(selected)}
          />
        </View>
      )}
    </View>
  );
}

function Budget({ rows }: { rows: readonly MaintenancePlanRow[] }) {
  const { text } = useTheme();
  const { count, total } = maintenanceBudget(rows);
  return (
    <View style={styles.budget}>
      <Text role="heading" style={text.heading}>{`${count} ТО · ~${roundedAmount(total)}`}</Text>
      <Text style={text.caption}>ожидаемые расходы без НДС — медиана прошлых ТО</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  bar: { paddingHorizontal: spacing.lg, paddingBottom: spacing.lg, borderTopWidth: StyleSheet.hairlineWidth },
  budget: { marginTop: spacing.lg },
});
