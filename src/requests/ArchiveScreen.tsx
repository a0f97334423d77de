import { useQuery } from "@tanstack/react-query";
import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { List } from "@/ui/List";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { archivedRequests } from "./queries";
import { RequestCard } from "./RequestCard";

/** The latest closed and cancelled requests. */
export function ArchiveScreen() {
  const { text } = useTheme();
  const now = useMinute();
  const archive = useQuery(archivedRequests());
  if (archive.isLoading) return <Spinner />;
  return (
    <List
      data={archive.data?.items ?? []}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => (
        <RequestCard
          item={item}
          now={now}
          onPress={() => router.push({ pathname: "/request/[id]", params: { id: item.id } })}
        />
      )}
      ListEmptyComponent={
        <Text style={[text.secondary, styles.empty]}>
          {archive.isError
            ? "Не удалось загрузить заявки. Потяните вниз, чтобы повторить"
            : "Закрытых заявок пока нет"}
        </Text>
      }
      contentContainerStyle={styles.list}
      refresh={[archive]}
    />
  );
}

const styles = StyleSheet.create({
  list: { padding: spacing.lg, gap: spacing.md },
  empty: { marginTop: spacing.xxl, textAlign: "center" },
});
