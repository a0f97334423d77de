/*
 * Judges the form for a password change. Errors speak only of filled fields and gaps only of empty
 * ones, so the form is ready when both are absent.
 */
import { passwordSchema } from "@/model/account/password";

export type PasswordForm = Record<"current" | "next" | "repeat", string>;

/** What is wrong with the typed passwords. Empty fields say nothing. */
export function passwordFormErrors({ current, next, repeat }: PasswordForm): Partial<PasswordForm> {
  const errors: Partial<PasswordForm> = {};
  // The schema judges an empty text too, hence the check of next below. Only its first complaint
  // is shown.
  const refusal = passwordSchema.safeParse(next).error?.issues[0]?.message;
  if (next && refusal) errors.next = refusal;
  else if (next && next === current) errors.next = "Новый пароль совпадает с текущим";
  if (repeat && repeat !== next) errors.repeat = "Пароли не совпадают";
  return errors;
}

/** What is still empty. */
export const passwordFormLacks = ({ current, next, repeat }: PasswordForm): (string | false)[] => [
  !current && "текущий пароль",
  !next && "новый пароль",
  !repeat && "повтор пароля",
];

export function passwordFormReady(form: PasswordForm): boolean {
  const isFilled = !passwordFormLacks(form).some(Boolean);
  return isFilled && Object.keys(passwordFormErrors(form)).length === 0;
}
