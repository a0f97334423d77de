import { ApiError, messageOf } from "@/core/errors";
import type { ErrorCode } from "@/model/server/errors";
import { fieldErrors } from "./fieldErrors";

interface Refusal {
  /** The errors that go under the form's own fields. */
  fields: Record<string, string>;
  /** The rest, or nothing when the fields say it all. */
  message: string | null;
}

/** Field names for refusals that the server names by a code alone, and texts in place of the server's. */
export type RefusedAs = Partial<Record<ErrorCode, readonly [field: string, text?: string]>>;

/** Sorts a failure into what stands under the fields of a form and what has to be said beside them. */
export function refusalOf(
  failure: Error,
  names: readonly string[],
  fallback: string,
  refusedAs: RefusedAs = {},
): Refusal {
  const known = failure instanceof ApiError && refusedAs[failure.code as ErrorCode];
  if (known) return { fields: { [known[0]]: known[1] ?? failure.message }, message: null };
  const all = Object.entries(failure instanceof ApiError ? fieldErrors(failure.details) : {});
  const fields = Object.fromEntries(all.filter(([field]) => names.includes(field)));
  const others = all.filter(([field]) => !names.includes(field)).map(([, text]) => text);
  if (others.length > 0) return { fields, message: others.join("\n") };
  return { fields, message: Object.keys(fields).length > 0 ? null : messageOf(failure, fallback) };
}
