import { Activity, type ReactNode, useContext, useState } from "react";
import { StyleSheet, View } from "react-native";
import { usePressedPlace } from "./inSight";
import { PrimaryButton } from "./PrimaryButton";
import { Beside, fitsHalf } from "./SideBySide";
import { spacing } from "./theme";

interface Props {
  title: string;
  /** The button's label while the block is open. */
  openTitle?: string;
  /** The user has come for what is in it. */
  startsOpen?: boolean;
  /** Folding up is its way back: what was typed is dropped. */
  drops?: boolean;
  testID?: string;
  children: ReactNode | ((close: () => void) => ReactNode);
}

/**
 * A button whose block exists from its first opening on. Folded up it rests and fetches nothing, but keeps what was
 * typed: the button is easily hit by mistake. Once the block closes itself, the next opening starts afresh.
 */
export function Fold({ title, openTitle, startsOpen = false, drops = false, testID, children }: Props) {
  const [block, setBlock] = useState<"open" | "folded" | null>(startsOpen ? "open" : null);
  const isOpen = block === "open";
  const folded = drops ? null : "folded";
  const content = () => (typeof children === "function" ? children(() => setBlock(null)) : children);
  const isDense = useContext(Beside) === "dense";
  const isHalf = isDense && !isOpen && fitsHalf(title, "dense");
  const parts = (
    <>
      <PrimaryButton
        secondary
        title={isOpen ? (openTitle ?? title) : title}
        testID={testID}
        onPress={() => setBlock(isOpen ? folded : "open")}
      />
      {block && <Activity mode={isOpen ? "visible" : "hidden"}>{content()}</Activity>}
    </>
  );
  return (
    <View {...usePressedPlace()} style={[styles.fold, isDense && (isHalf ? styles.half : styles.whole)]}>
      {isDense ? <Beside value={isHalf ? "half" : null}>{parts}</Beside> : parts}
    </View>
  );
}

const styles = StyleSheet.create({
  fold: { gap: spacing.lg },
  half: { flexGrow: 1, flexBasis: "40%" },
  whole: { flexBasis: "100%" },
});
