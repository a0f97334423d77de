import { useState } from "react";
import { Pressable, StyleSheet, Text, View } from "react-native";
import { Field } from "@/ui/Field";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";

interface Props {
  email: string;
  password: string;
  onEmail(email: string): void;
  onPassword(password: string): void;
  onSubmit(): void;
}

export function PasswordStep({ email, password, onEmail, onPassword, onSubmit }: Props) {
  const { colors, text } = useTheme();
  const [shown, setShown] = useState(false);
  return (
    <>
      <Field
        label="Электронная почта"
        placeholder="ivanov@example.ru"
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="username"
        testID="login-email"
        value={email}
        onChangeText={onEmail}
      />
      <View>
        <Field
          label="Пароль"
          secureTextEntry={!shown}
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="current-password"
          returnKeyType="go"
          testID="login-password"
          style={styles.password}
          value={password}
          onChangeText={onPassword}
          onSubmitEditing={onSubmit}
        />
        <Pressable
          role="button"
          aria-label={shown ? "Скрыть пароль" : "Показать пароль"}
          testID="login-password-visibility"
          onPress={() => setShown(!shown)}
          style={styles.toggle}
        >
          <Text style={[text.caption, { color: colors.blazeText }]}>{shown ? "Скрыть" : "Показать"}</Text>
        </Pressable>
      </View>
    </>
  );
}

const TOGGLE_WIDTH = 88;

const styles = StyleSheet.create({
  password: { paddingRight: TOGGLE_WIDTH },
  toggle: {
    position: "absolute",
    right: 0,
    bottom: 0,
    width: TOGGLE_WIDTH,
    height: TAP_SIZE,
    alignItems: "center",
    justifyContent: "center",
    paddingHorizontal: spacing.sm,
  },
});
