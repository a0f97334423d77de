import type { z } from "zod";
import { AppError } from "@/model/server/errors";

/** The body as its format leaves it. Fails with the first rule that it breaks. */
export function checkedBody<S extends z.ZodType>(format: S, body: unknown): z.output<S> {
  const { data, error } = format.safeParse(body);
  if (error) throw new AppError("VALIDATION_ERROR", error.issues[0]?.message || "Проверьте форму");
  return data as z.output<S>;
}
