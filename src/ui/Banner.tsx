/*
 * Draws a bordered notice in which one tone colours the frame, the button and, except for `plain`,
 * the title. The tone goes through `TONES` to a palette key, and the theme supplies the actual
 * colour. Children stand between the text and the button, which needs an `action` to appear.
 */
import type { ReactNode } from "react";
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from "react-native";
import { evenLines } from "@/device/evenLines";
import { unbroken } from "@/model/text/texts";
import { Group } from "./Group";
import { radius, spacing, TAP_SIZE, useTheme } from "./theme";

interface Props {
  title?: string;
  body: string;
  tone: keyof typeof TONES;
  /** Faintly filled in its colour, with the text in full size: news of the record on the screen. */
  tinted?: boolean;
  /** The label of the notice's button. */
  action?: string;
  /** Its button shows a spinner and ignores taps. */
  busy?: boolean;
  /**
   * Gets no press event. With `action` but without this the button still shows, and a tap on it
   * does nothing.
   */
  onPress?(): void;
  /** Stands below the text. */
  children?: ReactNode;
  testID?: string;
}

/**
 * The keys are the tones that `Props` accepts, so a new entry here widens the prop too. `as const`
 * keeps the values as literal names, which `colors[...]` needs for its type check.
 */
const TONES = { info: "blazeText", safe: "safe", warn: "warn", crit: "crit", plain: "iron" } as const;

/** A framed notice above a screen's content. */
export function Banner({ title, body, tone, tinted, action, busy, onPress, children, testID }: Props) {
  const { colors, text } = useTheme();
  const color = colors[TONES[tone]];
  // Appends an alpha byte: 1A is 26 of 255, about 10%, so `#336699` would become `#3366991A`. This
  // needs palette colours written as six-digit hex.
  const fill = tinted ? `${color}1A` : colors.steel;
  return (
    <View testID={testID} style={[styles.box, { borderColor: color, backgroundColor: fill }]}>
      <Group>
        {!!title && (
          <Text role="heading" {...evenLines([text.heading, tone !== "plain" && { color }])}>
            {unbroken(title)}
          </Text>
        )}
        <Text style={tinted ? text.body : text.secondary}>{body}</Text>
      </Group>
      {children}
      {action && (
        <Pressable
          role="button"
          aria-label={action}
          aria-busy={Boolean(busy)}
          aria-disabled={Boolean(busy)}
          disabled={busy}
          onPress={() => onPress?.()}
          style={({ pressed }) => [
            styles.button,
            { borderColor: color, backgroundColor: pressed ? colors.iron : "transparent" },
          ]}
        >
          {busy ? (
            <ActivityIndicator color={color} />
          ) : (
            <Text style={[text.button, styles.action, { color }]}>{action}</Text>
          )}
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    gap: spacing.lg,
    padding: spacing.lg,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  button: {
    minHeight: TAP_SIZE,
    justifyContent: "center",
    paddingHorizontal: spacing.md,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  action: { textAlign: "center" },
});
