/** The field messages in the details of a server's refusal, by field name. */
export function fieldErrors(details: unknown): Record<string, string> {
  const errors: Record<string, string> = {};
  if (!Array.isArray(details)) return errors;
  for (const detail of details as ({ field?: unknown; message?: unknown } | null)[]) {
    if (detail?.field !== undefined && typeof detail.message === "string")
      errors[String(detail.field)] = detail.message;
  }
  return errors;
}
