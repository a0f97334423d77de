import { type ReactNode, useContext, useRef, useState } from "react";
import type { ViewInstance } from "react-native";
import { Scroller } from "./inSight";
import { PrimaryButton } from "./PrimaryButton";

interface Props {
  title: string;
  /** The button's label while the block is open. */
  openTitle?: string;
  testID?: string;
  children: ReactNode | ((close: () => void) => ReactNode);
}

/** A button whose block exists only while it is open, so that folded content fetches nothing. */
export function Fold({ title, openTitle, testID, children }: Props) {
  const [open, setOpen] = useState(false);
  const button = useRef<ViewInstance>(null);
  const { unfolds } = useContext(Scroller);
  const content = () => (typeof children === "function" ? children(() => setOpen(false)) : children);
  return (
    <>
      <PrimaryButton
        ref={button}
        secondary
        title={open ? (openTitle ?? title) : title}
        testID={testID}
        onPress={() => {
          if (!open) unfolds(button);
          setOpen(!open);
        }}
      />
      {open && content()}
    </>
  );
}
