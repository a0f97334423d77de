/*
 * Greets the signed-in user by the time at which the screen renders, with the full name as the
 * heading.
 */
import { ScrollView, StyleSheet, Text } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useSession } from "@/core/session";
import { spacing, useTheme } from "@/ui/theme";
import { greeting } from "./homeRules";

export function HomeScreen() {
  const { colors, text } = useTheme();
  const { user } = useSession();
  // Added to the top padding to keep the greeting clear of the status bar or a notch; paddingTop
  // overrides the general padding on that side.
  const { top } = useSafeAreaInsets();
  return (
    <ScrollView contentContainerStyle={[styles.screen, { paddingTop: top + spacing.lg }]}>
      <Text style={[text.label, { color: colors.blazeText }]}>{greeting(new Date())}</Text>
      <Text role="heading" style={text.title}>
        {user?.fullName}
      </Text>
    </ScrollView>
  );
}

const styles = StyleSheet.create({ screen: { padding: spacing.lg, gap: spacing.xs } });
