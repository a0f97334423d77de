/*
 * Draws one queue of the board from a query that TodayScreen runs: a heading with the total, the
 * first cards, and a note on how many more there are. The title, the text for an empty queue and
 * the alarm flag come from the queue's entry in QUEUES. Loading and failure are shown inside the
 * queue, so one that fails does not hide the others.
 */
import type { UseQueryResult } from "@tanstack/react-query";
import { router } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { requestPath } from "@/model/requests/requestLinks";
import type { RequestListPage } from "@/model/requests/requestList";
import { dots } from "@/model/text/texts";
import { RequestCard } from "@/requests/RequestCard";
import { Loaded } from "@/ui/Loaded";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { QUEUE_SHOWN, type Queue } from "./todayRules";

interface Props extends Pick<Queue, "title" | "empty" | "alarming"> {
  requests: UseQueryResult<RequestListPage>;
  openedAt: Date;
}

/** The first requests that wait for the same decision. */
export function RequestQueue({ title, empty, alarming, requests, openedAt }: Props) {
  const { text, tone } = useTheme();
  const now = useMinute();
  // Undefined until the first answer, when the heading has no number and no alarm colour; a total
  // of 0 is shown but does not alarm either. With 8 in all, the note at the end says 3 more. That
  // sum relies on queueRequests asking for QUEUE_SHOWN requests.
  const total = requests.data?.total;
  return (
    <View style={styles.queue}>
      <Text role="heading" style={[text.label, alarming && !!total && tone.crit]}>
        {dots(title, total !== undefined && String(total))}
      </Text>
      <Loaded of={requests} wait={<Spinner />} failed="Не загрузилось — потяните вниз">
        {({ items }) =>
          total === 0 ? (
            <Text style={[text.secondary, tone.safe]}>{empty}</Text>
          ) : (
            items.map((item) => (
              <RequestCard
                key={item.id}
                item={item}
                now={now}
                seenNow={openedAt}
                onPress={() => router.push(requestPath(item.id))}
              />
            ))
          )
        }
      </Loaded>
      {!!total && total > QUEUE_SHOWN && (
        <Text style={text.caption}>{`и ещё ${total - QUEUE_SHOWN} — в списке на главной и в вебе`}</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ queue: { paddingTop: spacing.sm, gap: spacing.sm } });
