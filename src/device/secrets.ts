import { deleteItemAsync, getItem, getItemAsync, setItemAsync } from "expo-secure-store";

/** The phone's encrypted key-value store. */
export const readSecret = (key: string): Promise<string | null> => getItemAsync(key);

export const writeSecret = (key: string, value: string | null): Promise<void> =>
  value === null ? deleteItemAsync(key) : setItemAsync(key, value);

/** For what the very first draw needs; blocks for a moment. */
export function readSecretNow(key: string): string | null {
  try {
    return getItem(key);
  } catch {
    return null;
  }
}
