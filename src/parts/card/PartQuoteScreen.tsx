/*
 * Loads one price request by the id in the route and lays out its card. The loaded quote is passed
 * down to the sections, together with the right to buy and the known prices worked out here. The
 * top of the card is drawn at once, while the offers, the delivery date and the order wait for
 * `useOpened`.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import { useCan, useSession } from "@/core/session";
import type { PartQuote } from "@/model/parts/quoteRecords";
import { dots } from "@/model/text/texts";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { useTheme } from "@/ui/theme";
import { useOpened } from "@/ui/useOpened";
import { machineText } from "../machineText";
import { partQuote } from "../queries";
import { AskedParts } from "./AskedParts";
import { DeliveryDate } from "./DeliveryDate";
import { Invitations } from "./Invitations";
import { Offers } from "./Offers";
import { OrderSection } from "./OrderSection";
import { headLines } from "./quoteTexts";
import { SplitOrders } from "./SplitOrders";
import { useKnownPrices } from "./useKnownPrices";

/** The buyer's card of a price request: what was asked, who offers what, and what becomes of the order. */
export function PartQuoteScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const quote = useQuery(partQuote(id));
  // Keying by `data.id` gives another request a card with fresh state, so choices made on one
  // quote do not carry over to the next.
  return (
    <Screen loading={quote}>
      <Loaded of={quote} failed="Запрос не найден или нет связи." retry="Повторить">
        {(data) => <Quote key={data.id} quote={data} />}
      </Loaded>
    </Screen>
  );
}

function Quote({ quote }: { quote: PartQuote }) {
  const { text } = useTheme();
  const { user } = useSession();
  // A user of a fleet branch does not buy even with `stock:write`. `OrderSection` asks for that
  // right on its own, so reordering a shortage can still be open to him.
  const mayBuy = useCan()("stock:write") && !user?.fleetBranchName;
  // The two flags differ for a user outside a branch who lacks `stock:write`: `own` is false and
  // `paid` is true.
  const prices = useKnownPrices(quote, { own: mayBuy, paid: !user?.fleetBranchName });
  const isOpened = useOpened();
  const { number, invites, deliveryDate, request, order } = quote;
  return (
    <>
      <Group>
        <Text role="heading" style={text.heading}>
          {dots(number, machineText(quote))}
        </Text>
        <Lines of={headLines(quote)} />
      </Group>
      <SplitOrders quote={quote} editable={mayBuy} />
      {invites.length > 0 && <Invitations quote={quote} />}
      <AskedParts quote={quote} prices={prices} />
      {isOpened && <Offers quote={quote} prices={prices} editable={mayBuy} />}
      {isOpened && user?.companyMode === "FLEET_OWNER" && deliveryDate && request && order && (
        <DeliveryDate quoteId={quote.id} of={deliveryDate} request={request} order={order} />
      )}
      {isOpened && order && <OrderSection quote={quote} order={order} editable={mayBuy} />}
    </>
  );
}
