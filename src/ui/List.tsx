import { FlatList, type FlatListProps, RefreshControl, StyleSheet } from "react-native";
import { FormScrollView } from "./FormScrollView";
import { spacing } from "./theme";
import { type Refreshable, usePull } from "./usePull";

interface Props<T> extends FlatListProps<T> {
  /** Read again when the list is pulled down. */
  refresh?: readonly Refreshable[];
}

/**
 * A long list of a whole screen. It spaces its rows, and what its header and footer hold. It is drawn a few rows at a
 * time and only near the screen. src/README.md says what a row must not do.
 */
export function List<T>({ refresh, ...props }: Props<T>) {
  const pull = usePull(refresh ?? []);
  // One row at a time would call every mounted row again for each new one.
  return (
    <FlatList
      initialNumToRender={5}
      maxToRenderPerBatch={5}
      windowSize={7}
      ListHeaderComponentStyle={styles.around}
      ListFooterComponentStyle={styles.around}
      renderScrollComponent={(scroll) => (
        <FormScrollView {...scroll} refreshControl={refresh && <RefreshControl {...pull} />} />
      )}
      {...props}
      contentContainerStyle={[styles.content, props.contentContainerStyle]}
    />
  );
}

const styles = StyleSheet.create({
  content: { gap: spacing.md, padding: spacing.lg, paddingBottom: spacing.xxl },
  around: { gap: spacing.md },
});
