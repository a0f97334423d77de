/*
 * Posts the built price request through `useChange`, which gets the request, the lists to refresh,
 * the field paths that can show an error, and what to do on refusal and success. After success the
 * need is told, a message is shown and the screen moves on to the new quote; neither of the first
 * two is awaited, so they don't hold up the move.
 */
import { useQueryClient } from "@tanstack/react-query";
import { router } from "expo-router";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { readAgain } from "@/core/readAgain";
import { tell } from "@/device/dialogs";
import type { PartQuoteInput } from "@/model/parts/quoteBodies";
import type { PartQuoteItem } from "@/model/parts/quoteRecords";
import { codeOf } from "@/requests/steps/refusals";
import { actionErrorMessage } from "@/sync/queueTexts";
import { refusalOf } from "@/ui/changeRules";
import { useChange } from "@/ui/useChange";
import { useGoOn } from "@/ui/useGoOn";
import { askedQuote } from "../askedQuote";
import { quoteSentMessage } from "./quoteFormRules";

/**
 * Also sizes `FIELDS`: the line paths run from `lines.0` to `lines.49`, four fields each, so an
 * error on a higher index matches no path there.
 */
export const MAX_QUOTE_LINES = 50;

/** Where the server's errors have a place on the form. */
const FIELDS = [
  "brand",
  "model",
  "city",
  "neededBy",
  "comment",
  "deliveryKind",
  "deliveryAddress",
  "pickupBy",
  "contactIds",
  "requestId",
  "lines",
  ...Array.from({ length: MAX_QUOTE_LINES }, (_, index) =>
    ["article", "name", "unit", "quantity"].map((field) => `lines.${index}.${field}`),
  ).flat(),
];

/** Sends a price request; an engineer's need that it comes from is told of it. */
export function useSendQuote(needId: string | null) {
  const queries = useQueryClient();
  const goOn = useGoOn();
  // A failed post is swallowed, and the needs are read again either way, so the quote that was
  // already created still counts as sent.
  const tellNeed = async (quoteId: string) => {
    if (!needId) return;
    // Without it the need only goes on waiting.
    await api(at("part-needs", needId, "quoted"), { method: "POST", body: { quoteId } }).catch(() => {});
    await readAgain(queries, ["requests", "part-needs"]);
  };
  return useChange<PartQuoteInput, PartQuoteItem>({
    send: (body, { key }) =>
      api<PartQuoteItem>(at("part-quotes"), { method: "POST", body, idempotencyKey: key }),
    taken: (body) => askedQuote(`order for ${needId ?? body.requestId}`, body),
    refresh: [["part-quotes"], ["requests"]],
    fields: FIELDS,
    // A null message from `refusalOf` means no dialog is shown.
    refused: (failure) => {
      const { message } = refusalOf(failure, FIELDS, "Повторите");
      if (message !== null) void tell("Не отправлено", actionErrorMessage(codeOf(failure), message));
    },
    done: (quote) => {
      void tellNeed(quote.id);
      void tell("Запрос отправлен", quoteSentMessage(quote));
      // Replaces the form in the history, so going back does not reopen a request that was already
      // sent.
      goOn(() => router.replace(`/part-quotes/${quote.id}`));
    },
  });
}
