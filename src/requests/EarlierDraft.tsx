import { type ReactNode, useEffect, useEffectEvent, useState } from "react";
import { readDraft } from "@/core/drafts";
import { formatDateTime } from "@/model/time/dates";
import { Lines } from "@/ui/Lines";

/** What was typed over a record and not saved. */
export interface EditDraft<Typed> {
  typed: Typed;
  /** What the record had as the form began, where the form compares it: a colleague may have changed it since. */
  began?: { sent: unknown };
  savedAt: string;
}

interface Props<Typed> {
  file: string;
  /** Whether the record lacks it still: a save whose answer was lost may have arrived. */
  isNews(typed: Typed): boolean;
  children(draft: EditDraft<Typed> | null): ReactNode;
}

/** A form that opens with what an earlier one has left on the phone, and says so. */
export function EarlierDraft<Typed>({ file, isNews, children }: Props<Typed>) {
  const [draft, setDraft] = useState<EditDraft<Typed> | null>();
  const open = useEffectEvent((stored: EditDraft<Typed> | null) => {
    // The form keeps what it has when the screen is returned to.
    if (draft === undefined) setDraft(stored?.typed && isNews(stored.typed) ? stored : null);
  });
  useEffect(() => {
    readDraft(file).then(
      (stored) => open(stored as EditDraft<Typed> | null),
      () => open(null),
    );
  }, [file]);
  if (draft === undefined) return null;
  return (
    <>
      {draft && (
        <Lines
          of={[
            {
              text: `Черновик от ${formatDateTime(draft.savedAt)} — проверьте и сохраните.`,
              kind: "secondary",
              tone: "warn",
            },
          ]}
        />
      )}
      {children(draft)}
    </>
  );
}
