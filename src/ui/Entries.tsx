import { type Key, type ReactNode, useRef } from "react";
import { StyleSheet, View, type ViewInstance } from "react-native";
import { Around } from "./inSight";
import { spacing, useTheme } from "./theme";

interface Props<T> {
  of: readonly T[];
  /** Tells the records apart; by default their `id` does. */
  by?(record: NoInfer<T>, place: number): Key;
  /** A line also sets the last one off from what follows, which must not seem to belong to it. */
  apart?: boolean;
  children(record: T, place: number): ReactNode;
}

/** The records of a list. A line sets each off from the next one, in the middle of the space that their holder leaves. */
export function Entries<T extends { id: Key }>(props: Props<T>): ReactNode;
export function Entries<T>(props: Props<T> & { by(record: NoInfer<T>, place: number): Key }): ReactNode;
export function Entries<T extends { id: Key }>({
  of: records,
  by = ({ id }) => id,
  apart,
  children,
}: Props<T>) {
  return records.map((record, place) => (
    <Entry key={by(record, place)} isFollowed={apart || place < records.length - 1}>
      {children(record, place)}
    </Entry>
  ));
}

function Entry({ isFollowed, children }: { isFollowed: boolean; children: ReactNode }) {
  const { colors } = useTheme();
  const place = useRef<ViewInstance>(null);
  return (
    <View ref={place} style={[styles.entry, isFollowed && styles.followed]}>
      <Around value={place}>{children}</Around>
      {isFollowed && <View style={[styles.line, { borderBottomColor: colors.iron }]} />}
    </View>
  );
}

const styles = StyleSheet.create({
  entry: { gap: spacing.lg },
  // The next one stands farther off than the parts of this one do from each other.
  followed: { paddingBottom: spacing.sm },
  line: {
    position: "absolute",
    right: 0,
    bottom: (spacing.sm - spacing.lg) / 2,
    left: 0,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
});
