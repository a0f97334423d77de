const LINE_START = "Чек-лист:";

/** The steps of all work types of a request, each once. */
export function requestChecklist(workTypes: readonly { checklist: readonly string[] }[]): string[] {
  return [...new Set(workTypes.flatMap(({ checklist }) => checklist))];
}

/** The line that tells in the engineer's report what was done of the checklist. */
export function checklistReportLine(checklist: readonly string[], done: readonly string[]): string | null {
  if (checklist.length === 0) return null;
  const missing = checklist.filter((step) => !done.includes(step));
  const rest = missing.length > 0 ? `не выполнено: ${missing.join("; ")}` : "всё выполнено";
  return `${LINE_START} ${checklist.length - missing.length} из ${checklist.length}, ${rest}`;
}

/** The report with its checklist line replaced, or removed when there is none. */
export function withChecklistLine(report: string, line: string | null | undefined): string {
  const text = report
    .split("\n")
    .filter((row) => !row.trim().startsWith(LINE_START))
    .join("\n")
    .trim();
  return [text, line].filter(Boolean).join("\n");
}
