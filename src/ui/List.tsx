import { FlatList, type FlatListProps } from "react-native";
import { type Refreshable, usePull } from "./usePull";

interface Props<T> extends FlatListProps<T> {
  /** Read again when the list is pulled down. */
  refresh?: readonly Refreshable[];
}

/**
 * A long list, drawn a few rows at a time and only near the screen. Scrolling stays smooth on a cheap phone as long as
 * a row does little, because every row comes into being while a finger moves:
 *
 * - It takes its styles from `StyleSheet.create`, `themed` and the theme's `text` and `tone`. A style object written
 *   while drawing is worked out anew for each element.
 * - What is the same for all rows (the user's rights, the present time) is read once, by the screen, and handed to them.
 *   A row that subscribes to something is paid for with every row.
 * - It has as few elements as its look allows, and no effects.
 * - It checks no records, and measures nothing.
 */
export function List<T>({ refresh, ...props }: Props<T>) {
  const pull = usePull(refresh ?? []);
  // One row at a time would call every mounted row again for each new one.
  return (
    <FlatList
      initialNumToRender={5}
      maxToRenderPerBatch={3}
      windowSize={7}
      {...(refresh && pull)}
      {...props}
    />
  );
}
