import { type ReactNode, useState } from "react";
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
  const content = () => (typeof children === "function" ? children(() => setOpen(false)) : children);
  return (
    <>
      <PrimaryButton
        secondary
        title={open ? (openTitle ?? title) : title}
        testID={testID}
        onPress={() => setOpen(!open)}
      />
      {open && content()}
    </>
  );
}
