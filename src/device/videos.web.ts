import type { MadeFile } from "./videoType";

// The browser sends videos as they are.
export const compressVideo = async (): Promise<MadeFile | null> => null;
export const posterOf = async (): Promise<MadeFile | null> => null;

/** Only some browsers tell what network they are on. */
export async function isUnmetered(): Promise<boolean | null> {
  const { connection } = navigator as { connection?: { type?: string } };
  return connection?.type ? connection.type !== "cellular" : null;
}
