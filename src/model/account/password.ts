import { z } from "zod";
import { LIMITS } from "../server/limits";

export const PASSWORD_TOO_LONG = `Пароль — не длиннее ${LIMITS.MAX_PASSWORD_LENGTH} символов`;

/** The rule for new passwords. Every failing check is reported; forms show the first. */
export const passwordSchema = z
  .string()
  .min(LIMITS.MIN_PASSWORD_LENGTH, `Пароль должен содержать не менее ${LIMITS.MIN_PASSWORD_LENGTH} символов`)
  .max(LIMITS.MAX_PASSWORD_LENGTH, PASSWORD_TOO_LONG)
  .regex(/[a-zA-Zа-яА-Я]/, "Пароль должен содержать хотя бы одну букву")
  .regex(/[0-9]/, "Пароль должен содержать хотя бы одну цифру");
