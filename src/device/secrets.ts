/*
 * Reads and writes single texts in the phone's secure store, where writing null deletes the key.
 */
import { deleteItemAsync, getItemAsync, setItemAsync } from "expo-secure-store";

/** The phone's encrypted key-value store. */
export const readSecret = (key: string): Promise<string | null> => getItemAsync(key);

export const writeSecret = (key: string, value: string | null): Promise<void> =>
  value === null ? deleteItemAsync(key) : setItemAsync(key, value);
