/*
 * Draws the word that opens the search from a header. The stack and the tabs both use it as their
 * default headerRight, so it decides by itself when to stay away.
 */
import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { useSession } from "@/core/session";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";

/** The way to the search from every header. */
export function SearchButton() {
  const { colors, text } = useTheme();
  const { user } = useSession();
  // Guests and users who still have to change their password get no search, since the screens
  // behind it are not open to them yet.
  if (!user || user.mustChangePassword) return null;
  return (
    <Tap
      aria-label="Поиск"
      testID="header-search"
      onPress={() => router.push("/search")}
      style={styles.button}
    >
      <Text style={[text.caption, { color: colors.blazeText }]}>Поиск</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  button: { minHeight: TAP_SIZE, justifyContent: "center", paddingHorizontal: spacing.lg },
});
