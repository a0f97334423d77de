/**
 * A table of what belongs to each code. The server may be newer than this version and send a code that the table lacks:
 * that one gets what `unknown` makes of it, so that no look-up fails.
 */
export function byCode<C extends string, Of>(
  table: { readonly [Known in C]: Of },
  unknown: (code: string) => Of,
): { readonly [Known in C]: Of } {
  return new Proxy(table, {
    get: (_, code) => {
      if (typeof code === "symbol" || Object.hasOwn(table, code)) return table[code as C];
      return unknown(code);
    },
  });
}

/** An ordered code list with its labels, from one object: `codes({ LOW: "Низкий", … })`. An unknown code is its own label. */
export function codes<const L extends Record<string, unknown>>(labels: L) {
  const list = Object.keys(labels) as (keyof L & string)[];
  return {
    codes: list as readonly (keyof L & string)[],
    labels: byCode<keyof L & string, unknown>(labels, (code) => code) as {
      readonly [C in keyof L]: L[C] extends string ? string : L[C];
    },
    choices: list.map((value) => ({ value, label: labels[value] as L[keyof L] })),
  };
}

/** The union of a code list's codes: `CodeOf<typeof PRIORITIES>`. */
export type CodeOf<L extends readonly string[]> = L[number];
