/*
 * Draws one low-stock row as two text blocks, the part with its place on the left and the quantity
 * with its warnings on the right. Line breaks inside nested texts stand in for separate views.
 */
import { StyleSheet, Text, View } from "react-native";
import type { StockRow } from "@/model/parts/stockRecords";
import { dots } from "@/model/text/texts";
import { makeText, spacing, themed, useTheme } from "@/ui/theme";
import { lowStockTexts } from "./lowStockRules";

/** A part that runs low in one warehouse. Two texts of several lines: hundreds of rows pass under a finger. */
export function LowStockRow({ row }: { row: StockRow }) {
  const { colors, text } = useTheme();
  const painted = makePaint(colors);
  const { part, warehouse, negative } = row;
  // The tone is also the name of a style in makePaint, so the two must change together. With
  // quantity 5 and available 0 it is "crit", although something still lies there.
  const { quantity, tone, minimum } = lowStockTexts(row);
  return (
    <View style={painted.row}>
      <Text style={painted.words}>
        {`${part.name}\n`}
        <Text style={text.caption}>{dots(part.article, warehouse.name)}</Text>
      </Text>
      <Text style={painted[tone]}>
        {quantity}
        {minimum && <Text style={text.caption}>{`\n${minimum}`}</Text>}
        {negative && <Text style={painted.count}>{"\nв минусе — проверить"}</Text>}
      </Text>
    </View>
  );
}

const makePaint = themed((colors) => {
  const { body, caption } = makeText(colors);
  // The cap leaves the part's name more than half of the row, however long the quantity's lines
  // are.
  const amount = { ...body, maxWidth: "45%", textAlign: "right" } as const;
  return {
    row: {
      flexDirection: "row",
      gap: spacing.md,
      paddingBottom: spacing.md,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.iron,
    },
    words: { ...body, flex: 1 },
    warn: { ...amount, color: colors.warn },
    crit: { ...amount, color: colors.crit },
    count: { ...caption, color: colors.crit },
  };
});
