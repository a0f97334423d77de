/*
 * Draws the email and password fields of the sign-in. What is typed lives in the caller's form
 * store and so outlasts this step; only the visibility of the password is kept here.
 */
import { useState } from "react";
import { StyleSheet, Text, useWindowDimensions, View } from "react-native";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";

interface Props {
  form: FormStore<"email" | "password">;
  /**
   * Called by the keyboard's "go" key on the password. The visible submit button belongs to the
   * caller.
   */
  onSubmit(): void;
}

export function PasswordStep({ form, onSubmit }: Props) {
  const { colors, text } = useTheme();
  // Starts as hidden on each mount, so whoever comes back from the code step finds the password
  // covered again.
  const [shown, setShown] = useState(false);
  // The toggle's label grows with the system's font size, so the room kept free for it grows too:
  // 88 at scale 1, 132 at 1.5. Otherwise a long password would run under the label.
  const { fontScale } = useWindowDimensions();
  return (
    <>
      <FormField
        of={form}
        name="email"
        label="Электронная почта"
        placeholder="ivanov@example.ru"
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="username"
        testID="login-email"
      />
      <View>
        <FormField
          of={form}
          name="password"
          label="Пароль"
          secureTextEntry={!shown}
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="current-password"
          returnKeyType="go"
          testID="login-password"
          style={{ paddingRight: TOGGLE_WIDTH * fontScale }}
          onSubmitEditing={onSubmit}
        />
        <Tap
          role="button"
          aria-label={shown ? "Скрыть пароль" : "Показать пароль"}
          testID="login-password-visibility"
          onPress={() => setShown(!shown)}
          style={styles.toggle}
        >
          <Text style={[text.caption, { color: colors.blazeText }]}>{shown ? "Скрыть" : "Показать"}</Text>
        </Tap>
      </View>
    </>
  );
}

/**
 * Shared by the toggle's least width and the field's right padding, which have to match.
 */
const TOGGLE_WIDTH = 88;

const styles = StyleSheet.create({
  toggle: {
    position: "absolute",
    right: 0,
    bottom: 0,
    minWidth: TOGGLE_WIDTH,
    height: TAP_SIZE,
    alignItems: "center",
    justifyContent: "center",
    paddingHorizontal: spacing.sm,
  },
});
