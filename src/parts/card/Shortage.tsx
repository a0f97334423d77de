/*
 * Lets the buyer ask again for parts that an order closed short did not bring. If a follow-up
 * request exists, a button leads to it; otherwise a user with the right gets a panel that lists
 * the lacking quantities and sends the reorder. After success the panel closes and the new request
 * is opened.
 */
import { router, useNavigation } from "expo-router";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { taken } from "@/core/taken";
import type { PartQuote } from "@/model/parts/quoteRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { InPlace } from "@/ui/InPlace";
import { type Line, Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useChange } from "@/ui/useChange";
import { shortageLines } from "../orderRules";
import { partQuote } from "../queries";
import type { OrderProps } from "./OrderButtons";

interface Props extends OrderProps {
  mayReorder: boolean;
}

/** The rest of an order that was closed short is asked for anew. */
export function Shortage({ quote, order, mayReorder }: Props) {
  const { shortageFollowUp: followUp } = quote;
  // Tested before `mayReorder`, so that a user who may not reorder can still open the follow-up.
  if (followUp) {
    return (
      <PrimaryButton
        secondary
        title={`Дозаказ · ${followUp.number}`}
        onPress={() => router.push(`/part-quotes/${followUp.id}`)}
      />
    );
  }
  if (!mayReorder) return null;
  return (
    <InPlace title="Дозаказать недостающее">
      {(close) => <Reorder quote={quote} order={order} close={close} />}
    </InPlace>
  );
}

function Reorder({ quote: { id }, order, close }: OrderProps & { close(): void }) {
  const navigation = useNavigation();
  const reorder = useChange<void, Pick<PartQuote, "id">>({
    // No body is sent: the order is named by the quote id in the path, and the key marks repeats
    // of the same attempt.
    send: (_, { key }) =>
      api(at("part-quotes", id, "order-shortage"), { method: "POST", idempotencyKey: key }),
    // A follow-up counts as the result of this press only if the quote had none before. One that
    // was already there, or null now, gives undefined.
    taken: () =>
      taken(partQuote(id), (now, before) =>
        before?.shortageFollowUp ? undefined : (now.shortageFollowUp ?? undefined),
      ),
    refresh: [["part-quotes"], ["fleet"], ["requests"]],
    done: (followUp) => {
      close();
      // Whoever has gone on to another screen meanwhile stays there.
      if (navigation.isFocused()) router.push(`/part-quotes/${followUp.id}`);
    },
  });
  // While the reorder is being sent Cancel is disabled, so the panel is not closed under a request
  // on its way.
  return (
    <>
      <Lines
        of={[
          { text: "Проверьте остаток перед отправкой поставщикам.", kind: "caption" },
          ...shortageLines(order).map(
            ({ article, name, quantity, unit }): Line =>
              dots(article, name, `${formatNumber(quantity)} ${unit}`),
          ),
        ]}
      />
      <PrimaryButton title="Отправить дозаказ" busy={reorder.busy} onPress={reorder.run} />
      <PrimaryButton secondary title="Отмена" disabled={reorder.busy} onPress={close} />
    </>
  );
}
