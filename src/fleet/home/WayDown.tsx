/*
 * Draws a bar that can be pressed, with a title and an arrow down. It decides neither when to show
 * nor where to lead: the screen does both.
 */
import { StyleSheet, Text } from "react-native";
import { useRoomForTyping } from "@/ui/keyboard";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";

/** Under a long screen: names a section that stands further down, and leads there. */
export function WayDown({ title, press }: { title: string; press(): void }) {
  const { colors, text, tone } = useTheme();
  // Placed last among the styles, so that its values win over those of the bar.
  const room = useRoomForTyping();
  return (
    <Tap
      onPress={press}
      style={[styles.bar, { backgroundColor: colors.steel, borderTopColor: colors.plate }, room]}
    >
      <Text style={[text.body, tone.paper, styles.title]}>{title}</Text>
      <Text aria-hidden style={text.body}>
        ▾
      </Text>
    </Tap>
  );
}

/**
 * The title's `flex: 1` takes the free width and pushes the arrow to the far edge.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: "row",
    alignItems: "center",
    gap: spacing.md,
    minHeight: TAP_SIZE + spacing.sm,
    paddingHorizontal: spacing.xl,
    paddingVertical: spacing.sm,
    borderTopWidth: 1,
  },
  title: { flex: 1 },
});
