/*
 * Lists a sheet's counted cells with their quantities, then a block for each time cells were
 * returned. The list knows nothing of editing: a caller passes a function that draws the controls
 * for one line, and CellButton gives those controls a common look.
 */
import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import type { StockCellCount, StockCellLine } from "@/model/parts/cellCounts";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Tap } from "@/ui/Tap";
import { radius, spacing, TAP_SIZE, useTheme } from "@/ui/theme";
import { recountLines } from "./countRules";

/**
 * Without children the list is read-only. With them the function runs for each line and may return
 * false for a cell that has no action. The cell's code is the entry's key, so a code may stand in
 * a sheet once.
 */
interface Props {
  sheet: StockCellCount;
  /** What can be done with a cell, at its end. */
  children?(line: StockCellLine): ReactNode;
}

/** The counted cells, and those that had to be counted again. */
export function Cells({ sheet: { lines, part, recounts }, children }: Props) {
  const { text } = useTheme();
  return (
    <>
      <Entries of={lines} by={(line) => line.code}>
        {(line) => (
          <View style={styles.row}>
            <Text style={[text.body, styles.cell]}>
              {dots(line.code, `${formatNumber(line.quantity)} ${part.unit}`)}
            </Text>
            {children?.(line)}
          </View>
        )}
      </Entries>
      {recounts?.map((recount) => (
        <Lines key={recount.returnedAt} of={recountLines(recount)} />
      ))}
    </>
  );
}

interface ButtonProps {
  title: string;
  /** Filled in while it is on. */
  on?: boolean;
  disabled?: boolean;
  onPress(): void;
}

/**
 * On swaps the text's colour along with the background, because the link colour is meant for an
 * unfilled button.
 */
export function CellButton({ title, on = false, disabled, onPress }: ButtonProps) {
  const { colors, text } = useTheme();
  return (
    <Tap
      disabled={disabled}
      onPress={onPress}
      style={[styles.button, on && { backgroundColor: colors.blaze }]}
    >
      <Text style={[text.secondary, { color: on ? colors.ink : colors.blazeText }]}>{title}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", columnGap: spacing.sm },
  cell: { flexGrow: 1 },
  button: {
    minHeight: TAP_SIZE,
    justifyContent: "center",
    paddingHorizontal: spacing.sm,
    borderRadius: radius.md,
  },
});
