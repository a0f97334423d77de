/*
 * Lets the buyer split one price request among several suppliers, line by line, and shows the
 * orders already made that way. `SplitOrders` decides what the user sees: a link back to the
 * source, the list of orders, or the selection too. `Selection` keeps the picks, has
 * `partQuoteSplitReview` turn them into lines, a number of orders and a total, and sends the lines
 * in one request. The answer replaces the cached quote, and the picks are then cleared.
 */
import { useQueryClient } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { putAnswer } from "@/core/putAnswer";
import { books } from "@/core/taken";
import { tell } from "@/device/dialogs";
import { formatRub } from "@/model/money/roubles";
import type { PartQuoteSplit } from "@/model/parts/quoteBodies";
import { PART_ORDER_STATUS_LABELS } from "@/model/parts/quoteCodes";
import type { PartQuote } from "@/model/parts/quoteRecords";
import { dots } from "@/model/text/texts";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useOneOpen } from "@/ui/useOneOpen";
import { replacementQuestion } from "../offerRules";
import { partQuote } from "../queries";
import { partQuoteSplitReview, type SplitPicks } from "../splitRules";
import { SupplierPick } from "./SupplierPick";
import { articlesText, canSplit, isOrdered, splitReplacements } from "./splitTexts";

interface Props {
  quote: PartQuote;
  editable: boolean;
}

const openQuote = (id: string) => router.push(`/part-quotes/${id}`);

/** Orders made line by line from several offers; each has a price request of its own. */
export function SplitOrders({ quote, editable }: Props) {
  // A quote that was never split has no `split`, so it is treated as having no source and an empty
  // list of orders.
  const { source, orders = [] } = quote.split ?? {};
  // A quote with a source is itself the result of a split, so it shows only the way back and
  // cannot be split here again.
  if (source) {
    return <OptionRow title={`Исходный запрос ${source.number}`} onPress={() => openQuote(source.id)} />;
  }
  const mayPick = editable && canSplit(quote);
  // A user who may not pick sees the section only when there are orders to show. One who may pick
  // sees it with none as well.
  if (!mayPick && orders.length === 0) return null;
  // Reviewed with no picks, so `missing` tells which lines have no order yet, apart from any
  // choice in progress in `Selection`.
  const { missing } = partQuoteSplitReview(quote, {});
  return (
    <Section title="Закупка по строкам">
      {orders.map(({ id, number, supplier, status, lineIds }) => (
        <Group key={id}>
          <OptionRow title={dots(number, supplier)} onPress={() => openQuote(id)} />
          <Lines
            of={[
              {
                text: dots(
                  PART_ORDER_STATUS_LABELS[status],
                  articlesText(quote.lines.filter((line) => lineIds.includes(line.id))),
                ),
                kind: "caption",
              },
            ]}
          />
        </Group>
      ))}
      {missing.length > 0 && <Row label="Без заказа" value={articlesText(missing)} />}
      {mayPick && <Selection quote={quote} />}
    </Section>
  );
}

function Selection({ quote }: Pick<Props, "quote">) {
  const { text, tone } = useTheme();
  const queries = useQueryClient();
  // Keyed by the id of the asked line. Held here and not in the panel, so folding the selection
  // away does not lose the picks.
  const [picks, setPicks] = useState<SplitPicks>({});
  const [open, setOpen] = useState(false);
  // At most one line has its suppliers unfolded.
  const line = useOneOpen();
  const { queryKey } = partQuote(quote.id);
  const { missing, lines, current, orders, total } = partQuoteSplitReview(quote, picks);
  // The chosen lines travel as the argument through `ask`, `send` and `taken`, so the question,
  // the request and the check concern the same choice even if the picks change meanwhile.
  const order = useChange({
    ask: (chosen: PartQuoteSplit["lines"]) => replacementQuestion(splitReplacements(quote, chosen)),
    send: async (chosen) => {
      const body: PartQuoteSplit = { lines: chosen };
      const answer = await api<PartQuote>(at("part-quotes", quote.id, "choose-lines"), {
        method: "POST",
        body,
      });
      putAnswer(queries, queryKey, answer);
      return answer;
    },
    // The quote counts as ordered only when `isOrdered` finds the chosen lines in it; otherwise
    // this gives undefined.
    taken: (chosen) =>
      books("orders", partQuote(quote.id), (now) => (isOrdered(now, chosen) ? now : undefined)),
    refresh: [["part-quotes"], ["requests"]],
    refused: ["Заказы не оформлены", "Проверьте связь"],
    // The picks are cleared because these lines now have orders. `open` is left alone, so the
    // buyer can go on with the remaining lines.
    done: () => {
      setPicks({});
      line.close();
      void tell("Заказы оформлены");
    },
  });
  return (
    <>
      <PrimaryButton
        secondary
        title={open ? "Свернуть выбор" : "Выбрать поставщиков по строкам"}
        disabled={order.busy}
        onPress={() => setOpen(!open)}
      />
      {open && (
        <>
          <Text style={text.caption}>Доставка из предложения учитывается один раз на заказ.</Text>
          {missing.map((asked) => (
            <SupplierPick
              key={asked.id}
              quote={quote}
              line={asked}
              pickedId={picks[asked.id]?.offerId}
              open={line.isOpen(asked.id)}
              busy={order.busy}
              toggle={() => line.toggle(asked.id)}
              pick={(offer) => {
                // The time of the offer's last update is kept with its id, so a pick names the
                // offer as it stood when it was tapped. Without an offer the entry becomes
                // undefined, which `pickedId` reads as nothing chosen.
                const picked = offer ? { offerId: offer.id, offerUpdatedAt: offer.updatedAt } : undefined;
                setPicks({ ...picks, [asked.id]: picked });
                line.close();
              }}
            />
          ))}
          {!current && (
            <Text role="alert" style={[text.secondary, tone.warn]}>
              Предложение изменилось. Выберите поставщика заново.
            </Text>
          )}
          <PrimaryButton
            title={`Оформить заказы · ${orders} · ${formatRub(total)}`}
            disabled={!current || lines.length === 0}
            busy={order.busy}
            onPress={() => order.run(lines)}
          />
        </>
      )}
    </>
  );
}
