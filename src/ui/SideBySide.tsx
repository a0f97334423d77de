import { Children, createContext, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { spacing } from "./theme";
import { useLargeText } from "./useLargeText";

/**
 * How a button stands beside another: `cell` in a column of its own, as tall as the other also when only that one's
 * title breaks; `row` as wide as its title needs, half or the whole, and `dense` half wherever it fits; `half` within
 * one half of such a row.
 */
export const Beside = createContext<"cell" | "row" | "dense" | "half" | null>(null);

/** Whether a title takes two lines at most in half the width of a phone. */
export const fitsHalf = (title: string, beside: "row" | "dense") =>
  title.length <= (beside === "dense" ? 26 : 20);

interface Props {
  /**
   * They are buttons that follow one another: short outlined ones stand in twos, any other has a row of its own, and
   * one that draws nothing leaves no hole. `dense`: all that fit stand in twos, to keep what is below them in sight.
   */
  buttons?: boolean | "dense";
  children: ReactNode;
}

/** Equal columns. With large letters they stand below each other, so that no word breaks. */
export function SideBySide({ buttons, children }: Props) {
  const isLarge = useLargeText();
  const count = Children.toArray(children).length;
  // An empty view would still take up a place in its holder.
  if (count === 0) return null;
  if (isLarge || buttons) {
    // A button alone looks like any other.
    const isColumn = isLarge || count === 1;
    return (
      <Beside value={isColumn ? null : buttons === "dense" ? "dense" : "row"}>
        <View style={isColumn ? styles.column : styles.wrap}>{children}</View>
      </Beside>
    );
  }
  return (
    <Beside value="cell">
      <View style={styles.row}>
        {Children.map(children, (child) => child && <View style={styles.cell}>{child}</View>)}
      </View>
    </Beside>
  );
}

/** What a button among such buttons has opened. It has the whole width. */
export function BelowButton({ children }: { children: ReactNode }) {
  return (
    <Beside value={null}>
      <View style={styles.below}>{children}</View>
    </Beside>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", columnGap: spacing.sm },
  cell: { flex: 1 },
  wrap: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  column: { rowGap: spacing.sm },
  below: { width: "100%", gap: spacing.lg },
});
