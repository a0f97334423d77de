import type { QueryKey } from "@tanstack/react-query";
import { useState } from "react";
import type { Taken } from "@/core/taken";
import { Failure } from "@/ui/Failure";
import { Field } from "@/ui/Field";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { type ChangeOptions, useChange } from "@/ui/useChange";
import { mergedPermits, permitsOf, permitsText } from "./assignRules";

type Permits = readonly string[];
type Sending = ChangeOptions<string[], unknown>;
/** Puts what the user has added and removed into the permits as they are now. */
type Merge = (now: Permits | undefined) => Permits;

interface Props {
  label: string;
  /** The permits as they are on the server. */
  titles: Permits | undefined;
  save: string;
  placeholder?: string;
  hint?: string;
  send(permits: string[], context: Parameters<Sending["send"]>[1], merge: Merge): Promise<unknown>;
  taken(permits: string[], merge: Merge): Taken;
  /** Read again whatever came of the call. */
  refresh?: readonly QueryKey[];
  /** Tells whether something is typed that has not been saved. */
  onEditing?(editing: boolean): void;
}

/** Permits, one per line. The button to save them stands there while they differ from what was read. */
export function PermitsField(props: Props) {
  const { label, titles, save, placeholder, hint, send, taken, refresh, onEditing } = props;
  const [typed, setTyped] = useState<string | null>(null);
  /** See `mergedPermits`. */
  const [seen, setSeen] = useState<readonly Permits[]>([]);
  const mergeOf =
    (permits: Permits): Merge =>
    (now) =>
      mergedPermits(now, permits, seen);
  const edit = (text: string | null) => {
    if (typed === null) setSeen([titles ?? []]);
    setTyped(text);
    onEditing?.(text !== null);
  };
  const change = useChange({
    send: (permits: string[], context) => send(permits, context, mergeOf(permits)),
    taken: (permits) => taken(permits, mergeOf(permits)),
    refresh,
    refused: "here",
    done: () => edit(null),
  });
  return (
    <>
      <Field
        label={label}
        placeholder={placeholder}
        hint={hint}
        multiline
        value={typed ?? permitsText(titles)}
        readOnly={change.busy}
        onChangeText={edit}
      />
      {typed !== null && (
        <PrimaryButton
          // Where the form around it waits for them, this is the one step that leads on.
          secondary={!onEditing}
          title={save}
          busy={change.busy}
          onPress={() => {
            const permits = permitsOf(typed);
            setSeen([...seen, permits]);
            change.run(permits);
          }}
        />
      )}
      <Failure of={[change]} />
    </>
  );
}
