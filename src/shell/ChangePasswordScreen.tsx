import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useSession } from "@/core/session";
import { isPasswordOf } from "@/core/signIn";
import { tell } from "@/device/dialogs";
import { ChangeButton } from "@/ui/ChangeButton";
import { FormField } from "@/ui/FormField";
import { FormScreen } from "@/ui/FormScreen";
import { Group } from "@/ui/Group";
import { startOver } from "@/ui/startOver";
import { ToSignIn } from "@/ui/ToSignIn";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { useForm } from "@/ui/useForm";
import { useGoOn } from "@/ui/useGoOn";
import { type PasswordForm, passwordFormErrors, passwordFormLacks, passwordFormReady } from "./passwordRules";

/** Replaces a password that an administrator issued, or one that the user wants to change. */
export function ChangePasswordScreen() {
  const { text } = useTheme();
  const { user, ready, signIn, signOut } = useSession();
  const goOn = useGoOn();
  const form = useForm({ current: "", next: "", repeat: "" });
  const temporary = user?.mustChangePassword ?? false;
  const currentName = temporary ? "Временный пароль" : "Текущий пароль";

  const change = useChange({
    send: async ({ current, next }: PasswordForm) => {
      const body = { currentPassword: current, newPassword: next };
      await api(at("auth", "change-password"), { method: "POST", body }).catch(async (failure) => {
        // After a lost answer the old password is refused, and nothing but the new one tells why.
        if (!user || !(await isPasswordOf(user.email, next).catch(() => false))) throw failure;
      });
    },
    taken: "signsIn",
    refused: ["here", "Пароль не изменён"],
    refusedAs: { INVALID_CREDENTIALS: ["current", `${currentName} указан неверно`] },
    // The old password is gone from here on: whatever goes wrong now must not lead back to the form.
    done: async (_answer, { next }) => {
      if (!user) return;
      const hindrance = await signIn(user.email, next).catch(() => "failed");
      if (!hindrance) return goOn(() => startOver("/(tabs)"));
      await tell("Пароль изменён", "Войдите с новым паролем");
      await signOut();
    },
  });
  // The sign-in with the new password is still under way after the change.
  const shown = { ...change, busy: change.busy || change.ok };
  const body = (typed: PasswordForm) => (user && passwordFormReady(typed) ? typed : null);
  const submit = () => {
    const passwords = body(form.get());
    if (passwords) change.run(passwords);
  };

  // Also when the server no longer renews the sign-in: without a user there is no way on from here.
  if (ready && !user) return <ToSignIn />;
  return (
    <FormScreen of={form} body={body} lacks={passwordFormLacks} change={shown} save="Сменить пароль">
      {temporary && (
        <Group>
          <Text role="heading" style={text.title}>
            Смените пароль
          </Text>
          <Text style={text.body}>
            Этот пароль выдал администратор. Придумайте свой — не короче 10 символов, с буквами и цифрами.
          </Text>
        </Group>
      )}
      <FormField
        of={form}
        name="current"
        label={currentName}
        secureTextEntry
        autoCapitalize="none"
        autoComplete="current-password"
      />
      <FormField
        of={form}
        name="next"
        label="Новый пароль"
        hint="Не менее 10 символов, буквы и цифры"
        error={(typed) => passwordFormErrors(typed).next}
        secureTextEntry
        autoCapitalize="none"
        autoComplete="new-password"
      />
      <FormField
        of={form}
        name="repeat"
        label="Новый пароль ещё раз"
        error={(typed) => passwordFormErrors(typed).repeat}
        secureTextEntry
        autoCapitalize="none"
        autoComplete="new-password"
        returnKeyType="go"
        onSubmitEditing={submit}
      />
      {temporary && <ChangeButton secondary title="Выйти" send={signOut} taken="signsIn" />}
    </FormScreen>
  );
}
