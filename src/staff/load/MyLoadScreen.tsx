/*
 * Shows an engineer's own days as cards, for the period chosen with the week buttons. The chosen
 * `from` selects the query, and the same value goes to each card, where a saved change is looked
 * up under it. Pulling down reloads the days.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useOneOpen } from "@/ui/useOneOpen";
import { DEFAULT_WORK_HOURS_PER_DAY, hoursNumber } from "../dayLoad";
import { WeekButtons } from "../WeekButtons";
import { DayCard } from "./DayCard";
import { ownDays } from "./loadQueries";

/** How full an engineer's own days are, and his way to change them. */
export function MyLoadScreen() {
  const { text } = useTheme();
  // Null until a week is chosen; the first request then names no start.
  const [from, setFrom] = useState<string | null>(null);
  // Editors are told apart by date, and opening one closes another.
  const editor = useOneOpen();
  const load = useQuery(ownDays(from));
  // The default stands in until the answer brings the user's own normal hours.
  const usual = hoursNumber(load.data?.workHoursPerDay ?? DEFAULT_WORK_HOURS_PER_DAY);
  return (
    <Screen refresh={[load]}>
      <Text style={text.secondary}>
        {`Заявки по сроку и работа вне КАЛВОР по дням. «7 / 8 ч» — занято из рабочих часов дня, «≈» — есть заявки без длительности (по 2 ч). Обычно ${usual} ч в день.`}
      </Text>
      <WeekButtons first={load.data?.days[0]?.date} show={setFrom} />
      <Loaded of={load} wait={<Spinner />} failed="Не удалось загрузить. Потяните вниз, чтобы повторить">
        {({ days }) =>
          days.map((day) => (
            <DayCard
              key={day.date}
              day={day}
              from={from}
              usual={usual}
              isOpen={editor.isOpen(day.date)}
              toggle={() => editor.toggle(day.date)}
              close={() => editor.closeOne(day.date)}
            />
          ))
        }
      </Loaded>
    </Screen>
  );
}
