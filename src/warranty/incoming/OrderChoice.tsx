/*
 * Picks one option for one field of a form, through a fold whose title shows the label and the
 * current choice. The store holds the option's id alone, and the title looks its label up, so an
 * id that is no longer among the options leaves the title without a choice.
 */
import { useState } from "react";
import { dots } from "@/model/text/texts";
import { Field } from "@/ui/Field";
import { Fold } from "@/ui/Fold";
import type { FormStore } from "@/ui/formStore";
import { Group } from "@/ui/Group";
import { useSearchPlace } from "@/ui/inSight";
import { OptionRow } from "@/ui/OptionRow";
import { useRule } from "@/ui/useRule";
import type { OrderOption } from "./serviceOrder";
import { foundOptions } from "./serviceOrderRules";

interface Props<Name extends string> {
  of: FormStore<Name>;
  /**
   * NoInfer leaves it to the form alone to settle Name, so a field the form lacks is a type error.
   */
  name: NoInfer<Name>;
  label: string;
  options: readonly OrderOption[];
}

/** A button with what is chosen; it opens a list, which can be searched when it is long. */
export function OrderChoice<Name extends string>({ of: form, name, label, options }: Props<Name>) {
  const value = useRule(form, (typed) => typed[name]);
  return (
    <Fold title={dots(label, options.find(({ id }) => id === value)?.label)}>
      {(close) => (
        <Options
          of={options}
          choose={(id) => {
            // A computed key of a generic type widens to a plain string key, hence the assertion.
            form.fill({ [name]: id } as Partial<Record<Name, string>>);
            close();
          }}
        />
      )}
    </Fold>
  );
}

function Options({ of: options, choose }: { of: readonly OrderOption[]; choose(id: string): void }) {
  const [search, setSearch] = useState("");
  const searchPlace = useSearchPlace();
  const { isSearched, found } = foundOptions(options, search);
  return (
    <Group gap="sm">
      {isSearched && (
        <Field {...searchPlace} label="Поиск" value={search} onChangeText={setSearch} autoCorrect={false} />
      )}
      {found.map(({ id, label }) => (
        <OptionRow key={id} title={label} onPress={() => choose(id)} />
      ))}
    </Group>
  );
}
