/*
 * Loads the archived requests and shows them in the shared list, with a spinner before the first
 * data.
 */
import { useQuery } from "@tanstack/react-query";
import { StyleSheet, Text } from "react-native";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { archivedRequests } from "./queries";
import { RequestList } from "./RequestList";

/** The latest closed and cancelled requests. */
export function ArchiveScreen() {
  const { text } = useTheme();
  // Handed to the list as well, so that pulling down can repeat a failed load.
  const archive = useQuery(archivedRequests());
  // True only while there is no data yet, so a later refresh leaves the list on screen. The hooks
  // stand above this return because they must run on every render.
  if (archive.isLoading) return <Spinner />;
  return (
    <RequestList
      items={archive.data?.items}
      ListEmptyComponent={
        <Text style={[text.secondary, styles.empty]}>
          {archive.isError
            ? "Не удалось загрузить заявки. Потяните вниз, чтобы повторить"
            : "Закрытых заявок пока нет"}
        </Text>
      }
      refresh={[archive]}
    />
  );
}

const styles = StyleSheet.create({ empty: { textAlign: "center" } });
