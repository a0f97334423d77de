import { ErrorText } from "./ErrorText";

interface Props {
  of: { error: Error | null }[];
}

/** The message of the first of these changes and queries that failed. */
export function Failure({ of: sources }: Props) {
  const failed = sources.find(({ error }) => error);
  return failed?.error ? <ErrorText text={failed.error.message} /> : null;
}
