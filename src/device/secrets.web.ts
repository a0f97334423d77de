// The browser build is a developer's preview: its "secrets" are plain local storage.
export const readSecret = async (key: string): Promise<string | null> => localStorage.getItem(key);

export async function writeSecret(key: string, value: string | null): Promise<void> {
  if (value === null) localStorage.removeItem(key);
  else localStorage.setItem(key, value);
}
