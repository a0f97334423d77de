/*
 * Shows the open price requests as a list, with supplier promises and the buttons for new requests
 * and suppliers above it. Two queries feed the screen: the requests fill the rows, the promises
 * fill a block in the header. A tap on a row or a promise opens its request through openQuote.
 * Pulling to refresh concerns both queries.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { Text } from "react-native";
import { useCan } from "@/core/session";
import type { SupplierPromise } from "@/model/parts/quoteRecords";
import { dots } from "@/model/text/texts";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { List } from "@/ui/List";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { QuoteRow } from "../QuoteRow";
import { openPartQuotes, supplierPromises } from "../queries";
import { promiseLine, quoteTexts } from "./quoteListRules";

/** The parts that the company is buying, and what its suppliers have promised to make good. */
export function PartQuotesScreen() {
  const { text } = useTheme();
  // The hook returns a check that is called at once. Its result only hides the button for a new
  // request; the suppliers button is shown regardless.
  const mayBuy = useCan()("stock:write");
  const quotes = useQuery(openPartQuotes());
  const promises = useQuery(supplierPromises());
  // Loading, failure and emptiness of the requests are told by Loaded inside the header. Its child
  // renders null because the rows themselves come from the list, which gets an empty array until
  // data is there.
  return (
    <List
      data={quotes.data ?? []}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <QuoteRow row={quoteTexts(item)} onPress={() => openQuote(item.id)} />}
      refresh={[quotes, promises]}
      ListHeaderComponent={
        <>
          <Text style={text.body}>
            Запросы поставщикам, поставки в пути и заказы с недопоставкой. Запрос по заявке создаётся из её
            карточки.
          </Text>
          {mayBuy && <PrimaryButton title="Новый запрос" onPress={() => router.push("/part-quotes/new")} />}
          <PrimaryButton
            secondary
            title="Мои поставщики"
            onPress={() => router.push("/part-quotes/suppliers")}
          />
          <Promises all={promises.data ?? []} />
          <Loaded
            of={quotes}
            wait={<Spinner />}
            failed="Не удалось загрузить. Проверьте связь"
            retry="Повторить"
            empty="Запросов и заказов в работе нет."
          >
            {() => null}
          </Loaded>
        </>
      }
    />
  );
}

/**
 * Shared by the rows and the promises, which pass the id of the request, not of the promise.
 */
const openQuote = (id: string) => router.push(`/part-quotes/${id}`);

/**
 * While the promises load, or if they fail without data, the array is empty and the whole block
 * stays away.
 */
function Promises({ all }: { all: readonly SupplierPromise[] }) {
  // The hook has to run before the early return below, since React needs the same hooks on every
  // render.
  const { text } = useTheme();
  if (all.length === 0) return null;
  return (
    <>
      <Text role="heading" style={text.heading}>
        Обещания поставщиков
      </Text>
      {all.map((promise) => (
        <Group key={promise.id}>
          <OptionRow title={dots(promise.number, promise.part)} onPress={() => openQuote(promise.quoteId)} />
          <Lines of={[promiseLine(promise)]} />
        </Group>
      ))}
    </>
  );
}
