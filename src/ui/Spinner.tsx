import { useEffect, useState } from "react";
import { ActivityIndicator, StyleSheet, View } from "react-native";
import { spacing, useTheme } from "./theme";

/** What is there sooner needs no spinner: one that only flickers costs a cheap phone more time than it tells. */
const PATIENCE_MS = 300;

/** Stands in place of a screen or section that is still being loaded. */
export function Spinner() {
  const { colors } = useTheme();
  const [late, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <View style={styles.place}>
      {late && <ActivityIndicator size="large" color={colors.blaze} aria-label="Загрузка" />}
    </View>
  );
}

const styles = StyleSheet.create({
  place: { flexGrow: 1, alignItems: "center", justifyContent: "center", padding: spacing.xl },
});
