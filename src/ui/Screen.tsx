import type { ComponentProps } from "react";
import { RefreshControl, StyleSheet } from "react-native";
import { FormScrollView } from "./FormScrollView";
import { Spinner } from "./Spinner";
import { spacing } from "./theme";
import { type Refreshable, usePull } from "./usePull";

interface Props extends ComponentProps<typeof FormScrollView> {
  /** Read again when the screen is pulled down. */
  refresh?: readonly Refreshable[];
  /** While its first fetch runs, a spinner stands in place of the content. */
  loading?: { isLoading: boolean };
}

/**
 * The body of a screen: it scrolls, refreshes when pulled down, and keeps the focused field above the keyboard.
 *
 * Who holds, spaces: a screen, a `Section`, a `Card` or a record of `Entries` leaves the same room between all that it
 * holds, so a component brings no margin of its own. What belongs closer together stands in a `Group`: options to choose
 * from, a name and the text below it.
 */
export function Screen({ refresh, loading, contentContainerStyle, children, ...scroll }: Props) {
  const pull = usePull(refresh ?? []);
  return (
    <FormScrollView
      {...scroll}
      contentContainerStyle={[styles.content, contentContainerStyle]}
      refreshControl={refresh && <RefreshControl {...pull} />}
    >
      {loading?.isLoading ? <Spinner /> : children}
    </FormScrollView>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, gap: spacing.lg, padding: spacing.lg, paddingBottom: spacing.xxl },
});
