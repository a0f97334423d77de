/*
 * Shows the signed-in user's name, role and email, the account's sign-ins, the theme choice, and
 * buttons to change the password or sign out. Signing out replaces the route, so going back does
 * not return here.
 */
import { router } from "expo-router";
import { ScrollView, StyleSheet, Text } from "react-native";
import { useSession } from "@/core/session";
import { ROLE_LABELS } from "@/model/companies";
import { ChangeButton } from "@/ui/ChangeButton";
import { Choice } from "@/ui/Choice";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Section } from "@/ui/Section";
import { spacing, THEME_OPTIONS, useTheme } from "@/ui/theme";
import { SessionsSection } from "./SessionsSection";

/**
 * Built once at load, as nothing in it depends on state. Only the "system" option gains a spoken
 * text, on a copy that leaves THEME_OPTIONS unchanged.
 */
const themes = THEME_OPTIONS.map((option) =>
  option.value === "system" ? { ...option, spoken: "Как в системе" } : option,
);

export function ProfileScreen() {
  const { text, preference, setPreference } = useTheme();
  const { user, signOut } = useSession();
  // With no user there is nothing to show. The return stands after both hooks, since hooks must
  // run in the same order on every render.
  if (!user) return null;
  return (
    <ScrollView contentContainerStyle={styles.screen}>
      <Section title="Пользователь">
        <Text style={text.heading}>{user.fullName}</Text>
        <Text style={text.body}>{ROLE_LABELS[user.role]}</Text>
        <Text style={text.mono}>{user.email}</Text>
      </Section>
      <SessionsSection />
      <Choice label="Тема оформления" value={preference} options={themes} onChange={setPreference} />
      <PrimaryButton secondary title="Сменить пароль" onPress={() => router.push("/change-password")} />
      <ChangeButton
        secondary
        title="Выйти"
        testID="sign-out"
        send={signOut}
        done={() => router.replace("/login")}
      />
    </ScrollView>
  );
}

const styles = StyleSheet.create({ screen: { padding: spacing.lg, paddingTop: 0 } });
