/*
 * Shows on which days of the current or previous month the machines or operators worked, one card
 * for each. The chosen month decides what is read; the chosen view only decides which half of the
 * answer becomes rows, so switching it needs no new reading. Both choices stand outside `Loaded`,
 * so they do not depend on the answer.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { monthName } from "@/model/time/months";
import { monthBack } from "@/staff/work/workRules";
import { Choice } from "@/ui/Choice";
import { List } from "@/ui/List";
import { Loaded } from "@/ui/Loaded";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { defaultFleetMonthOffset } from "../indicators/reportRules";
import { LoadCard } from "./LoadCard";
import type { ShiftLoadMonth } from "./loadRecords";
import { machineRow, operatorRow } from "./loadRules";

/**
 * The month is in the key as well as in the query, so the answers for two months are kept apart.
 */
const shiftLoad = (month: string) =>
  read<ShiftLoadMonth>(["shifts", "load", month], at("shifts", "load"), { query: { month } });

const VIEWS = [
  { value: "machines", label: "Машины" },
  { value: "operators", label: "Машинисты" },
] as const;
type View = (typeof VIEWS)[number]["value"];

const VIEW_TEXTS = {
  machines: {
    legend: "Зелёный — смена, красный — машина стояла. Часы по дням и Excel — в вебе, «Загрузка».",
    empty: "Машин в парке нет.",
  },
  operators: { legend: "Зелёный — смена, голубой — отпуск или больничный.", empty: "Машинистов нет." },
};

/** Which machines and operators worked on which days of a month. */
export function FleetLoadScreen() {
  const { text } = useTheme();
  const now = useMinute();
  // The opening month is worked out once, on the first render; later ticks of the clock do not
  // override what the user chose. The offset counts back from now, so the month it names moves on
  // when a new one begins.
  const [offset, setOffset] = useState<number>(() => defaultFleetMonthOffset());
  const [view, setView] = useState<View>("machines");
  const load = useQuery(shiftLoad(monthBack(now, offset)));
  const months = [1, 0].map((value) => ({ value, label: monthName(monthBack(now, value)) }));
  const { legend, empty } = VIEW_TEXTS[view];
  // On the 10th of the current month `past` is 10, today included. For the month before,
  // `undefined` lets the default of `loadRows` count all its days. Rows are also empty before the
  // data arrive, which is why the text for an empty list waits inside `Loaded`.
  const rows = load.data ? loadRows(load.data, view, offset === 0 ? now.getDate() : undefined) : [];
  return (
    <List
      data={rows}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <LoadCard row={item} />}
      ListHeaderComponent={
        <>
          <Choice<number> filters spoken="Месяц" value={offset} options={months} onChange={setOffset} />
          <Choice<View> filters spoken="Что показать" value={view} options={VIEWS} onChange={setView} />
          <Loaded
            of={load}
            wait={<Spinner />}
            failed="Не удалось загрузить — проверьте связь и потяните вниз"
          >
            {() => (
              <>
                <Text style={text.caption}>{legend}</Text>
                {rows.length === 0 && <Text style={text.secondary}>{empty}</Text>}
              </>
            )}
          </Loaded>
        </>
      }
      refresh={[load]}
    />
  );
}

/** Of a month that is over all days are past. */
const loadRows = (month: ShiftLoadMonth, view: View, past = month.days.length) =>
  view === "machines"
    ? month.machines.map(machineRow(month, past))
    : month.operators.map(operatorRow(month, past));
