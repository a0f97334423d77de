import { type ReactNode, useState } from "react";
import { Group } from "./Group";
import { PrimaryButton } from "./PrimaryButton";

interface Props {
  title: string;
  testID?: string;
  children(close: () => void): ReactNode;
}

/** A button that gives way to a form, which starts fresh at each opening. */
export function InPlace({ title, testID, children }: Props) {
  const [open, setOpen] = useState(false);
  return (
    <Group gap="lg">
      {open ? (
        children(() => setOpen(false))
      ) : (
        <PrimaryButton secondary title={title} testID={testID} onPress={() => setOpen(true)} />
      )}
    </Group>
  );
}
