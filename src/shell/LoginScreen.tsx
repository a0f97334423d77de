import { router, useLocalSearchParams } from "expo-router";
import { useEffect, useRef, useState } from "react";
import { StyleSheet, Text, View } from "react-native";
import { messageOf } from "@/core/errors";
import { webUrl } from "@/core/server";
import { useSession } from "@/core/session";
import type { DemoMode, LoginChallenge } from "@/core/signIn";
import { openLink } from "@/device/links";
import { ErrorText } from "@/ui/ErrorText";
import { FormScrollView } from "@/ui/FormScrollView";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { Wordmark } from "@/ui/Wordmark";
import { CodeStep } from "./CodeStep";
import { PasswordStep } from "./PasswordStep";
import { requestTarget } from "./requestLinks";

export function LoginScreen() {
  const { colors, text, tone } = useTheme();
  const { signIn, verifyCode, resendCode, signInDemo } = useSession();
  const params = useLocalSearchParams<{ email?: string; next?: string }>();
  useLeadOn(requestTarget(params.next));

  const form = useForm({
    email: typeof params.email === "string" ? params.email : "",
    password: "",
    code: "",
  });
  const [challenge, setChallenge] = useState<LoginChallenge | null>(null);
  const [notice, setNotice] = useState("");
  const [error, setError] = useState("");
  const showError = (fallback: string) => (failure: Error) => setError(messageOf(failure, fallback));

  const openChallenge = (next: LoginChallenge | null, news = "") => {
    setChallenge(next);
    form.fill({ password: "", code: "" });
    setNotice(news);
  };
  const enter = useChange({
    send: ({ email, password }: Credentials) => signIn(email.trim(), password),
    done: (next) => next && openChallenge(next),
    refused: showError("Не удалось войти"),
  });
  const confirm = useChange({
    send: ({ id, code }: { id: string; code: string }) => verifyCode(id, code),
    refused: showError("Не удалось войти"),
  });
  const resend = useChange({
    send: ({ id }: LoginChallenge) => resendCode(id),
    done: (next, shown) => openChallenge(next, `Новый код отправлен на ${shown.email}`),
    refused: showError("Не удалось отправить код"),
  });
  const demo = useChange({
    send: (mode: DemoMode) => signInDemo(mode),
    refused: showError("Демо сейчас недоступно"),
  });

  const submit = () => {
    const { email, password, code } = form.get();
    const missing = challenge
      ? !/^\d{6}$/.test(code) && "Код — 6 цифр из письма"
      : !(email.trim() && password) && "Введите почту и пароль";
    setError(missing || "");
    if (missing) return;
    if (challenge) confirm.run({ id: challenge.id, code });
    else enter.run({ email, password });
  };
  const openDemo = (mode: DemoMode) => {
    setError("");
    demo.run(mode);
  };

  return (
    <FormScrollView style={{ backgroundColor: colors.void }} contentContainerStyle={styles.screen}>
      <Wordmark height={46} />
      <Text style={[text.secondary, styles.subtitle]}>Приложение сервисного инженера</Text>
      {challenge ? (
        <CodeStep
          form={form}
          email={challenge.email}
          notice={error ? "" : notice}
          onSubmit={submit}
          onResend={() => {
            setError("");
            setNotice("");
            resend.run(challenge);
          }}
          onBack={() => {
            setError("");
            openChallenge(null);
          }}
        />
      ) : (
        <PasswordStep form={form} onSubmit={submit} />
      )}
      {!!error && <ErrorText text={error} />}
      <PrimaryButton
        title={challenge ? "Подтвердить вход" : "Войти"}
        busy={enter.busy || confirm.busy}
        testID="login-submit"
        onPress={submit}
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

type Credentials = Record<"email" | "password", string>;

/** Leads a signed-in user to the tabs, with the request he came for on top of them. */
function useLeadOn(target: ReturnType<typeof requestTarget>) {
  const { user, ready } = useSession();
  const led = useRef(false);
  useEffect(() => {
    if (!ready || !user || led.current) return;
    led.current = true;
    router.replace("/(tabs)");
    if (target && !user.mustChangePassword) router.push(target);
  }, [ready, user, target]);
}

interface TextLinkProps {
  title: string;
  onPress(): void;
  disabled?: boolean;
  testID?: string;
}

function TextLink({ title, onPress, disabled, testID }: TextLinkProps) {
  const { text } = useTheme();
  return (
    <Tap role="link" disabled={disabled} testID={testID} onPress={onPress} style={styles.link}>
      <Text style={[text.secondary, styles.underlined, disabled && styles.dimmed]}>{title}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  screen: { flexGrow: 1, justifyContent: "center", padding: spacing.xl },
  subtitle: { marginTop: spacing.sm, marginBottom: spacing.sm },
  link: { minHeight: TAP_SIZE, justifyContent: "center", alignSelf: "center", paddingHorizontal: spacing.sm },
  centred: { textAlign: "center" },
  underlined: { textDecorationLine: "underline" },
  dimmed: { opacity: 0.5 },
  demo: { marginTop: spacing.xl, textAlign: "center" },
  demoLinks: { flexDirection: "row", flexWrap: "wrap", justifyContent: "center", columnGap: spacing.lg },
});
