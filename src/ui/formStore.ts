export type Typed<Name extends string> = Readonly<Record<Name, string>>;

/** The typed texts of a form, kept outside React: a key typed draws only what reads its text. */
export interface FormStore<Name extends string = string> {
  /** The texts as typed so far. Only for handlers and effects: a text read while drawing stays as it was. */
  get(): Typed<Name>;
  fill(texts: Partial<Typed<Name>>): void;
  /** Tells of every change; returns the way to stop. */
  subscribe(listener: () => void): () => void;
}

export function formStore<Name extends string>(initial: Typed<Name>): FormStore<Name> {
  let typed = initial;
  const listeners = new Set<() => void>();
  return {
    get: () => typed,
    fill(texts) {
      typed = { ...typed, ...texts };
      for (const listener of [...listeners]) listener();
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
