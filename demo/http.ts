import type { Context } from "hono";
import type { z } from "zod";
import { AppError } from "@/model/server/errors";
import type { SignIn } from "./subsystems/signIns";
import type { Person } from "./subsystems/users";

/** What the handlers of a signed-in user's calls find in their context. */
export interface Env {
  Variables: { user: Person; signIn: SignIn };
}

export async function bodyOf<S extends z.ZodType>(c: Context, schema: S): Promise<z.output<S>> {
  return checked(schema, await c.req.json().catch(() => undefined));
}

/** A name that stands several times in the query gives a list. */
export function queryOf<S extends z.ZodType>(c: Context, schema: S): z.output<S> {
  const values = Object.entries(c.req.queries()).map(([name, all]) => [name, all.length > 1 ? all : all[0]]);
  return checked(schema, Object.fromEntries(values));
}

export function checked<S extends z.ZodType>(schema: S, value: unknown): z.output<S> {
  const { data, error } = schema.safeParse(value);
  if (!error) return data as z.output<S>;
  const details = error.issues.map(({ path, message }) => ({ field: path.join("."), message }));
  throw new AppError("VALIDATION_ERROR", "Проверьте заполненные поля", details);
}

/** For an entry that fits its format, and not what the server knows. */
export const wrongField = (field: string, message: string) =>
  new AppError("VALIDATION_ERROR", "Проверьте заполненные поля", [{ field, message }]);

/** A failure in the form in which the platform answers it. */
export function refusal(error: unknown): Response {
  const known = error instanceof AppError ? error : new AppError("INTERNAL_ERROR", "Ошибка сервера");
  if (known !== error) console.error(error);
  const { code, message, details, status = 500 } = known;
  const timestamp = new Date().toISOString();
  return Response.json({ error: { code, message, details, timestamp } }, { status });
}

export const notFound = (what = "Запись не найдена") => new AppError("NOT_FOUND", what);
