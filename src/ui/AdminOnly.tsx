/*
 * Puts a permission check in front of a screen. The session's user supplies the role and company
 * mode, `can` weighs them against the permission, and a refusal swaps the screen for a notice with
 * a button to the main tabs.
 */
import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { useSession } from "@/core/session";
import { can, type Permission } from "@/model/account/rights";
import { PrimaryButton } from "./PrimaryButton";
import { spacing, useTheme } from "./theme";
import { toTab } from "./toTab";

interface Props {
  permission: Permission;
  /** The name of the screen that it guards. */
  title: string;
  children: ReactNode;
}

/** Shows a screen of the company's administrator only to who may use it. */
export function AdminOnly({ permission, title, children }: Props) {
  const { colors, text } = useTheme();
  const { user } = useSession();
  // While `can` refuses, `children` stays out of the tree, so the components in it don't mount and
  // their effects don't run.
  if (!user || can(user.role, permission, user.companyMode)) return children;
  return (
    <View testID="admin-only" style={[styles.notice, { backgroundColor: colors.void }]}>
      <Text style={text.body}>
        «{title}» — раздел администратора организации. Нужен доступ — обратитесь к нему.
      </Text>
      <PrimaryButton secondary title="На главную" testID="admin-only-home" onPress={() => toTab("/(tabs)")} />
    </View>
  );
}

const styles = StyleSheet.create({
  notice: { flex: 1, justifyContent: "center", gap: spacing.lg, padding: spacing.xl },
});
