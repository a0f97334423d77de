/*
 * Draws the sum box of the close form. The caller's `figures` turns the typed texts into amounts,
 * `useRule` runs it on the form, and the outcome becomes rows, a total and that total in words.
 * Nothing is added up here: the total is shown as given.
 */
import { StyleSheet, Text, View } from "react-native";
import { amountInWords } from "@/model/money/amountInWords";
import { formatMoney, formatMoneyWithCurrency } from "@/model/money/money";
import { FONT } from "@/ui/fonts";
import type { FormStore } from "@/ui/formStore";
import { Row } from "@/ui/Row";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";
import type { ActFigures } from "./actFigures";
import type { CloseTexts } from "./closeForm";

interface Props {
  form: FormStore;
  /**
   * Has to give plain data, since its outcome passes through JSON. Labels double as React keys, so
   * two rows must not share one. Amounts are kopecks: a total of 15000 reads 150,00 ₽.
   */
  figures(texts: CloseTexts): ActFigures;
  /**
   * Only adds the note at the bottom; whether a VAT row appears depends on `figures`.
   */
  selfEmployed: boolean;
}

export function CloseTotals({ form, figures, selfEmployed }: Props) {
  const { colors, text } = useTheme();
  // As a text, so that only changed figures are drawn anew.
  const { rows, total }: ActFigures = JSON.parse(useRule(form, (texts) => JSON.stringify(figures(texts))));
  return (
    <View
      testID="close-totals"
      style={[styles.box, { backgroundColor: colors.steel, borderColor: colors.iron }]}
    >
      {rows.map(({ label, amount }) => (
        <Row key={label} label={label} value={formatMoney(amount)} />
      ))}
      <View style={[styles.total, { borderTopColor: colors.plate }]}>
        <Text style={text.heading}>К оплате</Text>
        <Text style={[text.heading, styles.sum]}>{formatMoneyWithCurrency(total)}</Text>
      </View>
      <Text style={text.caption}>{amountInWords(total)}</Text>
      {selfEmployed && (
        <Text style={text.caption}>
          Без НДС — налог на профессиональный доход. Чек в «Мой налог» пробейте сами.
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    padding: spacing.lg,
    gap: spacing.md,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  total: {
    flexDirection: "row",
    justifyContent: "space-between",
    paddingTop: spacing.md,
    borderTopWidth: 1,
  },
  sum: { fontFamily: FONT.bodySemi },
});
