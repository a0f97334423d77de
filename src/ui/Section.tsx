import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { endLists } from "./Entry";
import { radius, spacing, useTheme } from "./theme";

interface Props {
  title: string;
  children: ReactNode;
}

/** A titled card. */
export function Section({ title, children }: Props) {
  const { colors, text } = useTheme();
  return (
    <View style={styles.section}>
      <Text role="heading" style={text.label}>
        {title}
      </Text>
      <View style={[styles.card, { backgroundColor: colors.steel, borderColor: colors.iron }]}>
        {endLists(children)}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  section: { marginTop: spacing.xl, gap: spacing.sm },
  card: { padding: spacing.lg, borderWidth: 1, borderRadius: radius.md },
});
