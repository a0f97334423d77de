import { type ReactNode, useState } from "react";
import { Failure } from "./Failure";
import { FieldErrors } from "./fieldErrorsContext";
import type { Store } from "./formStore";
import { PrimaryButton } from "./PrimaryButton";
import type { Change } from "./useChange";
import { useRule } from "./useRule";

interface Props<Values, Body> {
  of: Store<Values>;
  /** What is sent for the typed texts; nothing while they can't be sent. */
  body(typed: Values): Body | null | undefined;
  change: Change<Body>;
  save: string;
  /** A second button on the same change: with one of its own, two quick taps would send twice. */
  other?: { title: string; body(typed: Values): Body | null | undefined; testID?: string };
  cancel?(): void;
  testID?: string;
  children: ReactNode;
}

/** Fields, the refusal in place, and the button that sends. */
export function Form<Values, Body>(props: Props<Values, Body>) {
  const { of: form, body, change, save, other, cancel, testID, children } = props;
  const sendable = useRule(form, (typed) => isThere(body(typed)));
  const otherSendable = useRule(form, (typed) => isThere(other?.body(typed)));
  const [byOther, setByOther] = useState(false);
  const submit = (ready: Body | null | undefined, isOther: boolean) => {
    if (!isThere(ready)) return;
    setByOther(isOther);
    change.run(ready);
  };
  return (
    <FieldErrors value={change.fields}>
      {children}
      <Failure of={[change]} />
      <PrimaryButton
        title={save}
        busy={change.busy && !byOther}
        disabled={!sendable || change.busy}
        testID={testID}
        onPress={() => submit(body(form.get()), false)}
      />
      {other && (
        <PrimaryButton
          secondary
          title={other.title}
          busy={change.busy && byOther}
          disabled={!otherSendable || change.busy}
          testID={other.testID}
          onPress={() => submit(other.body(form.get()), true)}
        />
      )}
      {cancel && <PrimaryButton secondary title="Отмена" disabled={change.busy} onPress={cancel} />}
    </FieldErrors>
  );
}

const isThere = <T,>(value: T | null | undefined): value is T => value !== null && value !== undefined;
