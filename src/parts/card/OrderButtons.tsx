/*
 * Holds the buttons that move an order on: paid, received on site, closed short, cancelled and
 * ordered again. Each posts a step of the quote and says by what sign in the data the step can be
 * recognised as taken. Steps that set a lasting mark look for that mark, receipt compares counts
 * before and after, and a repeat looks for a new quote in the list. Afterwards the lists of quotes
 * and requests are refreshed.
 */
import { router } from "expo-router";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes, books } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { PartOrder, PartQuote, PartQuoteItem } from "@/model/parts/quoteRecords";
import { ChangeButton } from "@/ui/ChangeButton";
import { useGoOn } from "@/ui/useGoOn";
import { askedQuote } from "../askedQuote";
import { partQuote } from "../queries";
import { receivedInAll } from "./receiptRules";

export interface OrderProps {
  quote: PartQuote;
  order: PartOrder;
}

/**
 * Answer is named by the caller and not checked here. A step without a body leaves it undefined,
 * whereas receiving on site sends an empty object.
 */
const post = <Answer,>(id: string, step: string, body?: object) =>
  api<Answer>(at("part-quotes", id, step), { method: "POST", body });

/** How a step shows in the order once the server has taken it. */
const orderBecomes = (id: string, is: (order: PartOrder) => boolean) =>
  becomes(partQuote(id), ({ order }) => !!order && is(order));

/**
 * Used by the steps that ask no question first, payment and receipt on site.
 */
const NOT_SAVED = ["Не сохранено", "Повторите"] as const;

export function MarkPaid({ quote: { id } }: OrderProps) {
  return (
    <ChangeButton<unknown>
      secondary
      title="Оплачено"
      send={() => post(id, "paid")}
      taken={() => orderBecomes(id, ({ paidAt }) => !!paidAt)}
      refresh={[["part-quotes"], ["requests"]]}
      refused={NOT_SAVED}
      done={() => void tell("Оплата отмечена", "Поставщик получит уведомление")}
    />
  );
}

/** The parts go straight to the request, past the stock. */
export function TakeToRequest({ quote: { id } }: OrderProps) {
  // The mark of who received on site may remain from an earlier delivery, so the total must grow
  // as well: from 4 to 10 pieces is a receipt, while 10 and still 10 gives undefined, not yet
  // taken.
  return (
    <ChangeButton<unknown>
      title="Получено — в заявку"
      send={() => post(id, "receive-on-site", {})}
      taken={() =>
        books("receipt", partQuote(id), (now, before) =>
          now.order?.siteReceivedBy && receivedInAll(now) > receivedInAll(before) ? now : undefined,
        )
      }
      refresh={[["part-quotes"], ["requests"]]}
      refused={NOT_SAVED}
      done={() => void tell("Получено", "Позиции встали в заявку, склад не меняется")}
    />
  );
}

/**
 * Asks first, because the positions still outstanding are given up and the commission is reckoned
 * on what was received. The closedShort flag, not the status, shows that the step went through.
 */
export function CloseShort({ quote: { id } }: OrderProps) {
  return (
    <ChangeButton<unknown>
      secondary
      title="Закрыть с недопоставкой"
      ask={() => ({
        title: "Закрыть с недопоставкой?",
        text: "Остальные позиции не придут, комиссия — с полученного. Поставщик получит уведомление",
        no: "Нет",
        yes: "Закрыть",
      })}
      send={() => post(id, "close-order")}
      taken={() => orderBecomes(id, ({ closedShort }) => closedShort)}
      refresh={[["part-quotes"], ["requests"]]}
    />
  );
}

/**
 * Asks first and marks the answer as destructive. An order that already reads CANCELLED counts as
 * taken, whoever cancelled it.
 */
export function CancelOrder({ quote: { id } }: OrderProps) {
  return (
    <ChangeButton<unknown>
      secondary
      title="Отменить заказ"
      ask={() => ({
        title: "Отменить заказ?",
        text: "Поставщик получит уведомление",
        no: "Нет",
        yes: "Отменить",
        destructive: true,
      })}
      send={() => post(id, "cancel")}
      taken={() => orderBecomes(id, ({ status }) => status === "CANCELLED")}
      refresh={[["part-quotes"], ["requests"]]}
    />
  );
}

/** Asks the same supplier for the same parts. */
export function RepeatOrder({ quote, order: { lines } }: OrderProps) {
  // The repeat makes a new quote, so its trace is not in this order. Each line is sent with the
  // quantity ordered, not received: 10 ordered and 7 received asks for 10 again. The same articles
  // and quantities, with the accepted supplier's name, then serve askedQuote to find the new quote
  // in the list.
  const goOn = useGoOn();
  return (
    <ChangeButton<PartQuoteItem>
      secondary
      title="Заказать ещё раз"
      ask={() => ({
        title: "Заказать ещё раз?",
        text: "Тот же поставщик, те же позиции и количества. Поменять количества — в веб-кабинете.",
        no: "Нет",
        yes: "Отправить",
      })}
      send={(_, { key }) =>
        api(at("part-quotes", quote.id, "repeat"), {
          method: "POST",
          body: { lines: lines.map(({ quoteLineId, ordered }) => ({ quoteLineId, quantity: ordered })) },
          idempotencyKey: key,
        })
      }
      taken={() =>
        askedQuote(`repeat ${quote.id}`, {
          ...quote,
          lines: lines.map(({ article, ordered }) => ({ article, quantity: ordered })),
          supplier: quote.offers.find(({ status }) => status === "ACCEPTED")?.supplier.name,
        })
      }
      refresh={[["part-quotes"], ["requests"]]}
      done={(again) => {
        // The answer is the new quote. If it names no target, the message falls back to a general
        // word for the supplier.
        void tell(
          "Запрос отправлен",
          `${again.number} — ${again.target?.name ?? "поставщику"}, ответ придёт уведомлением`,
        );
        // The new quote takes the place of the old one on the screen stack, so going back does not
        // lead to the order just repeated.
        goOn(() => router.replace(`/part-quotes/${again.id}`));
      }}
    />
  );
}
