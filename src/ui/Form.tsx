import { type ReactNode, useState } from "react";
import { Failure } from "./Failure";
import { FieldErrors } from "./fieldErrorsContext";
import { noteSent, type Store } from "./formStore";
import { Group } from "./Group";
import { Lines } from "./Lines";
import { Missing } from "./Missing";
import { PrimaryButton } from "./PrimaryButton";
import type { Change } from "./useChange";
import { useRule } from "./useRule";

export interface FormProps<Values, Body> {
  of: Store<Values>;
  /** What is sent for the typed texts; nothing while they can't be sent. */
  body(typed: Values): Body | null | undefined;
  /** What the form still needs, as words after "Не хватает". Without it, the only field takes any text. */
  lacks?(typed: Values): readonly (string | false)[];
  change: Change<Body>;
  save: string;
  /** A second button on the same change: with one of its own, two quick taps would send twice. */
  other?: {
    title: string;
    body(typed: Values): Body | null | undefined;
    /** What it alone still needs, in a sentence. */
    lacks?(typed: Values): string | false;
    testID?: string;
  };
  cancel?(): void;
  /** Leaves the form, also while it sends. */
  back?(): void;
  testID?: string;
  children: ReactNode;
}

/** Fields, the refusal in place, and the button that sends. A form that fills a screen is a `FormScreen`. */
export function Form<Values, Body>(props: FormProps<Values, Body>) {
  const { save, others } = useFormButtons(props);
  return (
    <FieldErrors value={props.change.fields}>
      {props.children}
      {save}
      {others}
    </FieldErrors>
  );
}

/** The buttons of a form: the one that sends, with what stops it, and those below it. */
export function useFormButtons<Values, Body>(props: Omit<FormProps<Values, Body>, "children">) {
  const { of: form, body, lacks, change, save, other, cancel, back, testID } = props;
  const sendable = useRule(form, (typed) => isThere(body(typed)));
  const otherSendable = useRule(form, (typed) => isThere(other?.body(typed)));
  const otherLacks = useRule(form, (typed) => !isThere(other?.body(typed)) && other?.lacks?.(typed));
  const [byOther, setByOther] = useState(false);
  const submit = (ready: Body | null | undefined, isOther: boolean) => {
    if (!isThere(ready)) return;
    setByOther(isOther);
    noteSent(form);
    change.run(ready);
  };
  return {
    save: (
      <>
        <Failure of={[change]} />
        {lacks && (
          // A form that stays after its success begins anew.
          <Missing
            key={String(change.ok)}
            of={form}
            names={(typed) => (isThere(body(typed)) ? [] : lacks(typed))}
          />
        )}
        <PrimaryButton
          title={save}
          busy={change.busy && !byOther}
          disabled={!sendable || change.busy}
          testID={testID}
          onPress={() => submit(body(form.get()), false)}
        />
      </>
    ),
    others: (
      <>
        {other && (
          <Group gap="sm">
            <Lines of={[otherLacks && { text: otherLacks, kind: "secondary" }]} />
            <PrimaryButton
              secondary
              title={other.title}
              busy={change.busy && byOther}
              disabled={!otherSendable || change.busy}
              testID={other.testID}
              onPress={() => submit(other.body(form.get()), true)}
            />
          </Group>
        )}
        {cancel && <PrimaryButton secondary title="Отмена" disabled={change.busy} onPress={cancel} />}
        {back && <PrimaryButton secondary title="Назад" onPress={back} />}
      </>
    ),
  };
}

const isThere = <T,>(value: T | null | undefined): value is T => value !== null && value !== undefined;
