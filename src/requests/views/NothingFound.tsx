import type { UseQueryResult } from "@tanstack/react-query";
import { StyleSheet, Text } from "react-native";
import type { RequestListPage } from "@/model/requests/requestList";
import { Spinner } from "@/ui/Spinner";
import { spacing, useTheme } from "@/ui/theme";
import { LoadAgain } from "./LoadAgain";

/** In place of a view's requests: they are on their way, did not come, or there are none. */
export function NothingFound({ of: found }: { of: UseQueryResult<RequestListPage | null> }) {
  const { text } = useTheme();
  if (found.isLoading) return <Spinner />;
  if (found.isError) return <LoadAgain of={found} />;
  return found.data && <Text style={[text.secondary, styles.text]}>По этим фильтрам заявок нет</Text>;
}

const styles = StyleSheet.create({ text: { paddingTop: spacing.sm, textAlign: "center" } });
