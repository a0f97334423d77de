/*
 * Lists exchange requests for contractors, filtered by a scope chosen at the top. The scope lives
 * in local state and selects the feed query, whose items become cards that open the listing's own
 * screen. Availability settings and the company's rating sit in the header, so they remain visible
 * when the feed is empty.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { Choice } from "@/ui/Choice";
import { List } from "@/ui/List";
import { Loaded } from "@/ui/Loaded";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { ExchangeAvailabilitySettings } from "../availability/ExchangeAvailabilitySettings";
import { PriorityWindowLog } from "../priority/PriorityWindowLog";
import { exchangeFeed, type FeedScope } from "../queries";
import { MyRating } from "../reviews/MyRating";
import { ListingCard } from "./ListingCard";

/**
 * Serves both as the options of the filter and as the source of the text for an empty feed, so a
 * new scope needs its `empty` wording here as well.
 */
const SCOPES: { value: FeedScope; label: string; empty: string }[] = [
  { value: "open", label: "Открытые", empty: "Открытых заявок сейчас нет" },
  { value: "mine", label: "Мои отклики", empty: "Вы ещё не откликались на заявки" },
  { value: "priority", label: "Приоритетные", empty: "Приоритетных заявок сейчас нет" },
];

/** What contractors find to do for other companies. */
export function ExchangeScreen() {
  const { text } = useTheme();
  // One time is shared by all the cards, so their remaining times are counted from the same moment
  // and renew together.
  const now = useMinute();
  const [scope, setScope] = useState<FeedScope>("open");
  // Changing the scope changes the query, and with it the data, the empty text and the refresh
  // target, which all read this one `feed`.
  const feed = useQuery(exchangeFeed(scope));
  // The list is also empty while the feed is loading or has failed, because missing data becomes
  // an empty array. That is why the empty component goes through `Loaded`: the "nothing here" text
  // may appear only after an answer has arrived. The priority log joins the header in the
  // "priority" scope alone.
  return (
    <List
      data={feed.data?.items ?? []}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => (
        <ListingCard listing={item} now={now} onPress={() => router.push(`/exchange/${item.id}`)} />
      )}
      ListHeaderComponent={
        <>
          <Choice
            filters
            spoken="Какие заявки показать"
            value={scope}
            options={SCOPES}
            onChange={(chosen) => setScope(chosen)}
          />
          <ExchangeAvailabilitySettings />
          {scope === "priority" && <PriorityWindowLog />}
          <MyRating />
        </>
      }
      ListEmptyComponent={
        <Loaded
          of={feed}
          wait={<Spinner />}
          missing="Не удалось загрузить биржу. Потяните вниз, чтобы повторить"
        >
          {() => <Text style={text.secondary}>{SCOPES.find(({ value }) => value === scope)?.empty}</Text>}
        </Loaded>
      }
      refresh={[feed]}
    />
  );
}
