/** The form in which serial numbers are compared: upper case, without blanks and hyphens. */
export function warrantyVisitSerialKey(serial: string | null | undefined): string {
  return (serial ?? "").toUpperCase().replace(/[\s-]/g, "");
}
