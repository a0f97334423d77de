/*
 * Binds a `Choice` to one text of a form store: `useRule` reads the value, a tap writes it back
 * through `form.fill` under the same name, and `Refusal` stands below for that name.
 */
import { Choice, type Named } from "./Choice";
import type { FormStore, Typed } from "./formStore";
import { Group } from "./Group";
import { Refusal } from "./Refusal";
import { useRule } from "./useRule";

interface Options<Name extends string> {
  of: FormStore<Name>;
  /**
   * `NoInfer` leaves `of` alone to decide `Name`, so a name that the store lacks fails to compile.
   */
  name: NoInfer<Name>;
  options: readonly { value: string; label: string; spoken?: string }[];
  snug?: boolean;
  marked?: boolean;
  testID?: string;
}

type Props<Name extends string> = Options<Name> & Named;

/** One of a few options, kept among the texts of a form. */
export function FormChoice<Name extends string>({ of: form, name, ...choice }: Props<Name>) {
  return (
    <Group>
      <Choice
        {...choice}
        value={useRule(form, (typed) => typed[name])}
        onChange={(value) => form.fill({ [name]: value } as Partial<Typed<Name>>)}
      />
      <Refusal of={name} />
    </Group>
  );
}
