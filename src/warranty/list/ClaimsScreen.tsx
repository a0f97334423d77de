/*
 * Lists the company's own claims under a filter, the one piece of state kept here. The filter
 * picks the query, the wording of the rows and what stands above them. Chips, summaries and the
 * messages on loading, failure and emptiness are all in the list's header, apart from the rows.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { useSession } from "@/core/session";
import { CLAIM_FILTER_CHOICES, type ClaimFilter } from "@/model/warranty/claimCodes";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { Chips } from "@/ui/Chips";
import { List } from "@/ui/List";
import { Loaded } from "@/ui/Loaded";
import { Spinner } from "@/ui/Spinner";
import { CommercialWarrantyAttentionList } from "../commercial/match/CommercialWarrantyAttentionList";
import { ClaimRow } from "./ClaimRow";
import { CompensationSummary } from "./CompensationSummary";

/**
 * The key begins like the last one in `touchedByClaim`, so invalidating that prefix reaches the
 * list of each status.
 */
const ownClaims = (status: ClaimFilter) =>
  read<ManufacturerClaim[]>(["manufacturer-claims", status], at("manufacturer-claims"), {
    query: { status },
  });

/** The company's claims to the makers of machines. */
export function ClaimsScreen() {
  const [filter, setFilter] = useState<ClaimFilter>("OPEN");
  const claims = useQuery(ownClaims(filter));
  // Switches the rows to the whereabouts of the unit and takes both summaries out of the header.
  const ofReturns = filter === "RETURN";
  // With no user in the session this is false, so the attention list stays out.
  const isService = useSession().user?.companyMode === "SERVICE_CENTER";
  // The rows come from `data`, which is an empty array until there is an answer. `Loaded`
  // therefore renders null for its content and serves just for the messages.
  return (
    <List
      data={claims.data ?? []}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <ClaimRow claim={item} ofReturns={ofReturns} />}
      ListHeaderComponent={
        <>
          {!ofReturns && isService && <CommercialWarrantyAttentionList />}
          {!ofReturns && <CompensationSummary />}
          <Chips<ClaimFilter>
            label="Рекламации"
            value={filter}
            options={CLAIM_FILTER_CHOICES}
            onChange={setFilter}
          />
          <Loaded
            of={claims}
            wait={<Spinner />}
            failed="Не удалось загрузить — проверьте связь"
            empty={
              filter === "OVERDUE"
                ? "Просроченных ответов нет"
                : "Рекламаций нет. Подать — в карточке гарантийной заявки после завершения работ"
            }
          >
            {() => null}
          </Loaded>
        </>
      }
      refresh={[claims]}
    />
  );
}
