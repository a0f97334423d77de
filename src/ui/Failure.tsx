import { ErrorText } from "./ErrorText";

/** The message of the first of these changes and queries that failed. */
export function Failure({ of: sources }: { of: { error: Error | null }[] }) {
  const failed = sources.find((source) => source.error);
  return failed?.error ? <ErrorText text={failed.error.message} /> : null;
}
