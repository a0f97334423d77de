import { isTemporaryError } from "@/core/errors";
import { ErrorText } from "./ErrorText";

interface Props {
  of: { error: Error | null }[];
  /** The deed shows on the screen: that its answer was lost is no failure any more. A refusal still is. */
  isDone?: boolean;
}

/** The message of the first of these changes and queries that failed. */
export function Failure({ of: sources, isDone }: Props) {
  const failed = sources.find(({ error }) => error && !(isDone && isTemporaryError(error)));
  return failed?.error ? <ErrorText text={failed.error.message} /> : null;
}
