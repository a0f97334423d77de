import { Activity, type ReactNode, useContext, useRef, useState } from "react";
import type { ViewInstance } from "react-native";
import { Scroller } from "./inSight";
import { PrimaryButton } from "./PrimaryButton";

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
  const button = useRef<ViewInstance>(null);
  const { unfolds } = useContext(Scroller);
  const isOpen = block === "open";
  const folded = drops ? null : "folded";
  const content = () => (typeof children === "function" ? children(() => setBlock(null)) : children);
  return (
    <>
      <PrimaryButton
        ref={button}
        secondary
        title={isOpen ? (openTitle ?? title) : title}
        testID={testID}
        onPress={() => {
          if (!isOpen) unfolds(button);
          setBlock(isOpen ? folded : "open");
        }}
      />
      {block && <Activity mode={isOpen ? "visible" : "hidden"}>{content()}</Activity>}
    </>
  );
}
