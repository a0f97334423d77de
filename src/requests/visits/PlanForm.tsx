/*
 * Draws one form for three jobs: planning a new visit, moving an existing one, and, with
 * prepareOnly, changing just its materials. Typed texts live in the form store, while picked
 * photos and checklist items live in separate state, and the free windows come from a search.
 * planBody and planLacks put these together with the revision or the windows: the first makes the
 * request body, the second names what is still missing. Any change of engineer, date or length
 * drops the windows found so far, because a chosen window is only valid for the search that gave
 * it.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { appears } from "@/core/taken";
import type { FollowUpWindow } from "@/model/requests/followUpVisits";
import { dateTimeError, zoneHint } from "@/model/time/dateInput";
import { Choice } from "@/ui/Choice";
import { DateField } from "@/ui/DateField";
import { Failure } from "@/ui/Failure";
import { Form } from "@/ui/Form";
import { FormChoice } from "@/ui/FormChoice";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useRule } from "@/ui/useRule";
import { PreparationFields } from "./PreparationFields";
import {
  firstChosen,
  firstTexts,
  holdsPlan,
  lengthError,
  type Planned,
  planBody,
  planLacks,
  windowKey,
  windowQuery,
} from "./planRules";
import { freeWindows, VISITS, visitBecomes, visitBoard, type WindowSearch } from "./visitQueries";
import { windowText } from "./visitRules";

interface Props extends Planned {
  requestId: string;
  close(): void;
}

/** Plans a visit, moves it, or changes only what the engineer takes along. */
export function PlanForm({ requestId, close, ...planned }: Props) {
  const { visit, prepareOnly } = planned;
  const form = useForm<string>(firstTexts(planned));
  // Lists and kinds do not fit a form of strings, so they are kept beside it. The initialiser runs
  // once per mount, so a refetched visit does not undo what the user has picked.
  const [chosen, choose] = useState(() => firstChosen(planned));
  // What a colleague changes meanwhile must not be overwritten.
  const [revision] = useState(visit?.edit?.revision);
  // A replacement picked in the list is itself a window, so the form can be saved with it without
  // a search.
  const search = useWindowSearch(requestId, planned.replacement);

  const save = useChange<NonNullable<ReturnType<typeof planBody>>, unknown>({
    // A change is a PATCH on the visit's own path. A new visit has no id yet, so its POST carries
    // an idempotency key by which a repeated request can be recognised as the same one.
    send: (body, { key }) => {
      const base = at("requests", requestId, "follow-up-visits");
      return visit
        ? api(base + at(visit.id), { method: "PATCH", body })
        : api(base, { method: "POST", body, idempotencyKey: key });
    },
    // A moved visit is known by its id and must still exist and hold the plan. For a new one there
    // is no id to look for, so a visit that appears on the board with the same plan stands for it.
    taken: (body) =>
      visit
        ? visitBecomes(requestId, visit, (now) => !!now && holdsPlan(now, body))
        : appears(
            "visit",
            visitBoard(requestId),
            ({ visits }) => visits,
            (now) => holdsPlan(now, body),
          ),
    refresh: [VISITS, ["fleet", "calendar"], ["requests", "stock-custody", requestId]],
    refused: "here",
    done: close,
  });
  return (
    <Form
      of={form}
      body={(typed) => planBody(typed, chosen, planned, search.windows ?? [], revision)}
      lacks={(typed) => planLacks(typed, chosen, planned, search.windows ?? [])}
      change={save}
      save={prepareOnly ? "Сохранить подготовку" : visit ? "Сохранить перенос" : "Назначить выезд"}
      cancel={close}
    >
      {!prepareOnly && <TripFields form={form} planned={planned} search={search} />}
      <PreparationFields form={form} chosen={chosen} choose={choose} planned={planned} />
      {!save.error && <Failure of={[search]} />}
    </Form>
  );
}

type Search = ReturnType<typeof useWindowSearch>;

/** The windows to choose from: that of a found replacement, then those of the last search. */
function useWindowSearch(requestId: string, first: FollowUpWindow | undefined) {
  // Both start values matter: with no search asked, windows is the replacement's one window or
  // undefined; after a search it is that query's data.
  const [given, setGiven] = useState(first);
  const [asked, setAsked] = useState<WindowSearch | null>(null);
  // Counts the searches, so that asking again with the same engineer, date and length still makes
  // a different WindowSearch: the first has press 1, the next press 2.
  const [press, setPress] = useState(1);
  const { data, error, isFetching } = useQuery(freeWindows(requestId, asked));
  // An undefined windows means nothing asked or nothing back yet, and an empty array means a
  // search that found none. The form prints its "no free windows" text only for the empty array.
  return {
    windows: asked ? data : given && [given],
    error,
    busy: isFetching,
    run(query: Omit<WindowSearch, "press">) {
      setAsked({ ...query, press });
      setPress(press + 1);
    },
    // The given window must go too, as it belongs to the replacement engineer and to his time.
    // Clearing only the search would bring it back.
    forget() {
      setAsked(null);
      setGiven(undefined);
    },
  };
}

interface TripProps {
  form: FormStore;
  planned: Planned;
  search: Search;
}

/** Who goes, when and what for. */
function TripFields({ form, planned: { board, visit }, search }: TripProps) {
  const { text } = useTheme();
  const isReadable = useRule(form, (typed) => windowQuery(typed, visit) !== null);
  // A chosen window already fixes the day, so the hint shows only when both are blank: a
  // replacement's window with no date typed gives no warning.
  const lacksDay = useRule(form, ({ from, window }) => !from?.trim() && !window);
  const { windows } = search;
  // Windows are those of one engineer, date and length.
  const forget = () => {
    form.fill({ window: "" });
    search.forget();
  };
  // Reads the store at the moment of the press and checks again that the query can be built. The
  // old choice is cleared before the new search, or the form would keep a window key that the new
  // list may not have.
  const find = () => {
    const query = windowQuery(form.get(), visit);
    if (!query) return;
    form.fill({ window: "" });
    search.run(query);
  };
  return (
    <>
      <Choice
        marked
        label="Инженер выезда"
        value={useRule(form, ({ engineerId }) => engineerId ?? "")}
        options={board.engineers.map(({ id, name }) => ({ value: id, label: name }))}
        onChange={(engineerId) => {
          // Writes the new engineer first; the window chosen for the former one is then dropped
          // along with the search results.
          form.fill({ engineerId });
          forget();
        }}
      />
      <DateField of={form} name="from" label="Искать с даты" onChangeText={forget} />
      <FormField
        of={form}
        name="minutes"
        label="Длительность, минут"
        keyboardType="number-pad"
        error={lengthError}
        onChangeText={forget}
      />
      <Lines of={[lacksDay && { text: "Не хватает: дата поиска", kind: "secondary", tone: "warn" }]} />
      <PrimaryButton
        secondary
        title="Подобрать время выезда"
        busy={search.busy}
        disabled={!isReadable}
        onPress={find}
      />
      {windows && windows.length > 0 && (
        <FormChoice
          marked
          of={form}
          name="window"
          label="Доступное окно"
          options={windows.map((found) => ({ value: windowKey(found), label: windowText(found) }))}
        />
      )}
      {windows?.length === 0 && <Text style={text.secondary}>Свободных окон нет</Text>}
      <FormField of={form} name="purpose" label="Что сделать на выезде" multiline maxLength={500} />
      <DateField
        withTime
        of={form}
        name="due"
        label={`Подтвердить выезд до${zoneHint()}`}
        error={({ due = "" }) => dateTimeError(due)}
      />
      {visit && <FormField of={form} name="reason" label="Причина переноса" maxLength={500} />}
    </>
  );
}
