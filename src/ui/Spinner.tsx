import { ActivityIndicator, StyleSheet, View } from "react-native";
import { spacing, useTheme } from "./theme";

/** Stands in place of a screen or section that is still being loaded. */
export function Spinner() {
  const { colors } = useTheme();
  return (
    <View style={styles.place}>
      <ActivityIndicator size="large" color={colors.blaze} aria-label="Загрузка" />
    </View>
  );
}

const styles = StyleSheet.create({
  place: { flexGrow: 1, alignItems: "center", justifyContent: "center", padding: spacing.xl },
});
