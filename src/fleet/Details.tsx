import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { Group } from "@/ui/Group";
import { type Line, Lines } from "@/ui/Lines";
import { Tap } from "@/ui/Tap";
import { spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import type { useOneOpen } from "@/ui/useOneOpen";

interface Props {
  /** What is known without opening. */
  of: readonly Line[];
  id: string;
  /** The list in which at most one is open. */
  among: ReturnType<typeof useOneOpen>;
  disabled?: boolean;
  /** Drawn while it is open. */
  children(): ReactNode;
}

/** A record or a figure that opens at a tap, with what stands behind it. */
export function Details({ of: lines, id, among, disabled, children }: Props) {
  const { text } = useTheme();
  const isOpen = among.isOpen(id);
  return (
    <>
      <Tap
        aria-expanded={isOpen}
        aria-disabled={disabled}
        disabled={disabled}
        onPress={() => among.toggle(id)}
        style={styles.head}
      >
        <View style={styles.lines}>
          <Lines of={lines} />
        </View>
        {!disabled && (
          <Text aria-hidden style={text.body}>
            {isOpen ? "▴" : "▾"}
          </Text>
        )}
      </Tap>
      {isOpen && <Group gap="sm">{children()}</Group>}
    </>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: "row", alignItems: "center", gap: spacing.md, minHeight: TAP_SIZE },
  lines: { flex: 1 },
});
