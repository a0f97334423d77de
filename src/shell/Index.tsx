import { Redirect } from "expo-router";
import { ActivityIndicator, StyleSheet, View } from "react-native";
import { useSession } from "@/core/session";
import { useTheme } from "@/ui/theme";

/** The first screen: waits for the session and leads on. */
export function Index() {
  const { user, ready } = useSession();
  const { colors } = useTheme();
  if (ready) return <Redirect href={user ? "/(tabs)" : "/login"} />;
  return (
    <View style={[styles.screen, { backgroundColor: colors.void }]}>
      <ActivityIndicator color={colors.blaze} />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, justifyContent: "center" } });
