import { Children, createContext, type ReactNode } from "react";
import { StyleSheet, useWindowDimensions, View } from "react-native";
import { spacing } from "./theme";

/** Letters this much larger than usual need the whole width. */
const LARGE_TEXT = 1.3;

/** Whether a button stands beside another: then it is as tall, also when only the other's title breaks. */
export const IsBeside = createContext(false);

/** Equal columns. With large letters they stand below each other, so that no word breaks. */
export function SideBySide({ children }: { children: ReactNode }) {
  const isLarge = useWindowDimensions().fontScale > LARGE_TEXT;
  return (
    <IsBeside value={!isLarge}>
      <View style={isLarge ? styles.column : styles.row}>
        {Children.map(children, (child) => child && <View style={!isLarge && styles.cell}>{child}</View>)}
      </View>
    </IsBeside>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", columnGap: spacing.sm },
  column: { rowGap: spacing.sm },
  cell: { flex: 1 },
});
