/*
 * Draws the sign-in screen: the steps with email and password, links to recovery and registration,
 * and two demo entries. Nothing here navigates on a successful sign-in directly. The demo only
 * changes the session, and one effect watches that session and leads on once a user appears, which
 * also covers a user who was already signed in. Refusals from the steps and from the demo share
 * one error text.
 */
import { router, useLocalSearchParams } from "expo-router";
import { useEffect, useRef, useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { messageOf } from "@/core/errors";
import { webUrl } from "@/core/server";
import { useSession } from "@/core/session";
import type { DemoMode } from "@/core/signIn";
import { openLink } from "@/device/links";
import { requestTarget } from "@/model/requests/requestLinks";
import { FormScrollView } from "@/ui/FormScrollView";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { Wordmark } from "@/ui/Wordmark";
import { SignInSteps } from "./SignInSteps";

export function LoginScreen() {
  const { colors, text, tone } = useTheme();
  const { signInDemo, ended } = useSession();
  // The type is only a claim about the link: a repeated parameter arrives as an array, hence the
  // `typeof` check on the email below. Otherwise the email of the ended session is offered.
  const params = useLocalSearchParams<{ email?: string; next?: string }>();
  useLeadOn(requestTarget(params.next));
  // Undefined means that nothing has been reported yet, which differs from an empty string,
  // meaning the error was cleared.
  const [refusal, setError] = useState<string>();
  // `??` lets an empty string win, so once `setError("")` has run the notice of an expired session
  // stays away too. With `||` it would come back.
  const error = refusal ?? (ended ? "Сессия истекла, войдите заново" : "");
  const demo = useChange({
    send: (mode: DemoMode) => signInDemo(mode),
    taken: "signsIn",
    refused: (failure) => setError(messageOf(failure, "Демо сейчас недоступно")),
  });

  const openDemo = (mode: DemoMode) => {
    // Clears the earlier message before the new attempt, so an old refusal doesn't stand beside a
    // demo that is opening.
    setError("");
    demo.run(mode);
  };

  return (
    <FormScrollView style={{ backgroundColor: colors.void }} contentContainerStyle={styles.screen}>
      <Wordmark height={46} />
      <Text style={text.secondary}>Приложение сервисного инженера</Text>
      <SignInSteps
        email={typeof params.email === "string" ? params.email : ended?.email}
        error={error}
        setError={setError}
      />
      <TextLink title="Забыли пароль?" onPress={() => openLink(`${webUrl()}/forgot-password`)} />
      <Tap role="link" testID="login-register" onPress={() => router.push("/register")} style={styles.link}>
        <Text style={[text.secondary, styles.centred]}>
          Нет учётной записи? <Text style={tone.blazeText}>Зарегистрировать организацию</Text>
        </Text>
      </Tap>
      <Text style={[text.caption, styles.demo]}>
        {demo.busy ? "Открываем демо…" : "Сначала посмотреть, без регистрации:"}
      </Text>
      <View style={styles.demoLinks}>
        <TextLink
          title="демо инженера"
          testID="login-demo"
          disabled={demo.busy}
          onPress={() => openDemo("ENGINEER")}
        />
        <TextLink
          title="демо машиниста"
          testID="login-demo-operator"
          disabled={demo.busy}
          onPress={() => openDemo("OPERATOR")}
        />
      </View>
    </FormScrollView>
  );
}

/** Leads a signed-in user to the tabs, with the request he came for on top of them. */
function useLeadOn(target: ReturnType<typeof requestTarget>) {
  const { user, ready } = useSession();
  // Remembers across draws that the way on was taken. The effect runs again whenever the user or
  // the target changes, and would otherwise reset the navigation a second time.
  const led = useRef(false);
  useEffect(() => {
    if (!ready || !user || led.current) return;
    led.current = true;
    // Replacing removes the sign-in screen from the stack, so going back doesn't return to it. The
    // order matters: the request is pushed after the tabs and therefore closes onto them.
    router.replace("/(tabs)");
    // A user who must change the password gets the tabs alone, and the requested target is
    // dropped.
    if (target && !user.mustChangePassword) router.push(target);
  }, [ready, user, target]);
}

interface TextLinkProps {
  title: string;
  onPress(): void;
  disabled?: boolean;
  testID?: string;
}

/**
 * An underlined link with a full-size tap area. When disabled it ignores taps and is dimmed, as
 * both demo links are while either demo opens.
 */
function TextLink({ title, onPress, disabled, testID }: TextLinkProps) {
  const { text } = useTheme();
  return (
    <Tap role="link" disabled={disabled} testID={testID} onPress={onPress} style={styles.link}>
      <Text style={[text.secondary, styles.underlined, disabled && styles.dimmed]}>{title}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  screen: { flexGrow: 1, justifyContent: "center", gap: spacing.lg, padding: spacing.xl },
  link: { minHeight: TAP_SIZE, justifyContent: "center", alignSelf: "center", paddingHorizontal: spacing.sm },
  centred: { textAlign: "center" },
  underlined: { textDecorationLine: "underline" },
  dimmed: { opacity: 0.5 },
  demo: { paddingTop: spacing.sm, textAlign: "center" },
  demoLinks: { flexDirection: "row", flexWrap: "wrap", justifyContent: "center", columnGap: spacing.lg },
});
