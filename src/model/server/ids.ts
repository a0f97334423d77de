/** What the server accepts as an idempotency key. */
export const IDEMPOTENCY_KEY_PATTERN = /^[A-Za-z0-9_-]{8,100}$/;

// Pages opened over plain HTTP have no `crypto.randomUUID`; the fallbacks below are for them.
const cryptoUuid = (): string | undefined => globalThis.crypto?.randomUUID?.();

/** A random UUID for an object that is made on the phone. */
export function newUuid(): string {
  return cryptoUuid() ?? "xxxxxxxx-xxxx-4xxx-Vxxx-xxxxxxxxxxxx".replace(/[xV]/g, randomDigit);
}

/** V is the variant digit, whose two high bits are fixed. */
function randomDigit(place: string): string {
  const digit = Math.floor(Math.random() * 16);
  return (place === "V" ? (digit & 3) | 8 : digit).toString(16);
}

const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

export const isUuid = (text: unknown): text is string => typeof text === "string" && UUID.test(text);

/** One key per operation, sent again with every retry, so that the server performs it once. */
export function newIdempotencyKey(): string {
  return cryptoUuid() ?? [Date.now().toString(36), randomPart(), randomPart()].join("-");
}

function randomPart(): string {
  return Math.random().toString(36).slice(2, 12).padEnd(10, "0");
}
