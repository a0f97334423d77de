import type { ReactNode } from "react";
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
  cancel?(): void;
  testID?: string;
  children: ReactNode;
}

/** Fields, the refusal in place, and the button that sends. */
export function Form<Values, Body>(props: Props<Values, Body>) {
  const { of: form, body, change, save, cancel, testID, children } = props;
  const sendable = useRule(form, (typed) => isThere(body(typed)));
  const submit = () => {
    const ready = body(form.get());
    if (isThere(ready)) change.run(ready);
  };
  return (
    <FieldErrors value={change.fields}>
      {children}
      <Failure of={[change]} />
      <PrimaryButton title={save} busy={change.busy} disabled={!sendable} testID={testID} onPress={submit} />
      {cancel && <PrimaryButton secondary title="Отмена" disabled={change.busy} onPress={cancel} />}
    </FieldErrors>
  );
}

const isThere = <T,>(value: T | null | undefined): value is T => value !== null && value !== undefined;
