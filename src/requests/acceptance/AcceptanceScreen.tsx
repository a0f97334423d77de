/*
 * Loads one page of works to accept, then the detail of each, and shows a card per request. Works
 * keeps the order of the cards on screen in state and lets joined extend it as details arrive,
 * with a time limit on waiting for earlier ones. The review queue stands above for users who may
 * return requests, independent of how the list loads.
 */
import { useQueries, useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { Text } from "react-native";
import { useCan } from "@/core/session";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { requestDetail } from "../queries";
import { AcceptanceCard } from "./AcceptanceCard";
import { joined } from "./acceptanceCardRules";
import { ACCEPTANCE_PAGE_SIZE, worksToAccept } from "./queries";
import { ReviewQueue } from "./ReviewQueue";

/** Where a dispatcher goes through the works that engineers have handed in. */
export function AcceptanceScreen() {
  const { text } = useTheme();
  const mayReturn = useCan()("request:return");
  const works = useQuery(worksToAccept());
  return (
    <Screen refresh={[works]}>
      {mayReturn && <ReviewQueue />}
      <Loaded of={works} wait={<Spinner />} failed="Не загрузилось — потяните вниз">
        {({ items, total }) => (
          <>
            {total === 0 && (
              <Text style={[text.body, { paddingTop: spacing.sm }]}>
                Принимать нечего — все сданные работы приняты.
              </Text>
            )}
            {total > ACCEPTANCE_PAGE_SIZE && (
              <Text style={[text.secondary, { paddingTop: spacing.sm }]}>
                {`Показаны ${ACCEPTANCE_PAGE_SIZE} самых старых из ${total}.`}
              </Text>
            )}
            <Works ids={items.map(({ id }) => id)} />
          </>
        )}
      </Loaded>
    </Screen>
  );
}

/** For so long the works wait for those before them. */
const PATIENCE_MS = 3000;

function Works({ ids }: { ids: readonly string[] }) {
  // The results come in the order of ids, which lets the code below pair them by position.
  const works = useQueries({ queries: ids.map((id) => requestDetail(id)) });
  const [isLate, setLate] = useState(false);
  // Runs once per mount: ids that join the list after the three seconds find isLate already true.
  // The cleanup stops the timer when the screen goes away sooner.
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  const [shown, show] = useState<readonly string[]>([]);
  // Gets the order shown so far along with the state of each query, so the new order can build on
  // what the user already sees.
  const order = joined(
    shown,
    works.map(({ data, isLoading }, place) => ({ id: ids[place]!, isKnown: !!data, isLoading })),
    isLate,
  );
  // Setting state during render makes React render again at once. The comparison ends this as soon
  // as joined returns the order it was given; without it the render would loop.
  if (order.join() !== shown.join()) show(order);
  return (
    <>
      {order.map((id) => {
        // An id that has left the list gives position -1, which finds no work, so its card is
        // skipped although the order may still name it.
        const request = works[ids.indexOf(id)]?.data;
        return request && <AcceptanceCard key={id} request={request} />;
      })}
      {works.some(({ isLoading }) => isLoading) && <Spinner />}
    </>
  );
}
