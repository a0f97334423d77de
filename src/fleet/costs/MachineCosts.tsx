import { router } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { roundedAmount } from "@/equipment/plan/planRules";
import { dots } from "@/model/text/texts";
import { Lines } from "@/ui/Lines";
import { Tap } from "@/ui/Tap";
import { radius, spacing, themed, useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";
import type { MachineCostRow } from "./costRecords";
import { machineLines } from "./costTexts";

/** What one machine cost; it opens the machine's card. */
export function MachineCosts({ row }: { row: MachineCostRow }) {
  const { colors, text } = useTheme();
  const isLarge = useLargeText();
  const { id, inventoryNumber, manufacturer, model } = row.equipment;
  return (
    <Tap
      role="link"
      onPress={() => router.push(`/equipment/${id}`)}
      style={[styles.card, makePaint(colors).card]}
    >
      <View style={!isLarge && styles.head}>
        <Text style={[text.body, !isLarge && styles.name]}>
          {dots(inventoryNumber, `${manufacturer} ${model}`)}
        </Text>
        <Text style={text.body}>{roundedAmount(row.total)}</Text>
      </View>
      <Lines of={machineLines(row)} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.xs, padding: spacing.lg, borderWidth: 1, borderRadius: radius.md },
  head: { flexDirection: "row", gap: spacing.md },
  name: { flex: 1 },
});

const makePaint = themed((colors) => ({
  card: { borderColor: colors.iron, backgroundColor: colors.steel },
}));
