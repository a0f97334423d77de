export type Typed<Name extends string> = Readonly<Record<Name, string>>;

/** What a form holds, kept outside React: a key typed draws only what reads its text. */
export interface Store<Values> {
  /** The values as entered so far. Only for handlers and effects: what is read while drawing stays as it was. */
  get(): Values;
  fill(values: Partial<Values>): void;
  /** Tells of every change; returns the way to stop. */
  subscribe(listener: () => void): () => void;
}

/** The typed texts of a form. Few forms hold more than texts. */
export type FormStore<Name extends string = string> = Store<Typed<Name>>;

export function formStore<Values extends object>(initial: Values): Store<Values> {
  let typed = initial;
  const listeners = new Set<() => void>();
  return {
    get: () => typed,
    fill(values) {
      typed = { ...typed, ...values };
      for (const listener of [...listeners]) listener();
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}

/** What went out of each form, every text until the record shows another one than before. */
const sent = new WeakMap<object, Record<string, unknown>[]>();

export const noteSent = (form: Pick<Store<unknown>, "get">): void =>
  void sent.set(form, [...(sent.get(form) ?? []), Object.assign({}, form.get())]);

/**
 * Hands a form the texts of its record as they are read again. What the user has not touched takes them over: else his
 * next save would put the old ones back over a colleague's. What he has sent himself is no news: if he has typed the old
 * text again since, that stays. `asWhole`: only while he has touched none, as the texts hold together.
 */
export function followed<Name extends string>(form: FormStore<Name>, first: Typed<Name>, asWhole = false) {
  let read = first;
  return (next: Typed<Name>): void => {
    const typed = form.get();
    const own = sent.get(form) ?? [];
    const names = Object.keys(next) as Name[];
    const changed = names.filter((name) => next[name] !== read[name]);
    const takenBack = changed.filter((name) => own.some((texts) => texts[name] === next[name]));
    const untouched = names.filter((name) => typed[name] === read[name] && !takenBack.includes(name));
    const fresh = untouched.filter((name) => changed.includes(name));
    for (const texts of own) for (const name of changed) delete texts[name];
    read = next;
    if (asWhole && untouched.length < names.length) return;
    if (fresh.length > 0)
      form.fill(Object.fromEntries(fresh.map((name) => [name, next[name]])) as Typed<Name>);
  };
}
