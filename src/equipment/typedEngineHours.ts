/**
 * Engine hours as they are sent. "12 340" is a number; what is none goes out as it was typed, so that the server
 * refuses it and nothing is lost unseen.
 */
export function typedEngineHours(text: string): number | string | null {
  const digits = text.replace(/\s/g, "");
  if (!digits) return null;
  const hours = Number(digits);
  return Number.isFinite(hours) ? hours : text.trim();
}
