import { api } from "@/core/api";
import { at } from "@/core/at";
import { isTemporaryError } from "@/core/errors";
import type { StaffUser } from "@/model/staff/userBodies";
import type { newUserBody } from "./userBody";

/** The keys of calls without an answer, by who adds the user and the new login. */
const unanswered = new Map<string, string>();

/**
 * Adds a user. No other call gives his temporary password: after a lost answer the same login goes out with the same
 * key, whatever else has been corrected since, and also from a form that was opened anew.
 */
export async function addUser(
  body: NonNullable<ReturnType<typeof newUserBody>>,
  key: string,
  administrator: string | undefined,
): Promise<StaffUser> {
  const login = `${administrator} ${body.email}`;
  const idempotencyKey = unanswered.get(login) ?? key;
  unanswered.set(login, idempotencyKey);
  try {
    const user = await api<StaffUser>(at("users"), { method: "POST", body, idempotencyKey });
    unanswered.delete(login);
    return user;
  } catch (failure) {
    if (!isTemporaryError(failure)) unanswered.delete(login);
    throw failure;
  }
}
