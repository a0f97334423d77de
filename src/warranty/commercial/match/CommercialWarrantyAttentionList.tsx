/*
 * Lists the requests whose machine couldn't be matched to a factory's, with the reason, the
 * machine and whoever is responsible. The query feeds the entries; the request number and the
 * machine button lead to their own screens, while the matching itself happens in the panel under
 * an entry. A step taken there refreshes the "commercial-warranty" queries, whose key this list's
 * key starts with.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useCan } from "@/core/session";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { COMMERCIAL_WARRANTY_MATCH_LABELS } from "@/model/warranty/commercialWarranty";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { OptionRow } from "@/ui/OptionRow";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { commercialAttention } from "../queries";
import { CommercialMatchPanel } from "./MatchForm";

/** The service's requests that no factory can get a claim of, as it isn't clear which machine theirs is. */
export function CommercialWarrantyAttentionList() {
  // The permission only decides on the matching panel. Without it the list and its links still
  // show.
  const writable = useCan()("claim:write");
  // Takes no request id: one query covers the whole list, and the panel reads the details of a
  // single request by itself.
  const items = useQuery(commercialAttention());
  return (
    <Loaded
      of={items}
      title="Нужно уточнить технику для рекламации"
      failed={({ message }) => message}
      retry="Повторить"
      empty={null}
    >
      {(all) => (
        <Entries of={all} by={({ requestId }) => requestId}>
          {({ requestId, number, issue, manufacturer, serialNumber, equipmentId, review }) => (
            <>
              <OptionRow title={number} onPress={() => router.push(requestPath(requestId))} />
              <Lines of={[COMMERCIAL_WARRANTY_MATCH_LABELS[issue]]} />
              <PrimaryButton
                secondary
                title={dots(manufacturer, serialNumber || "Заводской номер не указан")}
                onPress={() => router.push({ pathname: "/equipment/[id]", params: { id: equipmentId } })}
              />
              <Lines of={[review && `Ответственный · ${review.assignee.name}`]} />
              {writable && <CommercialMatchPanel id={requestId} />}
            </>
          )}
        </Entries>
      )}
    </Loaded>
  );
}
