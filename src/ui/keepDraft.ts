const PAUSE_MS = 800;

interface Source<Values> {
  get(): Values;
  subscribe(listener: () => void): () => void;
}

/**
 * Writes what a form holds a moment after its last change. `now` writes what still waits for its moment: a phone may
 * end an app that has left the front without another word.
 */
export function keepDraft<Values>(form: Source<Values>, write: (values: Values) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const now = () => {
    if (timer === undefined) return;
    clearTimeout(timer);
    timer = undefined;
    write(form.get());
  };
  const later = () => {
    clearTimeout(timer);
    timer = setTimeout(now, PAUSE_MS);
  };
  const stop = form.subscribe(later);
  later();
  return {
    now,
    end: () => {
      now();
      stop();
    },
  };
}
