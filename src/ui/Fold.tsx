import { type ReactNode, useState } from "react";
import { PrimaryButton } from "./PrimaryButton";

interface FoldProps {
  title: string;
  /** The button's label while the block is open. */
  openTitle?: string;
  testID?: string;
  children: ReactNode;
}

/** A button whose block exists only while it is open, so that folded content fetches nothing. */
export function Fold({ title, openTitle, testID, children }: FoldProps) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <PrimaryButton
        secondary
        title={open ? (openTitle ?? title) : title}
        testID={testID}
        onPress={() => setOpen(!open)}
      />
      {open && children}
    </>
  );
}

interface InPlaceProps {
  title: string;
  testID?: string;
  children(close: () => void): ReactNode;
}

/** A button that gives way to a form, which starts fresh at each opening. */
export function InPlace({ title, testID, children }: InPlaceProps) {
  const [open, setOpen] = useState(false);
  if (open) return children(() => setOpen(false));
  return <PrimaryButton secondary title={title} testID={testID} onPress={() => setOpen(true)} />;
}

/** One open entry per list. */
export function useOneOpen() {
  const [openId, setOpenId] = useState<string | null>(null);
  return {
    isOpen: (id: string) => openId === id,
    toggle: (id: string) => setOpenId(openId === id ? null : id),
    close: () => setOpenId(null),
  };
}
