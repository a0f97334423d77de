/*
 * Lists a week of the fleet's shifts under their totals and filter chips. The week is loaded as
 * one list and filtered on the phone, so choosing a chip changes the cards without a new request,
 * while the totals go on describing the answer as a whole.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import type { ShiftList } from "@/model/operator/shiftReports";
import { dots, plural } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { phoneDay } from "@/model/time/phoneDay";
import { Chips } from "@/ui/Chips";
import { Lines } from "@/ui/Lines";
import { List } from "@/ui/List";
import { Loaded } from "@/ui/Loaded";
import { Spinner } from "@/ui/Spinner";
import { useOpenedAt } from "@/ui/useOpenedAt";
import { filterShifts, SHIFT_FILTERS, type ShiftFilterKey } from "../shiftFilters";
import { formatShiftHours } from "../shiftTexts";
import { ShiftCard } from "./ShiftCard";
import { weekShifts } from "./shiftQueries";

/**
 * Both ends of the range count as days: the 14th minus six is the 8th, and 8 to 14 makes seven.
 */
const SIX_DAYS = 6 * 86_400_000;

const totalsText = ({ totals: { shifts, work, downtime } }: ShiftList): string =>
  dots(
    `${shifts} ${plural(shifts, "смена", "смены", "смен")}`,
    `работа ${formatShiftHours(work)}`,
    `простои ${formatShiftHours(downtime)}`,
  );

/**
 * Looks at the unfiltered list, which tells a week without shifts from a filter that matches none.
 */
const emptyText = ({ items }: ShiftList): string =>
  items.length === 0
    ? "Смен за неделю нет. Машинист начинает смену в приложении: «Начать смену» на карточке машины."
    : "Таких смен за неделю нет.";

/** The shifts of the last seven days, for those who dispatch the fleet. */
export function ShiftsScreen() {
  const now = useOpenedAt();
  const from = new Date(now.getTime() - SIX_DAYS);
  const [filter, setFilter] = useState<ShiftFilterKey>("all");
  const week = useQuery(weekShifts(phoneDay(from), phoneDay(now)));
  // An empty list stands in until the week has loaded. The text about missing shifts sits inside
  // Loaded, so it doesn't appear for that reason.
  const shown = filterShifts(week.data?.items ?? [], filter);
  // Counted over the loaded week and not over the shown cards, so the numbers stay put when
  // another chip is chosen.
  const options = SHIFT_FILTERS.map(({ key, label }) => ({
    value: key,
    label: dots(label, key !== "all" && String(filterShifts(week.data?.items ?? [], key).length)),
  }));
  return (
    <List
      data={shown}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <ShiftCard shift={item} />}
      refresh={[week]}
      ListHeaderComponent={
        <>
          <Lines
            of={[{ text: `Смены за 7 дней: ${formatDate(from)} — ${formatDate(now)}`, kind: "secondary" }]}
          />
          <Loaded
            of={week}
            wait={<Spinner />}
            failed="Не удалось загрузить — проверьте связь и потяните вниз"
          >
            {(list) => (
              <>
                <Lines of={[totalsText(list)]} />
                <Chips<ShiftFilterKey> label="Смены" value={filter} options={options} onChange={setFilter} />
                {shown.length === 0 && <Lines of={[{ text: emptyText(list), kind: "secondary" }]} />}
              </>
            )}
          </Loaded>
        </>
      }
      ListFooterComponent={
        week.data && (
          <Lines of={[{ text: "Правка, ЭСМ-3, акты и Excel — в вебе, «Рапорты».", kind: "caption" }]} />
        )
      }
    />
  );
}
