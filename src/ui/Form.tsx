import { type ComponentProps, createContext, type ReactNode, useContext } from "react";
import { Failure } from "./Failure";
import { Field } from "./Field";
import { PrimaryButton } from "./PrimaryButton";
import type { Change } from "./useChange";

const FieldErrors = createContext<Record<string, string>>({});

interface FormProps<Body> {
  change: Change<Body>;
  /** What would be sent; nothing while the form can't be sent. */
  body: Body | null | undefined;
  save: string;
  cancel?(): void;
  testID?: string;
  children: ReactNode;
}

/** Fields, the refusal in place, and the button that sends. */
export function Form<Body>({ change, body, save, cancel, testID, children }: FormProps<Body>) {
  const sendable = body !== null && body !== undefined;
  return (
    <FieldErrors value={change.fields}>
      {children}
      <Failure of={[change]} />
      <PrimaryButton
        title={save}
        busy={change.busy}
        disabled={!sendable}
        testID={testID}
        onPress={() => sendable && change.run(body)}
      />
      {cancel && <PrimaryButton secondary title="Отмена" disabled={change.busy} onPress={cancel} />}
    </FieldErrors>
  );
}

/** A text field of a form: `<FormField label="…" {...field("name")} />`. The server's error for it shows under it. */
export function FormField({ name, error, ...field }: ComponentProps<typeof Field> & { name: string }) {
  const errors = useContext(FieldErrors);
  return <Field error={error ?? errors[name]} {...field} />;
}
