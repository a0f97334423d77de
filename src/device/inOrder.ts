/**
 * Gives a line in which each piece of work waits for the ones before it, however they end. Work with a name waits only
 * for work of the same name.
 */
export function inOrder() {
  const newest = new Map<string, Promise<unknown>>();

  function line<T>(work: () => Promise<T>, name = ""): Promise<T> {
    const before = newest.get(name)?.catch(() => {}) ?? Promise.resolve();
    const done = before.then(work);
    newest.set(name, done);
    const forget = () => {
      if (newest.get(name) === done) newest.delete(name);
    };
    done.then(forget, forget);
    return done;
  }
  line.isBusy = (name = ""): boolean => newest.has(name);
  return line;
}
