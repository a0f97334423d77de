import { useState } from "react";
import { Text } from "react-native";
import type { Store } from "./formStore";
import { useTheme } from "./theme";
import { useRule } from "./useRule";

interface Props<Values> {
  of: Store<Values>;
  /** What a button below still waits for; none when it can be pressed. */
  names(typed: Values): readonly (string | false)[];
  /** The form has opened with what the user had begun before. */
  begun?: boolean;
}

/** Says why a button is off, once the user has begun: an empty form has told him nothing wrong yet. */
export function Missing<Values>({ of: form, names, begun = false }: Props<Values>) {
  const { text, tone } = useTheme();
  const list = (typed: Values) => names(typed).filter(Boolean).join(", ");
  const [first] = useState(() => ({ typed: form.get(), missing: list(form.get()) }));
  const missing = useRule(form, (typed) =>
    !begun && isSame(typed, first.typed) && list(typed) === first.missing ? "" : list(typed),
  );
  if (!missing) return null;
  return (
    <Text aria-live="polite" style={[text.secondary, tone.warn]}>
      Не хватает: {missing}
    </Text>
  );
}

const isSame = <Values,>(one: Values, other: Values): boolean =>
  one === other ||
  Object.entries(one as object).every(([name, value]) => value === other[name as keyof Values]);
