/*
 * Lists, for one repair, the parts the stock holds and the purchases made, and renders nothing
 * when there are neither. Purchases are loaded by request id in every case, while stock rows are
 * asked for only when the request is open for planning and has no contractor. Both arrays are
 * joined into one list, stock first, and its items are told apart by whether they have a
 * `quoteId`. Below the list, an editable request with some parts there and others still due gets a
 * planning control, chosen by whether `arrivedAt` is set.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import type { RepairPurchase } from "@/model/parts/marketRecords";
import { repairPartReadiness } from "@/model/parts/stockRules";
import { followUpPartKey } from "@/model/requests/followUpRules";
import { isOpenForPlanning } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { dots } from "@/model/text/texts";
import { QuickReschedule } from "@/requests/card/QuickReschedule";
import { FollowUpVisits } from "@/requests/visits/FollowUpVisits";
import { stockCustody } from "@/stock/queries";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { repairPurchases } from "../queries";
import { comesInParts, purchaseText, readyPartLines } from "./repairPartTexts";

interface Props {
  request: RequestDetail;
  canOpenQuote: boolean;
}

/** Whether the parts for a repair are there: what the stock has for it, and what is still coming. */
export function RepairPurchases({ request, canOpenQuote }: Props) {
  const { id, status, contractor, editable, arrivedAt } = request;
  const isOwnWork = isOpenForPlanning(status) && !contractor;
  // The empty default keeps the section hidden while the query has no data, whether it is loading
  // or has failed.
  const { data: purchases = [] } = useQuery(repairPurchases(id));
  const custody = useQuery({ ...stockCustody(id), enabled: isOwnWork });
  // A disabled query can still return rows from the cache, so `isOwnWork` is checked here again
  // and not just in `enabled`.
  const ready = isOwnWork ? repairPartReadiness(custody.data?.rows ?? []) : [];
  // This return must stay below both `useQuery` calls, because hooks have to run in the same order
  // on every render.
  if (purchases.length === 0 && ready.length === 0) return null;
  return (
    <Section title="Готовность запчастей к ремонту">
      <Entries
        of={[...ready, ...purchases]}
        by={(part) => ("quoteId" in part ? part.id : followUpPartKey(part))}
      >
        {(part) =>
          "quoteId" in part ? (
            <Purchase purchase={part} canOpen={canOpenQuote} />
          ) : (
            <Lines of={readyPartLines(part)} />
          )
        }
      </Entries>
      {isOwnWork &&
        editable &&
        comesInParts(ready, purchases) &&
        (arrivedAt ? <FollowUpVisits id={id} planOnly /> : <QuickReschedule r={request} />)}
    </Section>
  );
}

function Purchase({ purchase, canOpen }: { purchase: RepairPurchase; canOpen: boolean }) {
  const { quoteId, number, article, name, remaining } = purchase;
  const open = () => router.push(`/part-quotes/${quoteId}`);
  return (
    <Lines
      of={[
        { text: dots(number, article, name), press: canOpen ? open : undefined },
        { text: purchaseText(purchase), kind: "secondary", tone: remaining > 0 ? "warn" : undefined },
      ]}
    />
  );
}
