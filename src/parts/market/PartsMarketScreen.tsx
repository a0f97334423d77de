/*
 * Lists the price requests a seller can answer or has answered. The chosen scope selects the
 * query, and its result feeds two places at once: the rows of the list, and the status block in
 * the header, which speaks for loading, failure and emptiness. The header also carries the price
 * list warning, the shop application and the month's figures, so they stay in view when there are
 * no rows.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { Choice } from "@/ui/Choice";
import { List } from "@/ui/List";
import { Loaded } from "@/ui/Loaded";
import { Spinner } from "@/ui/Spinner";
import { QuoteRow } from "../QuoteRow";
import { type MarketScope, marketQuotes } from "../queries";
import { MonthSummary } from "./MonthSummary";
import { marketRow } from "./marketListRules";
import { PartsShop } from "./PartsShop";
import { StalePriceList } from "./StalePriceList";

const SCOPES: { value: MarketScope; label: string }[] = [
  { value: "open", label: "Открытые" },
  { value: "mine", label: "Мои предложения" },
];

/**
 * Keyed by the same values as the scopes, so a new scope needs its own text here too.
 */
const EMPTY = {
  open: "Открытых запросов по вашим маркам и городам нет. Статус дилера подтверждают в «Профиле исполнителя»; не дилер — «Стать магазином запчастей» выше.",
  mine: "Предложений ещё не было.",
};

/** The price requests that reach a company which sells parts. */
export function PartsMarketScreen() {
  const [scope, setScope] = useState<MarketScope>("open");
  // The scope is an argument of the query, so a switch asks for another list instead of filtering
  // the one at hand.
  const quotes = useQuery(marketQuotes(scope));
  // Until data arrives the list gets an empty array and draws no rows. Loaded shows the spinner,
  // the error or the empty text in the header, and its child returns null because the rows are
  // already drawn by the list itself.
  return (
    <List
      data={quotes.data ?? []}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => (
        <QuoteRow row={marketRow(item)} onPress={() => router.push(`/parts-market/${item.id}`)} />
      )}
      refresh={[quotes]}
      ListHeaderComponent={
        <>
          <StalePriceList />
          <PartsShop />
          <MonthSummary />
          <Choice
            filters
            spoken="Какие запросы показать"
            value={scope}
            options={SCOPES}
            onChange={(chosen) => setScope(chosen)}
          />
          <Loaded
            of={quotes}
            wait={<Spinner />}
            failed="Не удалось загрузить. Проверьте связь"
            retry="Повторить"
            empty={EMPTY[scope]}
          >
            {() => null}
          </Loaded>
        </>
      }
    />
  );
}
