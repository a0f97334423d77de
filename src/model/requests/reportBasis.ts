import { z } from "zod";
import { LIMITS } from "../server/limits";

/** The engineer's report that a completion was made against; the server refuses one made against an older. */
export const reportBasisSchema = z.strictObject({
  engineerReport: z.string().nullable(),
  engineerHours: z.number().nonnegative().nullable(),
  equipmentHoursAtWork: z.int().nonnegative().nullable(),
});
export type ReportBasis = z.infer<typeof reportBasisSchema>;

/** Taken from the request as it was last read. */
export function reportBasis(request: ReportBasis): ReportBasis {
  const { engineerReport, engineerHours, equipmentHoursAtWork } = request;
  return { engineerReport, engineerHours, equipmentHoursAtWork };
}

function mayComplete({ engineerReport, engineerHours }: ReportBasis): boolean {
  const report = engineerReport?.trim() ?? "";
  return (
    report.length >= LIMITS.MIN_ENGINEER_REPORT_LENGTH &&
    !!engineerHours &&
    engineerHours <= LIMITS.MAX_ENGINEER_HOURS
  );
}

/**
 * A refused completion, to be sent again against the server's report `basis`: with the device's report, or
 * (`adopt`) with the server's own, where that would pass as a completion.
 */
export function withReportChoice(
  body: unknown,
  basis: ReportBasis,
  adopt: boolean,
): Record<string, unknown> | null {
  if (typeof body !== "object" || body === null || Array.isArray(body)) return null;
  if (adopt && !mayComplete(basis)) return null;
  return { ...body, ...(adopt && basis), reportBasis: basis };
}

const hours = z.union([z.string(), z.number()]).nullish();
const shownReport = z.object({
  engineerReport: z.string().nullish(),
  engineerHours: hours,
  equipmentHoursAtWork: hours,
});

/** The two lines that show a report; the hours stand as they were sent. */
export function reportSummary(value: unknown): [report: string, hours: string] {
  const { engineerReport, engineerHours, equipmentHoursAtWork } = shownReport.safeParse(value).data ?? {};
  return [
    engineerReport || "Отчёт отсутствует",
    `Часы работы: ${engineerHours ?? "—"} · Моточасы: ${equipmentHoursAtWork ?? "—"}`,
  ];
}
