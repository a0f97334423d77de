import type { ReactNode } from "react";
import { Pressable, type PressableProps, StyleSheet, View } from "react-native";
import { radius, spacing, TAP_SIZE, themed, useTheme } from "./theme";

interface Props extends Omit<PressableProps, "style" | "children"> {
  /** The colour of its frame, where it stands out among the others. */
  frame?: "iron" | "blaze" | "crit";
  /** In the same frame, below what a tap opens. */
  foot?: ReactNode;
  children: ReactNode;
}

/** A record of a list in a frame of its own, which a tap opens. Without `onPress` it is only read. */
export function RecordRow({ frame = "iron", foot, children, ...press }: Props) {
  const painted = makePaint(useTheme().colors);
  const framed = [styles.frame, painted[frame]];
  const own = [styles.record, !foot && framed];
  const record = press.onPress ? (
    <Pressable role="button" {...press} style={({ pressed }) => [own, pressed && painted.pressed]}>
      {children}
    </Pressable>
  ) : (
    <View style={own}>{children}</View>
  );
  if (!foot) return record;
  return (
    <View style={framed}>
      {record}
      <View style={styles.foot}>{foot}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { borderWidth: 1, borderRadius: radius.md },
  // Up to the edges of the frame, all of which opens the record.
  record: { minHeight: TAP_SIZE, justifyContent: "center", gap: spacing.sm, padding: spacing.md },
  foot: { gap: spacing.md, padding: spacing.md, paddingTop: 0 },
});

const makePaint = themed((colors) => ({
  iron: { borderColor: colors.iron, backgroundColor: colors.steel },
  blaze: { borderColor: colors.blaze, backgroundColor: colors.steel },
  crit: { borderColor: colors.crit, backgroundColor: colors.steel },
  pressed: { backgroundColor: colors.iron },
}));
