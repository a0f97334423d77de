import { OfflineError } from "./errors";

/** Makes a call again when the line broke: the server may have done it, and knows it by its idempotency key. */
export async function onceMore<Answer>(call: () => Promise<Answer>): Promise<Answer> {
  try {
    return await call();
  } catch (failure) {
    if (!(failure instanceof OfflineError)) throw failure;
    return call();
  }
}
