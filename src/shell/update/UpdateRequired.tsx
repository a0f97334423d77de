/*
 * Shows why the installed version can't be used any longer, what still waits to be sent, and how
 * to get a newer version. The `way` steers the middle part: a reinstall means removing the app, so
 * unsent work is shown with a path to sign in for its author and the written steps, while the
 * other ways need just the outbox banner. The caller does the update itself through `update`.
 */
import { useState } from "react";
import { ScrollView, StyleSheet, Text } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import type { AppRelease } from "@/core/appVersion";
import { useSession } from "@/core/session";
import { ChangeButton } from "@/ui/ChangeButton";
import { useKeyboardHeight } from "@/ui/keyboard";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";
import { SignInSteps } from "../SignInSteps";
import { OutboxBanner } from "../unsent/OutboxBanner";
import { RemovalBanner } from "../unsent/RemovalBanner";
import { useUnsentWork } from "../unsent/useUnsentWork";
import { REINSTALL_TEXT, type UpdateWay, upgradeReason } from "./updateRules";

interface Props {
  own: string;
  minVersion: string;
  latest: AppRelease | null;
  way: UpdateWay;
  update(): void;
}

/** Stands in place of every screen of a version that is too old. What waits on the phone goes on being sent. */
export function UpdateRequired({ own, minVersion, latest, way, update }: Props) {
  const { colors, text } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  // The bottom padding takes the larger of the inset and the keyboard, not their sum: an inset of
  // 24 and a keyboard of 300 give 300 plus the spacing.
  const keyboard = useKeyboardHeight();
  // All three titles are built before one is picked, so without a release two of them contain
  // "undefined". They stay unseen because the button is drawn only with a release or for the
  // store, whose title names no version.
  const button = {
    store: "Обновить в RuStore",
    reinstall: `Скачать ${latest?.version}`,
    install: `Обновить до ${latest?.version}`,
  }[way];
  return (
    <ScrollView
      style={{ backgroundColor: colors.void }}
      contentContainerStyle={[
        styles.screen,
        { paddingTop: top + spacing.xl, paddingBottom: Math.max(bottom, keyboard) + spacing.xl },
      ]}
      keyboardShouldPersistTaps="handled"
    >
      <Text role="heading" style={text.title}>
        Обновите приложение
      </Text>
      <Text style={text.body}>
        Версия {own} устарела: в ней {upgradeReason(minVersion)}. Нужна {minVersion} или новее
        {way === "reinstall" ? "." : " — заявки и вход сохранятся."}
      </Text>
      {/* The profile, where it stands otherwise, can't be reached from here. */}
      {way === "reinstall" ? (
        <>
          <RemovalBanner />
          <WayToSend />
          <Text style={text.body}>{REINSTALL_TEXT}</Text>
        </>
      ) : (
        <OutboxBanner />
      )}
      {latest || way === "store" ? (
        <PrimaryButton title={button} onPress={update} />
      ) : (
        <Text style={text.body}>Ссылку на новую версию пришлёт администратор.</Text>
      )}
    </ScrollView>
  );
}

/** Work goes only under its author's name. Whoever still has some here can sign in once more before it is lost. */
function WayToSend() {
  const { user, ready, signOut } = useSession();
  // The keys of `held` are user ids. One id may come up several times, which does no harm to the
  // check below.
  const owners = useUnsentWork().flatMap(({ held }) => Object.keys(held));
  const [error, setError] = useState("");
  // With nothing unsent the list is empty, `every` is true and nothing is drawn. For user "7",
  // owners ["7"] also draw nothing, but ["7", "9"] go on. When nobody is signed in, one owner is
  // enough to go on.
  if (!ready || owners.every((owner) => owner === user?.id)) return null;
  // Another author can't sign in while this user is in. Signing out comes first, and the sign-in
  // steps follow once `user` is empty.
  if (user) return <ChangeButton secondary title="Выйти" send={signOut} taken="signsIn" />;
  return <SignInSteps error={error} setError={setError} />;
}

const styles = StyleSheet.create({
  screen: { flexGrow: 1, justifyContent: "center", gap: spacing.lg, paddingHorizontal: spacing.xl },
});
