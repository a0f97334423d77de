import { StyleSheet, Text, View } from "react-native";
import type { StockRow } from "@/model/parts/stockRecords";
import { dots } from "@/model/text/texts";
import { spacing, themed, useTheme } from "@/ui/theme";
import { lowStockTexts } from "./lowStockRules";

/** A part that runs low in one warehouse. */
export function LowStockRow({ row }: { row: StockRow }) {
  const { colors, text, tone } = useTheme();
  const { part, warehouse, negative } = row;
  const texts = lowStockTexts(row);
  return (
    <View style={[styles.row, makePaint(colors).row]}>
      <View style={styles.words}>
        <Text style={text.body}>{part.name}</Text>
        <Text style={text.caption}>{dots(part.article, warehouse.name)}</Text>
      </View>
      <View style={styles.amount}>
        <Text style={[text.body, tone[texts.tone]]}>{texts.quantity}</Text>
        {texts.minimum && <Text style={text.caption}>{texts.minimum}</Text>}
        {negative && <Text style={[text.caption, tone.crit]}>в минусе — проверить</Text>}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    gap: spacing.md,
    paddingVertical: spacing.md,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  words: { flex: 1, gap: spacing.xs },
  amount: { alignItems: "flex-end", maxWidth: "45%" },
});

const makePaint = themed((colors) => ({ row: { borderBottomColor: colors.iron } }));
