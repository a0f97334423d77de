import type { ReportBasis } from "./reportBasis";

// Read by hand: the queues need it from the app's first moment, and the format library is slow to load.

const isHours = (value: unknown): value is number | null =>
  value === null || (typeof value === "number" && value >= 0 && Number.isFinite(value));

function isReport(value: unknown): value is ReportBasis {
  if (typeof value !== "object" || value === null || Object.keys(value).length !== 3) return false;
  const { engineerReport, engineerHours, equipmentHoursAtWork } = value as Record<string, unknown>;
  return (
    (engineerReport === null || typeof engineerReport === "string") &&
    isHours(engineerHours) &&
    isHours(equipmentHoursAtWork) &&
    (equipmentHoursAtWork === null || Number.isSafeInteger(equipmentHoursAtWork))
  );
}

/** The server's current report, when it refused a completion because the report had changed. */
export function reportConflict(error: unknown): ReportBasis | undefined {
  const { code, details } = (error ?? {}) as { code?: unknown; details?: { currentReport?: unknown } | null };
  const report = code === "STALE_VERSION" ? details?.currentReport : undefined;
  return isReport(report) ? report : undefined;
}
