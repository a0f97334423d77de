/*
 * Chooses between an engineer's and a dispatcher's board and feeds both from the active requests.
 * Each board passes the items it has read through useWithOwnSteps, turns them into rows with a
 * builder from homeRows, and gives the rows to HomeList with its own controls as children. The
 * dispatcher's board also holds the filters, and swaps its rows, list and empty state together
 * when a preferred view is active. useFetchedAhead runs beside the drawing and prepares data for
 * use without a network.
 */
import { keepPreviousData, type UseQueryResult, useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect, useRef, useState } from "react";
import { StyleSheet, View, type ViewInstance } from "react-native";
import { useSession } from "@/core/session";
import { whenIdle } from "@/device/idle";
import { abilitiesOf } from "@/model/account/rights";
import type { SessionUser } from "@/model/account/sessionUser";
import type { ExchangeFilter } from "@/model/exchange/exchange";
import type { RequestListItem, RequestListPage } from "@/model/requests/requestList";
import { fetchAhead } from "@/requests/fetchAhead";
import { activeRequests } from "@/requests/queries";
import { NothingFound } from "@/requests/views/NothingFound";
import { PreferredViewControls } from "@/requests/views/PreferredViewControls";
import { preferredRequests } from "@/requests/views/queries";
import { usePreferredView } from "@/requests/views/usePreferredView";
import { copyCatalogs } from "@/stock/offlineCatalogs";
import { spacing } from "@/ui/theme";
import { useOpenedAt } from "@/ui/useOpenedAt";
import { ExchangeChips, QuickChips } from "./Chips";
import { DayRoute, WeekCalendar } from "./EngineerLinks";
import { HomeList } from "./HomeList";
import { dispatcherRows, engineerRows, fetchedAhead, unseenRequests, viewRows } from "./homeRows";
import { type QuickFilter, quickFilterCounts } from "./homeRules";
import { UnseenButton } from "./UnseenButton";
import { useWholeHome } from "./useWholeHome";
import { useWithOwnSteps } from "./useWithOwnSteps";

/**
 * One shared array, so that a list without data keeps the same identity from render to render. A
 * fresh literal would count as a changed dependency in useFetchedAhead each time.
 */
const NONE: RequestListItem[] = [];

/** Where everybody but machine operators starts: what is under way, and the ways to the rest of the app. */
export function StaffHome() {
  const { user } = useSession();
  // Without a user the dispatcher's board is drawn, so that board has to cope with null.
  return user && abilitiesOf(user).engineer ? <EngineerBoard user={user} /> : <DispatcherBoard />;
}

function EngineerBoard({ user }: { user: SessionUser }) {
  const openedAt = useOpenedAt();
  // The same query that NewAssignment searches before it queues an acceptance; with another
  // argument here, its lookup could miss a request that is on screen.
  const active = useQuery(activeRequests(false));
  // Rows, route and calendar all take this one list, so they agree with each other. Fetching ahead
  // works from the query's own items instead.
  const items = useWithOwnSteps(active.data?.items ?? NONE);
  useFetchedAhead(user, active);

  return (
    <HomeList
      active={active}
      rows={engineerRows(items, openedAt)}
      list={activeRequests(false)}
      sections={useWholeHome()}
    >
      <DayRoute items={items} openedAt={openedAt} />
      <WeekCalendar items={items} openedAt={openedAt} />
    </HomeList>
  );
}

function DispatcherBoard() {
  const { user } = useSession();
  const { createRequests, exchangeOffer, exchangePublish, owner } = abilitiesOf(user);
  const openedAt = useOpenedAt();
  const sections = useWholeHome();
  // The exchange filter is part of the query and may bring another list. The quick filter and
  // onlyUnseen narrow the rows on the phone, from items already read.
  const [exchange, setExchange] = useState<ExchangeFilter | null>(null);
  const [quick, setQuick] = useState<QuickFilter | null>(null);
  const [onlyUnseen, setOnlyUnseen] = useState(false);
  // Until another filter's requests are here, the buttons above them keep their places.
  const list = activeRequests(createRequests, exchange);
  const active = useQuery({ ...list, placeholderData: keepPreviousData });
  const items = useWithOwnSteps(active.data?.items ?? NONE);
  // Who works alone is his own engineer.
  useFetchedAhead(owner ? user : null, active);
  // Counted before the quick filter, so that filter cannot hide the button. The button also stays
  // at a count of 0 while onlyUnseen is on; otherwise nothing would be left to turn it off with.
  const unseen = unseenRequests(items).length;
  const controls = useRef<ViewInstance>(null);
  const preferred = usePreferredView();
  // Computed also while no preferred view is active, since hooks must run in the same order on
  // every render. Without data it is simply empty.
  const viewed = useWithOwnSteps(preferred.found.data?.items ?? NONE);
  const mayExchange = exchangeOffer || exchangePublish;
  return (
    <HomeList
      active={active}
      sections={sections}
      rows={
        preferred.active ? viewRows(viewed) : dispatcherRows(items, { onlyUnseen, quick, exchange }, openedAt)
      }
      list={preferred.active ? preferredRequests(preferred.view ?? undefined, user ?? { id: "" }) : list}
      empty={preferred.active && <NothingFound of={preferred.found} />}
      filtered={exchange !== null || quick !== null}
      unseen={
        !preferred.active &&
        (unseen > 0 || onlyUnseen) && (
          <UnseenButton count={unseen} isOn={onlyUnseen} onChange={setOnlyUnseen} list={controls} />
        )
      }
    >
      {!preferred.active && (
        <View ref={controls} style={styles.controls}>
          {mayExchange && (sections.isWhole || exchange) && (
            <ExchangeChips value={exchange} onChange={setExchange} />
          )}
          {!onlyUnseen && (
            <QuickChips
              value={quick}
              onChange={setQuick}
              counts={active.data && quickFilterCounts(items, openedAt)}
            />
          )}
        </View>
      )}
      <PreferredViewControls {...preferred} />
    </HomeList>
  );
}

/** What is fetched ahead serves him later without a network. */
function useFetchedAhead(user: SessionUser | null, active: UseQueryResult<RequestListPage>): void {
  // The time of reading is a dependency below because a new read may leave the items unchanged,
  // and the work ahead should still be done again.
  const { data: { items } = { items: NONE }, dataUpdatedAt: readAt } = active;
  const queries = useQueryClient();
  // The effect depends on the id and the mode rather than on the user object, so a new object with
  // the same values does not start it again.
  const userId = user?.id;
  const ofFleet = user?.companyMode === "FLEET_OWNER";
  useEffect(() => {
    // The time is 0 until the query has data of its own, so an empty list that merely stands in
    // for unread data starts nothing. A null user switches the whole effect off.
    if (!userId || readAt === 0) return;
    fetchAhead(queries, fetchedAhead(items), { ofFleet });
    // The requests are fetched at once, while the catalogs wait for an idle moment. What whenIdle
    // returns becomes the effect's cleanup, run before the next pass and on unmount.
    return whenIdle(() => copyCatalogs(queries, userId));
  }, [queries, items, readAt, userId, ofFleet]);
}

const styles = StyleSheet.create({ controls: { gap: spacing.sm } });
