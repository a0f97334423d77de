/** How far the server's clock was ahead of the phone's when it last answered, in milliseconds. */
let ahead = 0;

const listeners = new Set<() => void>();

/** Calls back whenever the server has done what it was asked; gives the function that ends it. */
export function onServerAnswer(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function noteServerTime(answer: Response, arrivedAt = Date.now()): void {
  const told = Date.parse(answer.headers.get("Date") ?? "");
  if (!Number.isNaN(told)) ahead = told - arrivedAt;
  for (const listener of listeners) listener();
}

/** The present time as the server counts it. A phone's own clock may be set wrong by hours. */
export const serverNow = (): Date => new Date(Date.now() + ahead);
