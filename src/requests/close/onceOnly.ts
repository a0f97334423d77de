import { isTemporaryError } from "@/core/errors";

/**
 * Keeps a change that adds records from being made twice. What the server may have taken already goes out again only
 * with the version of its first try: the server then refuses it instead of adding everything once more.
 */
export function onceOnly() {
  let first: string | undefined;
  return async <Answer>(
    latest: string | undefined,
    call: (version: string | undefined) => Promise<Answer>,
  ): Promise<Answer> => {
    const before = first;
    first ??= latest;
    try {
      return await call(first);
    } catch (failure) {
      if (!isTemporaryError(failure)) first = before;
      throw failure;
    }
  };
}
