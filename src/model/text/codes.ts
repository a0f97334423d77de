/** An ordered code list with its labels, from one object: `codes({ LOW: "Низкий", … })`. */
export function codes<const L extends Record<string, unknown>>(labels: L) {
  const list = Object.keys(labels) as (keyof L & string)[];
  return {
    codes: list as readonly (keyof L & string)[],
    labels: labels as { readonly [C in keyof L]: L[C] extends string ? string : L[C] },
    choices: list.map((value) => ({ value, label: labels[value] as L[keyof L] })),
  };
}

/** The union of a code list's codes: `CodeOf<typeof PRIORITIES>`. */
export type CodeOf<L extends readonly string[]> = L[number];
