const LETTERS = "0123456789abcdefghijklmnopqrstuvwxyz";

/** An id made on the phone: the prefix, if any, the time in milliseconds and random characters. */
export function localId(prefix = "", randomLength = 6): string {
  const random = Array.from({ length: randomLength }, () => LETTERS[Math.floor(Math.random() * 36)]);
  return `${prefix && `${prefix}-`}${Date.now()}-${random.join("")}`;
}
