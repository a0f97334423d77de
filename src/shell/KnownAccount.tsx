/*
 * Stands between the session and the screens, and swaps them for a request to update when the
 * account's role or company mode is not in the lists this build knows.
 */
import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { useSession } from "@/core/session";
import type { SessionUser } from "@/model/account/sessionUser";
import { COMPANY_MODES, ROLES } from "@/model/company/companies";
import { ChangeButton } from "@/ui/ChangeButton";
import { spacing, useTheme } from "@/ui/theme";
import { UpdateBanner } from "./update/UpdateBanner";

/**
 * Both values must be known: a familiar role in an unfamiliar company mode still blocks the
 * screens.
 */
const isKnown = ({ role, companyMode }: SessionUser) =>
  ROLES.includes(role) && COMPANY_MODES.includes(companyMode);

/** A newer server may name a role or company mode that this version has no screens for. */
export function KnownAccount({ children }: { children: ReactNode }) {
  const { user } = useSession();
  // Without a user the children are drawn as usual, so signing in stays reachable.
  return !user || isKnown(user) ? children : <OutdatedApp />;
}

/**
 * Offers sign-out beside the update, so the user isn't held on this screen by one account.
 */
function OutdatedApp() {
  const { colors, text } = useTheme();
  const { signOut } = useSession();
  return (
    <View style={[styles.screen, { backgroundColor: colors.void }]}>
      <Text role="heading" style={text.title}>
        Обновите приложение
      </Text>
      <UpdateBanner />
      <ChangeButton secondary title="Выйти" send={signOut} taken="signsIn" />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: "center", gap: spacing.lg, padding: spacing.xl },
});
