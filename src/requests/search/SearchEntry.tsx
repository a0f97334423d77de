import { router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { Tap } from "@/ui/Tap";
import { inputStyle, spacing, useTheme } from "@/ui/theme";

/** Looks like a field and opens the search. */
export function SearchEntry() {
  const { colors } = useTheme();
  const field = inputStyle(colors);
  return (
    <Tap
      accessibilityRole="search"
      aria-label="Найти заявку"
      testID="home-search"
      onPress={() => router.push("/search")}
      style={[field, styles.entry]}
    >
      <Text style={{ fontFamily: field.fontFamily, fontSize: field.fontSize, color: colors.placeholder }}>
        Найти заявку: номер, машина, клиент
      </Text>
    </Tap>
  );
}

// On a small phone the words just fit into one line; large letters need two.
const styles = StyleSheet.create({
  entry: { justifyContent: "center", paddingHorizontal: spacing.sm, paddingVertical: spacing.sm },
});
