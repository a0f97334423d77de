/*
 * Draws the switch between the pinned view and the ordinary list, with the view's name and its
 * extra buttons while it is shown. The state and the query come from `usePreferredView`; nothing
 * is kept here.
 */
import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { savedViewLabel } from "@/model/requests/savedViews";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";
import { LoadAgain } from "./LoadAgain";
import type { PreferredView } from "./usePreferredView";

/** Changes between the pinned view and the ordinary list. */
export function PreferredViewControls({ view, active, found, toggle }: PreferredView) {
  const { text } = useTheme();
  // Covers both a view that is not loaded yet and a user who has pinned none.
  if (!view) return null;
  const label = savedViewLabel(view);
  // With no data both defaults apply, so neither the reload button nor the link to all requests
  // shows. With 120 found and 100 items here, the link does.
  const { total = 0, items = [] } = found.data ?? {};
  return (
    <>
      <PrimaryButton
        secondary
        title={active ? "Показать обычный список" : `Открыть ${label}`}
        onPress={toggle}
      />
      {active && (
        <Text role="heading" style={[text.label, styles.label]}>
          {label}
        </Text>
      )}
      {active && items.length > 0 && found.isError && <LoadAgain of={found} />}
      {active && total > items.length && (
        <PrimaryButton secondary title="Все заявки подборки" onPress={() => router.push("/request-views")} />
      )}
    </>
  );
}

const styles = StyleSheet.create({ label: { paddingTop: spacing.sm } });
