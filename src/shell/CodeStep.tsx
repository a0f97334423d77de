/*
 * Draws the sign-in step that asks for the emailed code. It holds no state: the code lives in the
 * caller's form, and submitting, resending and going back are the caller's callbacks.
 */
import { StyleSheet, Text } from "react-native";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Lines } from "@/ui/Lines";
import { useTheme } from "@/ui/theme";

interface Props {
  form: FormStore<"code">;
  /** Where the code went. */
  email: string;
  notice: string;
  onSubmit(): void;
  onResend(): void;
  onBack(): void;
}

/**
 * The field strips everything but digits before cutting to six, so a pasted "12 34-567" becomes
 * "123456". Cutting first would lose digits to the separators.
 */
export function CodeStep({ form, email, notice, onSubmit, onResend, onBack }: Props) {
  const { text } = useTheme();
  return (
    <>
      <Text style={text.body}>Подтвердите устройство. Код отправлен на {email} — действует 10 минут.</Text>
      <FormField
        of={form}
        name="code"
        label="Код из письма"
        placeholder="000000"
        keyboardType="number-pad"
        autoComplete="one-time-code"
        autoFocus
        returnKeyType="go"
        testID="login-code"
        style={styles.code}
        shape={(typed) => typed.replace(/\D/g, "").slice(0, 6)}
        onSubmitEditing={onSubmit}
      />
      <Lines
        of={[
          { text: "Отправить код ещё раз", press: onResend, testID: "login-code-resend" },
          { text: "Ввести пароль заново", press: onBack },
          notice,
        ]}
      />
    </>
  );
}

const styles = StyleSheet.create({
  code: { letterSpacing: 8 },
});
