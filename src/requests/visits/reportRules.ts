import { hasKept } from "@/core/taken";
import type { PickedPhoto } from "@/media/takePhoto";
import type { VisitCheck } from "@/model/requests/followUpBodies";
import { collectVisitChecks, type VisitCheckDrafts } from "@/model/requests/followUpRules";
import type { FollowUpVisit } from "@/model/requests/followUpVisits";
import { tooShort } from "@/ui/tooShort";

/** A report as entered so far. */
export interface ReportDraft {
  report: string;
  checks: VisitCheckDrafts<PickedPhoto>;
  /** The checklist that was answered, as text; empty in a new report. */
  checksOf: string;
}

export const NEW_REPORT: ReportDraft = { report: "", checks: {}, checksOf: "" };

/** Whether there is anything to lose. */
export const isBegun = ({ report, checks }: ReportDraft): boolean =>
  !!report.trim() ||
  Object.values(checks).some(
    ({ skipped, note, measurement, photo }) => skipped || !!note.trim() || !!measurement?.trim() || !!photo,
  );

export const checklistOf = ({ handover }: Pick<FollowUpVisit, "handover">): readonly VisitCheck[] =>
  handover?.checklist ?? [];

/** The answers to this checklist: each stays with its item while others change. Equal items are told by their order. */
export function checksFor(
  { checks, checksOf }: ReportDraft,
  checklist: readonly VisitCheck[],
): ReportDraft["checks"] {
  const answered: VisitCheck[] = checksOf ? JSON.parse(checksOf) : [];
  const open = answered.map((item, place) => ({ ...item, entered: checks[place] }));
  const found = checklist.map(({ label, kind }) => {
    const place = open.findIndex((item) => item.label === label && item.kind === kind);
    return place < 0 ? undefined : open.splice(place, 1)[0]?.entered;
  });
  return Object.fromEntries(found.flatMap((entered, index) => (entered ? [[index, entered]] : [])));
}

/** What is missing for the report to be sent: its text, or the items of the checklist that are not answered. */
export function reportLacks(draft: ReportDraft, { handover }: Pick<FollowUpVisit, "handover">): string[] {
  const checks = checksFor(draft, checklistOf({ handover }));
  const open = checklistOf({ handover }).filter((item, index) => {
    const entered = checks[index];
    return !collectVisitChecks([item], entered ? { 0: entered } : {}).valid;
  });
  const report = tooShort(draft.report, 3, "отчёт выезда");
  return [...(report ? [report] : []), ...open.map(({ label }) => `«${label}»`)];
}

/** What is sent as the report, and the photos that go along; nothing while something is missing. */
export function reportBody(draft: ReportDraft, visit: Pick<FollowUpVisit, "handover" | "reportRevision">) {
  const report = draft.report.trim();
  const checklist = checklistOf(visit);
  const { results, files, valid } = collectVisitChecks(checklist, checksFor(draft, checklist));
  if (report.length < 3 || !valid) return null;
  const body = checklist.length > 0 ? { report, revision: visit.reportRevision, results } : { report };
  return { body, files };
}

type ReportBody = NonNullable<ReturnType<typeof reportBody>>["body"];

/** The server has the report as it was sent. */
export function holdsReport({ report, handover }: FollowUpVisit, sent: ReportBody): boolean {
  const { results = [] } = "results" in sent ? sent : {};
  return (
    report === sent.report &&
    results.every(({ photoIndex: _, ...result }, place) => hasKept(handover?.checkResults?.[place], result))
  );
}

/** Whether the visit's report is this one: a save whose answer was lost may have arrived. */
export function isSaved(draft: ReportDraft, visit: FollowUpVisit): boolean {
  const sent = reportBody(draft, visit);
  return !!sent && holdsReport(visit, sent.body);
}
