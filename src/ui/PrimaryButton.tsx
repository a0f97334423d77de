import { useContext, useEffect } from "react";
import { ActivityIndicator, Pressable, StyleSheet, Text } from "react-native";
import { evenLines } from "@/device/evenLines";
import { unbroken } from "@/model/text/texts";
import { Scroller } from "./inSight";
import { Beside, fitsHalf } from "./SideBySide";
import { asButton } from "./shield";
import { radius, spacing, TAP_SIZE, useTheme } from "./theme";
import { useIsHeld, useIsOff } from "./underWay";

interface Props {
  title: string;
  onPress(): void;
  /** Shows a spinner and ignores taps. */
  busy?: boolean;
  disabled?: boolean;
  /** The outlined variant, whose line is dashed when disabled. */
  secondary?: boolean;
  /** For the one next step of a screen, pressed outdoors with gloves on. */
  large?: boolean;
  /** What a screen reader says in place of the title. */
  spoken?: string;
  /** "link" where the press leads out of the app. */
  role?: "button" | "link";
  testID?: string;
}

export function PrimaryButton({
  title,
  onPress,
  busy,
  disabled,
  secondary,
  large,
  spoken,
  role = "button",
  testID,
}: Props) {
  const { colors, text } = useTheme();
  const beside = useContext(Beside);
  const isHeld = useIsHeld();
  const off = Boolean(disabled || busy || isHeld);
  const isOff = useIsOff(Boolean(secondary && disabled && !busy));
  const isInRow = beside === "row" || beside === "dense";
  const isHalf =
    beside === "half" || (isInRow && (secondary || beside === "dense") && fitsHalf(title, beside));
  const look = secondary
    ? { rest: "transparent", pressed: colors.iron, title: colors.paper, spinner: colors.paper }
    : {
        // A busy one keeps its colour, on which the spinner shows in both schemes.
        rest: off && !busy ? colors.plate : colors.blaze,
        pressed: colors.blazeLight,
        title: off ? colors.smoke : colors.ink,
        spinner: colors.ink,
      };
  return (
    <Pressable
      role={role}
      aria-label={spoken ?? title}
      aria-busy={Boolean(busy)}
      aria-disabled={off}
      disabled={off}
      testID={testID}
      // Without the press event: callers take an argument as what the user entered.
      onPress={() => asButton(title, () => onPress())}
      style={({ pressed }) => [
        styles.button,
        large && styles.large,
        (beside === "cell" || beside === "half") && styles.cell,
        isInRow && (isHalf ? styles.half : styles.whole),
        isHalf && beside !== "row" && styles.dense,
        { backgroundColor: pressed ? look.pressed : look.rest },
        secondary && { borderWidth: 1, borderColor: colors.plate, borderStyle: isOff ? "dashed" : "solid" },
      ]}
    >
      {busy ? (
        <Waiting color={look.spinner} />
      ) : (
        <Text
          {...evenLines([
            text.button,
            styles.title,
            { color: look.title },
            isHalf && { fontSize: text.button.fontSize * HALF_SIZE, letterSpacing: 0 },
          ])}
        >
          {withNumber(title)}
        </Text>
      )}
    </Pressable>
  );
}

/** Once it gives way to the title, what the button has brought is there. */
function Waiting({ color }: { color: string }) {
  const { answered } = useContext(Scroller);
  useEffect(() => answered, [answered]);
  return <ActivityIndicator color={color} />;
}

/** At this share of their size most short titles fit into half the width without a break. */
const HALF_SIZE = 0.9;

/** A count never begins the second line, and a phone number is never torn in two. */
const withNumber = (title: string) =>
  unbroken(title)
    .replace(/(?<=·) (?=\d+(?!\S))| (?=\d+$)/g, "\u00A0")
    .replace(/(?<=\+\d[\d\u00A0-]+)-/g, "-\uFEFF");

const styles = StyleSheet.create({
  button: {
    alignSelf: "stretch",
    minHeight: TAP_SIZE + 4,
    justifyContent: "center",
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
    borderRadius: radius.md,
  },
  large: { minHeight: TAP_SIZE * 1.5 },
  cell: { flexGrow: 1, paddingHorizontal: spacing.sm },
  // One that is left over grows to the whole width.
  half: { flexGrow: 1, flexBasis: "40%", paddingHorizontal: spacing.sm },
  dense: { minHeight: TAP_SIZE },
  whole: { flexBasis: "100%" },
  title: { textAlign: "center" },
});
