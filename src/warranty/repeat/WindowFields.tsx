/*
 * Finds free windows for one person from a given day on and lets the user toggle which of them to
 * offer. useWindowChoice holds the picked windows and the search. The parent form calls it and
 * passes the result down, since its own body needs the windows. A search starts at the press of
 * the button, not while typing, and the list shows only while there is a search. Typing another
 * date forgets both.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { parseDateInput } from "@/model/time/dateInput";
import { WARRANTY_PLAN_LIMITS } from "@/model/warranty/repeatCodes";
import type { WarrantyWindow } from "@/model/warranty/repeatRecords";
import { windowText } from "@/requests/visits/visitRules";
import { DateField } from "@/ui/DateField";
import { Failure } from "@/ui/Failure";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import { type WindowSearch, warrantyWindows } from "./caseQueries";
import { dateError, isSameWindow, offeredWindows } from "./workPlanRules";

interface Props {
  /**
   * Asks for no more than the date field, so the form of a plan and that of a move both fit.
   */
  of: FormStore<"date">;
  planPath: string;
  /**
   * Whoever lets this change must call choice.forget too, or the windows of the previous person
   * stay picked.
   */
  assigneeId: string;
  /** The agreed window, which is no choice. */
  booking?: WarrantyWindow | undefined;
  choice: ReturnType<typeof useWindowChoice>;
}

/** The windows that the customer will choose from, and the search that has found them. */
export function useWindowChoice(first: readonly WarrantyWindow[]) {
  // Read at the first render only: a plan refreshed later doesn't overwrite what the user has
  // picked.
  const [windows, choose] = useState(first);
  const [search, find] = useState<WindowSearch | null>(null);
  /** Windows are those of one person from one day on. */
  const forget = () => {
    // Both go together. If the search stayed, the windows of the old day would still be listed,
    // and the button would repeat the old search instead of starting one from the new day.
    choose([]);
    find(null);
  };
  return { windows, choose, search, find, forget };
}

/** The day from which on free windows are looked for, and those that the customer will choose from. */
export function WindowFields(props: Props) {
  const { of: form, planPath, assigneeId, booking, choice } = props;
  const { windows, choose, search, find, forget } = choice;
  const { text } = useTheme();
  // A date that can't be parsed gives nothing here, and the search button stays disabled.
  const from = useRule(form, ({ date }) => parseDateInput(date));
  const found = useQuery(warrantyWindows(planPath, search));
  const offered = offeredWindows(found.data ?? [], windows, booking);
  return (
    <>
      <DateField
        of={form}
        name="date"
        label="Предложенная дата работ"
        error={dateError}
        onChangeText={forget}
      />
      <PrimaryButton
        secondary
        title="Подобрать свободные окна"
        busy={found.isFetching}
        disabled={!from || !assigneeId}
        onPress={() => {
          // A search that is still there has the same person and day, so it is asked again to get
          // fresh windows; setting an equal one would give React Query no new key to fetch. The
          // promise is left alone because found carries the outcome.
          if (search) void found.refetch();
          else if (from) find({ assigneeId, from });
        }}
      />
      {search && <Failure of={[found]} />}
      {search && found.data?.length === 0 && (
        <Text style={text.secondary}>За две недели свободных окон нет</Text>
      )}
      {search && offered.length > 0 && (
        <Group gap="sm">
          {offered.map((window) => {
            // Compared by isSameWindow and not by identity, since a repeated search can bring the
            // same window as a new object.
            const others = windows.filter((chosen) => !isSameWindow(chosen, window));
            // Chosen if taking it out makes the list shorter. With A and B picked, A leaves one of
            // two, so it is chosen and a press keeps B; C leaves both, so a press adds it as the
            // third. A press can take the list past the limit, and the line below then warns.
            const isChosen = others.length < windows.length;
            return (
              <PrimaryButton
                key={window.startsAt}
                secondary={!isChosen}
                title={`${isChosen ? "Выбрано" : "Выбрать"} · ${windowText(window)}`}
                onPress={() => choose(isChosen ? others : [...windows, window])}
              />
            );
          })}
        </Group>
      )}
      <Lines
        of={[
          windows.length > WARRANTY_PLAN_LIMITS.WINDOWS && {
            text: `Можно выбрать до ${WARRANTY_PLAN_LIMITS.WINDOWS} окон`,
            kind: "secondary",
            tone: "warn",
          },
        ]}
      />
    </>
  );
}
