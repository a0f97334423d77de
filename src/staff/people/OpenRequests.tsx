/*
 * Lists the open requests of one engineer under a heading with their number, and a tap on a card
 * opens that request. Heading and cards draw on one query, whose cached result the staff card also
 * reads when access is changed.
 */
import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { RequestCard } from "@/requests/RequestCard";
import { Loaded } from "@/ui/Loaded";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { openRequestsOf } from "./peopleQueries";

/** What still lies with an engineer. */
export function OpenRequests({ userId }: { userId: string }) {
  const { text } = useTheme();
  // The access button looks this result up by the key of `openRequestsOf`, so both places must
  // build the query with the same function and id.
  const requests = useQuery(openRequestsOf(userId));
  const now = useMinute();
  // The heading takes the `total` of the page and not the length of `items`. Until the data is
  // there it stands without a number.
  return (
    <View style={styles.requests}>
      <Text role="heading" style={text.label}>
        {dots("Открытые заявки", requests.data && String(requests.data.total))}
      </Text>
      <Loaded of={requests} wait={<Spinner />} failed="Не удалось загрузить. Проверьте связь">
        {({ items }) =>
          items.length === 0 ? (
            <Text style={text.secondary}>Открытых заявок нет</Text>
          ) : (
            items.map((item) => (
              <RequestCard
                key={item.id}
                item={item}
                now={now}
                onPress={() => router.push(requestPath(item.id))}
              />
            ))
          )
        }
      </Loaded>
    </View>
  );
}

const styles = StyleSheet.create({ requests: { paddingTop: spacing.sm, gap: spacing.sm } });
