import { Choice } from "./Choice";
import { ErrorText } from "./ErrorText";
import { useFieldError } from "./fieldErrorsContext";
import type { FormStore, Typed } from "./formStore";
import { Group } from "./Group";
import { useRule } from "./useRule";

interface Props<Name extends string> {
  of: FormStore<Name>;
  name: NoInfer<Name>;
  label?: string;
  options: readonly { value: string; label: string; spoken?: string }[];
  snug?: boolean;
  testID?: string;
}

/** One of a few options, kept among the texts of a form. */
export function FormChoice<Name extends string>({ of: form, name, ...choice }: Props<Name>) {
  const refusal = useFieldError(name);
  return (
    <Group>
      <Choice
        {...choice}
        value={useRule(form, (typed) => typed[name])}
        onChange={(value) => form.fill({ [name]: value } as Partial<Typed<Name>>)}
      />
      {refusal && <ErrorText text={refusal} />}
    </Group>
  );
}
