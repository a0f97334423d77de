import { Redirect, router } from "expo-router";
import { StyleSheet, Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError, messageOf } from "@/core/errors";
import { useSession } from "@/core/session";
import { tell } from "@/device/dialogs";
import { ChangeButton } from "@/ui/ChangeButton";
import { ErrorText } from "@/ui/Failure";
import { Field } from "@/ui/Field";
import { FormScrollView } from "@/ui/FormScrollView";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { spacing, useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { type PasswordForm, passwordFormErrors, passwordFormReady } from "./passwordRules";

/** Replaces a password that an administrator issued, or one that the user wants to change. */
export function ChangePasswordScreen() {
  const { text } = useTheme();
  const { user, ready, signIn, signOut } = useSession();
  const { values, field } = useForm({ current: "", next: "", repeat: "" });
  const temporary = user?.mustChangePassword ?? false;
  const errors = passwordFormErrors(values);

  const change = useChange({
    send: (form: PasswordForm) =>
      api(at("auth", "change-password"), {
        method: "POST",
        body: { currentPassword: form.current, newPassword: form.next },
      }),
    refused: "here",
    // The old password is gone from here on: whatever goes wrong now must not lead back to the form.
    done: async (_answer, form) => {
      if (!user) return;
      const challenge = await signIn(user.email, form.next).catch(async () => {
        await tell("Пароль изменён", "Войдите с новым паролем");
        return "failed";
      });
      if (challenge) await signOut();
      else router.replace("/(tabs)");
    },
  });
  const submit = () => {
    if (user && passwordFormReady(values)) change.run(values);
  };

  // Also when the server no longer renews the sign-in: without a user there is no way on from here.
  if (ready && !user) return <Redirect href="/login" />;
  return (
    <FormScrollView contentContainerStyle={[styles.screen, temporary && styles.centred]}>
      {temporary && (
        <>
          <Text role="heading" style={text.title}>
            Смените пароль
          </Text>
          <Text style={text.body}>
            Этот пароль выдал администратор. Придумайте свой — не короче 10 символов, с буквами и цифрами.
          </Text>
        </>
      )}
      <Field
        label={temporary ? "Временный пароль" : "Текущий пароль"}
        secureTextEntry
        autoCapitalize="none"
        autoComplete="current-password"
        {...field("current")}
      />
      <Field
        label="Новый пароль"
        hint="Не менее 10 символов, буквы и цифры"
        error={errors.next}
        secureTextEntry
        autoCapitalize="none"
        autoComplete="new-password"
        {...field("next")}
      />
      <Field
        label="Новый пароль ещё раз"
        error={errors.repeat}
        secureTextEntry
        autoCapitalize="none"
        autoComplete="new-password"
        returnKeyType="go"
        onSubmitEditing={submit}
        {...field("repeat")}
      />
      {change.error && <ErrorText text={refusalText(change.error, temporary)} />}
      <PrimaryButton
        title="Сменить пароль"
        busy={change.busy || change.ok}
        disabled={!passwordFormReady(values)}
        onPress={submit}
      />
      {temporary && <ChangeButton secondary title="Выйти" send={signOut} />}
    </FormScrollView>
  );
}

function refusalText(error: Error, temporary: boolean): string {
  if (error instanceof ApiError && error.code === "INVALID_CREDENTIALS") {
    return `${temporary ? "Временный" : "Текущий"} пароль указан неверно`;
  }
  return messageOf(error, "Пароль не изменён");
}

const styles = StyleSheet.create({
  screen: { flexGrow: 1, padding: spacing.lg },
  centred: { justifyContent: "center", gap: spacing.xs },
});
