/*
 * Lists incoming claims by tab, with a second filter for expertises. The chosen tab and filter
 * form the query, whose rows go to the list, while its waiting, failure and emptiness are told in
 * the list's header. The header also holds the factory's queues and the link to the defect
 * summary, except on the expertise and return tabs.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { useState } from "react";
import { useCan, useSession } from "@/core/session";
import { Chips } from "@/ui/Chips";
import { List } from "@/ui/List";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Spinner } from "@/ui/Spinner";
import { FactoryMatchReviews } from "../commercial/match/FactoryMatchReviews";
import { incomingClaims } from "../queries";
import { FactoryVisitQueue } from "../visit/FactoryVisitQueue";
import { IncomingClaimRow } from "./IncomingClaimRow";
import {
  EXPERTISE_FILTERS,
  type ExpertiseFilter,
  INCOMING_TABS,
  type IncomingTab,
  nothingOn,
} from "./incomingListRules";

/** The claims that other companies have sent to this one, the maker or dealer of their machines. */
export function IncomingClaimsScreen() {
  const { user } = useSession();
  const isFactory = user?.companyMode === "FACTORY";
  const decides = useCan()("claim:decide");
  const [tab, setTab] = useState<IncomingTab>("OPEN");
  // Kept beside the tab, not under it, so the filter is still set when the user leaves the
  // expertises and comes back.
  const [expertise, setExpertise] = useState<ExpertiseFilter>("ALL");
  const claims = useQuery(incomingClaims(tab, expertise));
  // An empty list while there is no data still draws the header, so the tabs stay usable during
  // loading and after a failure.
  const rows = claims.data ?? [];
  // Brings in the second row of chips. Companies other than factories aren't offered this tab, so
  // with OPEN as the start they don't reach the filter. `Loaded` in the header draws nothing for a
  // success, because the rows are the list's own; its failure text is passed just when no rows are
  // there to show.
  const ofExpertises = tab === "EXPERTISE";
  return (
    <List
      data={rows}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <IncomingClaimRow claim={item} tab={tab} />}
      ListHeaderComponent={
        <>
          {!ofExpertises && tab !== "RETURN" && (
            <>
              <FactoryVisitQueue />
              {isFactory && <FactoryMatchReviews writable={decides} />}
              <PrimaryButton
                secondary
                title="Сводка дефектов"
                onPress={() => router.push("/incoming-claims/stats")}
              />
            </>
          )}
          <Chips<IncomingTab>
            label="Рекламации"
            value={tab}
            options={INCOMING_TABS.filter(({ value }) => isFactory || value !== "EXPERTISE")}
            onChange={setTab}
          />
          {ofExpertises && (
            <Chips<ExpertiseFilter>
              label="Экспертизы"
              value={expertise}
              options={EXPERTISE_FILTERS}
              onChange={setExpertise}
            />
          )}
          <Loaded
            of={claims}
            wait={<Spinner />}
            failed={
              rows.length === 0 ? "Рекламации не загрузились. Потяните вниз, чтобы обновить." : undefined
            }
            empty={!claims.error && nothingOn(tab)}
          >
            {() => null}
          </Loaded>
        </>
      }
      refresh={[claims]}
    />
  );
}
