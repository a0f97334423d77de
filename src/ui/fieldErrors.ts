/** The field messages in the details of a server's refusal, by field name. */
export function fieldErrors(details: unknown): Record<string, string> {
  const errors: Record<string, string> = {};
  if (!Array.isArray(details)) return errors;
  for (const detail of details) {
    if (typeof detail === "object" && detail !== null && "field" in detail && "message" in detail)
      errors[String(detail.field)] = String(detail.message);
  }
  return errors;
}
