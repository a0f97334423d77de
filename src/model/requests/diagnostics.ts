/** The form in which fault codes are kept and compared: "spn 520 / fmi 3" is SPN520/FMI3. */
export function normalizeDiagnosticCode(code: string): string {
  return code.normalize("NFKC").toUpperCase().replace(/\s/g, "");
}
