/*
 * Opens the form for a price request, filled from whatever the route parameters point to. The
 * parameters decide which queries run; once those have data, quotePrefill makes the starting
 * values and QuoteFormView takes over. Until then the queries are shown to Loaded as if they were
 * one. A prefill that can't be made ends in a message instead of a form.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import { useCan } from "@/core/session";
import { partNeeds } from "@/requests/partNeeds/queries";
import { requestDetail } from "@/requests/queries";
import { activeWorkTypes } from "@/requests/templates/queries";
import { companyParts } from "@/stock/queries";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { QuoteFormView } from "./QuoteFormView";
import { type QuoteParams, quotePrefill } from "./quotePrefill";

/** Where a buyer asks suppliers for prices, also for parts that another screen has gathered. */
export function NewPartQuoteScreen() {
  const { text } = useTheme();
  const params = useLocalSearchParams<QuoteParams>();
  // The check comes before Prefilled is rendered, so none of its queries start for someone who may
  // not buy.
  const mayBuy = useCan()("stock:write");
  return (
    <Screen>
      {mayBuy ? (
        <Prefilled params={params} />
      ) : (
        <Text style={text.body}>Запрос цен отправляют диспетчер и администратор.</Text>
      )}
    </Screen>
  );
}

function Prefilled({ params }: { params: QuoteParams }) {
  const { text } = useTheme();
  const { requestId = "", shortageArticle = "" } = params;
  // Hooks must run in the same order on each render, so the five queries are always declared and
  // enabled picks those the parameters call for. The empty default id only serves a query that
  // stays off.
  const request = useQuery({ ...requestDetail(requestId), enabled: !!requestId });
  const needs = useQuery({ ...partNeeds(requestId), enabled: !!requestId && !!params.needId });
  const workTypes = useQuery({ ...activeWorkTypes(), enabled: !!params.workTypeId });
  const catalog = useQuery({ ...companyParts(), enabled: params.lowStock === "1" });
  // The catalog is searched by article, so a shortage without one starts no search, even if its
  // part id is known.
  const found = useQuery({
    ...companyParts(shortageArticle),
    enabled: !!requestId && !!params.shortagePartId && !!shortageArticle,
  });
  const sources = [request, needs, workTypes, catalog, found];
  // A query that is switched off may never get data. Counting it as missing would keep the form
  // from opening.
  const asked = sources.filter(({ isEnabled }) => isEnabled);
  // Goes by data and not by status: a query that has data but failed to refresh doesn't hold the
  // form back.
  const missing = asked.filter(({ data }) => data === undefined);
  const known = {
    request: request.data,
    needs: needs.data,
    workTypes: workTypes.data,
    // The stock screen reads the same list: it counts where it was asked for.
    catalog: catalog.isEnabled ? catalog.data : undefined,
    found: found.data,
  };
  // Has the shape of a query for Loaded. The form is wrapped in an object because quotePrefill may
  // return null, for instance for a shortage quantity of "0": that counts as loaded and leads to
  // the message below, not to a retry.
  const prefill = {
    data: missing.length === 0 ? { form: quotePrefill(params, known) } : undefined,
    error: missing.find(({ error }) => error)?.error ?? null,
    isLoading: missing.some(({ isLoading }) => isLoading),
    isFetching: missing.some(({ isFetching }) => isFetching),
    // Asks again only for what is missing; the answers already here are kept.
    refetch: () => missing.map(({ refetch }) => refetch()),
  };
  return (
    <Loaded of={prefill} wait={<Spinner />} missing="Нет связи или заявка недоступна" retry="Повторить">
      {({ form }) =>
        form ? (
          <QuoteFormView {...form} />
        ) : (
          <Text style={text.body}>
            Позицию или количество не удалось загрузить. Вернитесь в заявку и обновите остатки.
          </Text>
        )
      }
    </Loaded>
  );
}
