/*
 * Loads one price request by the id in the route and lays out everything a seller can do with it.
 * The outer component deals with loading, failure and refresh, and hands the inner one a request
 * that is surely there. From then on the same request object feeds the heading, the offer form and
 * the order card, and isOfferEditable decides for both the expedite block and the form whether
 * they accept input.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import type { MarketQuote } from "@/model/parts/marketRecords";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Row } from "@/ui/Row";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { machineText } from "../machineText";
import { PartExpedite } from "../PartExpedite";
import { marketQuote } from "../queries";
import { MarketOrder } from "./MarketOrder";
import { askedText, isOfferEditable } from "./marketTexts";
import { OfferForm } from "./OfferForm";

/** Where a seller answers a price request, and serves the order that comes of it. */
export function MarketQuoteScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const quote = useQuery(marketQuote(id));
  // The key ties the inner component to one request: if the route's id leads to another, React
  // mounts it afresh, and nothing typed for the first request carries over.
  return (
    <Screen refresh={[quote]} loading={quote}>
      <Loaded of={quote} missing="Запрос не найден или нет связи." retry="Повторить">
        {(data) => <Quote key={data.id} quote={data} />}
      </Loaded>
    </Screen>
  );
}

function Quote({ quote }: { quote: MarketQuote }) {
  const { text } = useTheme();
  // The comment, myOffer, buyer and order may each be missing, and each has its own check below,
  // so a block appears as soon as its data does.
  const { id, comment, myOffer, lines, buyer, order } = quote;
  // When the offer stops being editable, the form's key goes from "open" to "over". React then
  // discards the old form with its state, and the new one starts from the texts of the stored
  // offer.
  return (
    <>
      <Group>
        <Text role="heading" style={text.title}>
          {machineText(quote)}
        </Text>
        <Lines of={[{ text: askedText(quote), kind: "secondary" }, comment && `«${comment}»`]} />
      </Group>
      {myOffer && (
        <PartExpedite id={id} offer={myOffer} lines={lines} seller editable={isOfferEditable(quote)} />
      )}
      {buyer && (
        <Section title="Покупатель выбрал вас">
          <Row label="Организация" value={buyer.name} />
          <Row label="Контакт" value={buyer.contactName} />
          {!!buyer.phone && <Row label="Телефон" value={buyer.phone} />}
          <Row label="Почта" value={buyer.email} />
        </Section>
      )}
      {/* Once it can only be read, it shows what was agreed, not what was typed since. */}
      <OfferForm key={isOfferEditable(quote) ? "open" : "over"} quote={quote} />
      {order && <MarketOrder quoteId={id} order={order} />}
    </>
  );
}
