import type { ReactNode } from "react";
import { Modal, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { radius, spacing, useTheme } from "./theme";

interface Props {
  /** What a screen reader calls it. */
  label: string;
  /** Also called by the system's way back. */
  close(): void;
  children: ReactNode;
}

/**
 * A panel that rises from below over the screen. It has no fields: on Android nothing tells a dialog how much of it the
 * keyboard covers.
 */
export function Sheet({ label, close, children }: Props) {
  const { colors } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  return (
    <Modal
      visible
      transparent
      animationType="fade"
      statusBarTranslucent
      aria-label={label}
      onRequestClose={close}
    >
      <View style={[styles.shade, { paddingTop: top }]}>
        <View
          style={[
            styles.panel,
            { backgroundColor: colors.steel, borderColor: colors.iron, paddingBottom: spacing.xl + bottom },
          ]}
        >
          {children}
        </View>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  shade: { flex: 1, justifyContent: "flex-end", backgroundColor: "rgba(0, 0, 0, 0.5)" },
  panel: {
    flexShrink: 1,
    gap: spacing.md,
    padding: spacing.xl,
    borderTopWidth: 1,
    borderTopLeftRadius: radius.lg,
    borderTopRightRadius: radius.lg,
  },
});
