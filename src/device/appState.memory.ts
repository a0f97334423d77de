const listeners = new Set<() => void>();

export function onActive(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Brings a test's app to the front. */
export function comeToFront(): void {
  for (const listener of listeners) listener();
}

export const onFocusChange = () => () => {};
