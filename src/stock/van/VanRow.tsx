import { StyleSheet, Text, View } from "react-native";
import type { VehicleStockRow } from "@/model/parts/stockRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import type { FormStore } from "@/ui/formStore";
import { QuantityInput } from "@/ui/QuantityInput";
import { radius, spacing, themed, useTheme } from "@/ui/theme";
import { useLargeText } from "@/ui/useLargeText";
import { leftText } from "./vanRules";

interface Props {
  row: VehicleStockRow;
  /** The user has more than one van. */
  named: boolean;
  /** Where the quantities of a refill are typed; nothing while none is asked for. */
  form: FormStore | null;
}

/** A part in the van: what is left of it, or how much to bring. */
export function VanRow({ row, named, form }: Props) {
  const { colors, text, tone } = useTheme();
  const { part, warehouse, available, reserved } = row;
  const isLarge = useLargeText();
  const words = (
    <View style={styles.words}>
      <Text style={text.body}>{part.name}</Text>
      <Text style={text.caption}>{dots(part.article, named && warehouse.name)}</Text>
    </View>
  );
  return (
    <View style={[styles.card, makePaint(colors).card]}>
      {form ? (
        <QuantityInput
          of={form}
          name={part.id}
          label={`Сколько привезти: ${part.name}`}
          placeholder={part.unit}
        >
          {words}
        </QuantityInput>
      ) : (
        <View style={!isLarge && styles.row}>
          <View style={!isLarge && styles.beside}>{words}</View>
          <View style={!isLarge && styles.left}>
            <Text style={[text.body, available <= 0 && tone.crit]}>{leftText(row)}</Text>
            {reserved > 0 && <Text style={text.caption}>{`ещё ${formatNumber(reserved)} под заявки`}</Text>}
          </View>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { padding: spacing.md, borderWidth: 1, borderRadius: radius.md },
  row: { flexDirection: "row", alignItems: "center", gap: spacing.md },
  words: { gap: spacing.xs },
  beside: { flex: 1 },
  left: { alignItems: "flex-end", maxWidth: "45%" },
});

const makePaint = themed((colors) => ({
  card: { borderColor: colors.iron, backgroundColor: colors.steel },
}));
