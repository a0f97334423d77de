import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { Tap } from "./Tap";
import { radius, spacing, TAP_SIZE, useTheme } from "./theme";

interface Props {
  title?: string;
  /** Beside the title; without it the row stays. */
  remove?(): void;
  /** What a screen reader says of the way to remove the row. */
  spoken?: string;
  children: ReactNode;
}

/** The frame of one row of a form, such as a part with its fields. */
export function RowFrame({ title, remove, spoken, children }: Props) {
  const { colors, text } = useTheme();
  return (
    <View style={[styles.frame, { borderColor: colors.iron }]}>
      {title && (
        <View style={styles.head}>
          <Text style={[text.caption, styles.title]}>{title}</Text>
          {remove && (
            <Tap aria-label={spoken} onPress={remove} style={styles.remove}>
              <Text style={[text.secondary, { color: colors.crit }]}>Убрать</Text>
            </Tap>
          )}
        </View>
      )}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { gap: spacing.lg, padding: spacing.md, borderWidth: 1, borderRadius: radius.md },
  // What is tapped reaches into the room around the title, which stays as near to its fields as without it.
  head: { flexDirection: "row", alignItems: "center", gap: spacing.md, marginVertical: -spacing.sm },
  title: { flex: 1, paddingVertical: spacing.sm },
  remove: { minHeight: TAP_SIZE, justifyContent: "center" },
});
