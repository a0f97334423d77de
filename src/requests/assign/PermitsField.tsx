import type { QueryKey } from "@tanstack/react-query";
import { useState } from "react";
import { Failure } from "@/ui/Failure";
import { Field } from "@/ui/Field";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { type ChangeOptions, useChange } from "@/ui/useChange";
import { permitsOf, permitsText } from "./assignRules";

interface Props {
  label: string;
  /** The permits as they are on the server. */
  titles: readonly string[] | undefined;
  save: string;
  placeholder?: string;
  hint?: string;
  send: ChangeOptions<string[], unknown>["send"];
  taken: ChangeOptions<string[], unknown>["taken"];
  /** Read again whatever came of the call. */
  refresh?: readonly QueryKey[];
  /** Tells whether something is typed that has not been saved. */
  onEditing?(editing: boolean): void;
}

/** Permits, one per line. The button to save them stands there while they differ from what was read. */
export function PermitsField(props: Props) {
  const { label, titles, save, placeholder, hint, send, taken, refresh, onEditing } = props;
  const [typed, setTyped] = useState<string | null>(null);
  const edit = (text: string | null) => {
    setTyped(text);
    onEditing?.(text !== null);
  };
  const change = useChange({
    send,
    taken,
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
          onPress={() => change.run(permitsOf(typed))}
        />
      )}
      <Failure of={[change]} />
    </>
  );
}
