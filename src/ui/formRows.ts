import { formStore, type Store } from "./formStore";

type Keyed<Row> = Row & { readonly key: string };

/** The rows of a form, which come and go. Like its texts they stand outside React. */
export interface FormRows<Row extends object> extends Store<{ rows: readonly Keyed<Row>[] }> {
  /** The rows as entered so far. Like `get`, only for handlers and effects. */
  entered(): Row[];
  add(row: Row): void;
  remove(key: string): void;
  /** One row as a form of its own, so that its fields are ordinary ones. */
  row(key: string): Store<Row>;
  /** Takes other first rows while the user has changed nothing. */
  refill(first: readonly Row[]): void;
}

export function formRows<Row extends object>(first: readonly Row[]): FormRows<Row> {
  let keys = 0;
  let filledWith = JSON.stringify(first);
  let isTouched = false;
  const keyed = (row: Row): Keyed<Row> => ({ ...row, key: `row${keys++}` });
  const store = formStore({ rows: first.map(keyed) });
  // A row that has just gone is asked once more before it leaves the screen.
  const gone = new Map<string, Keyed<Row>>();

  const fill = ({ rows = store.get().rows }: { rows?: readonly Keyed<Row>[] }) => {
    for (const row of store.get().rows) if (!rows.some(({ key }) => key === row.key)) gone.set(row.key, row);
    store.fill({ rows: [...rows] });
  };
  const change = (rows: readonly Keyed<Row>[]) => {
    isTouched = true;
    fill({ rows });
  };

  return {
    ...store,
    fill,
    entered: () => store.get().rows.map(({ key: _, ...row }) => row as unknown as Row),
    add: (row) => change([...store.get().rows, keyed(row)]),
    remove: (removed) => change(store.get().rows.filter(({ key }) => key !== removed)),
    row: (wanted) => ({
      get: () => store.get().rows.find(({ key }) => key === wanted) ?? (gone.get(wanted) as Keyed<Row>),
      fill: (values) =>
        change(store.get().rows.map((row) => (row.key === wanted ? { ...row, ...values } : row))),
      subscribe: store.subscribe,
    }),
    refill(next) {
      const text = JSON.stringify(next);
      if (isTouched || text === filledWith) return;
      filledWith = text;
      fill({ rows: next.map(keyed) });
    },
  };
}
