/** The secure store of a test. */
export const secrets = new Map<string, string>();

/**
 * An absent key reads as null, not undefined.
 */
export const readSecret = async (key: string): Promise<string | null> => secrets.get(key) ?? null;

/**
 * Null removes the entry; an empty string is stored.
 */
export async function writeSecret(key: string, value: string | null): Promise<void> {
  if (value === null) secrets.delete(key);
  else secrets.set(key, value);
}
