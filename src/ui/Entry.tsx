import {
  createContext,
  Fragment,
  isValidElement,
  type ReactElement,
  type ReactNode,
  useContext,
  useRef,
} from "react";
import { StyleSheet, View, type ViewInstance } from "react-native";
import { Around } from "./inSight";
import { spacing, useTheme } from "./theme";

const IsLast = createContext(false);

/** One record of a list. A line sets it off from the next one, in the middle of the space that their holder leaves. */
export function Entry({ children, testID }: { children: ReactNode; testID?: string }) {
  const { colors } = useTheme();
  const isLast = useContext(IsLast);
  const place = useRef<ViewInstance>(null);
  return (
    <View ref={place} testID={testID} style={[styles.entry, !isLast && styles.followed]}>
      <Around value={place}>{children}</Around>
      {!isLast && <View style={[styles.line, { borderBottomColor: colors.iron }]} />}
    </View>
  );
}

/**
 * Tells the last entry of each list among these children that no other follows. `Section` and `Loaded` do it for what
 * stands in them.
 */
export function endLists(children: ReactNode): ReactNode {
  if (!Array.isArray(children)) return children;
  const nodes: readonly ReactNode[] = children;
  // A list made from data has keys; what is written side by side in JSX has none.
  if (!nodes.some(hasKey)) {
    return nodes.map((node, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they stand where they are written
      <Fragment key={index}>{endLists(node)}</Fragment>
    ));
  }
  const last = nodes.findLastIndex(Boolean);
  return nodes.map((node, index) =>
    hasKey(node) ? (
      <IsLast key={node.key} value={index === last}>
        {node}
      </IsLast>
    ) : (
      node
    ),
  );
}

const hasKey = (node: ReactNode): node is ReactElement => isValidElement(node) && node.key !== null;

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
