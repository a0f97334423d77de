import { ScrollView, StyleSheet } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import { OutboxBanner } from "@/sync/OutboxBanner";
import { spacing } from "@/ui/theme";
import { Welcome } from "./HomeHeader";
import { StaffHome } from "./StaffHome";

export function HomeScreen() {
  const { user } = useSession();
  if (!user) return null;
  return abilitiesOf(user).operator ? <OperatorStart /> : <StaffHome />;
}

function OperatorStart() {
  const { top } = useSafeAreaInsets();
  return (
    <ScrollView contentContainerStyle={[styles.screen, { paddingTop: top }]}>
      <OutboxBanner />
      <Welcome />
    </ScrollView>
  );
}

const styles = StyleSheet.create({ screen: { padding: spacing.lg } });
