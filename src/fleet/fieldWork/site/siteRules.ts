import type { ObstacleTask, SiteObstacleInput, SiteReadinessInput } from "@/model/fleet/fieldVisits";
import { SITE_READINESS_LABELS } from "@/model/fleet/fleetCodes";
import { dots } from "@/model/text/texts";
import { parseDateTimeInput } from "@/model/time/dateInput";
import { formatDateTime } from "@/model/time/dates";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";
import type { FleetFieldWork } from "../queries";

type WithoutVersion<Body> = Body extends unknown ? Omit<Body, "previousVersion"> : never;
export type SiteAnswer = WithoutVersion<SiteReadinessInput>;
export type ObstacleStep = WithoutVersion<SiteObstacleInput>;

type Site = FleetFieldWork["siteReadiness"];

export const siteLines = (site: Site): Line[] => [
  site ? SITE_READINESS_LABELS[site.status] : "Ждём подтверждения заказчика",
  site?.note && { text: site.note, kind: "caption" },
];

export function taskLines({
  assignee,
  dueAt,
  obstacle,
  result,
  reportedAt,
  confirmedAt,
}: ObstacleTask): Line[] {
  const said = confirmedAt ? "Готовность подтверждена" : "Ждём повторного подтверждения заказчика";
  return [
    dots(assignee, `Устранить до ${formatDateTime(dueAt)}`),
    // Until then it stands above, as the customer's answer.
    confirmedAt && { text: obstacle, kind: "caption" },
    result && { text: result, kind: "caption" },
    reportedAt && { text: said, kind: "caption" },
  ];
}

/** The customer's side has the word: not while somebody still works on the obstacle. */
export const mayAnswerSite = ({ canCheckSite, siteReadiness }: FleetFieldWork): boolean =>
  !!canCheckSite && (!siteReadiness?.task || !!siteReadiness.task.reportedAt);

/** Its answer is the next step: none is there, or an obstacle is said to be gone. */
export const awaitsSiteAnswer = (site: Site): boolean =>
  !site || (!!site.task?.reportedAt && !site.task.confirmedAt);

/** What the site's state says, without the times that the server sets. */
export function siteState(site: Site) {
  const { assigneeId, dueAt = "", result } = site?.task ?? {};
  return [site?.status, site?.note, assigneeId, Date.parse(dueAt), result];
}

/** What an answer about the site is about: an answer for one day says nothing of another. */
export const siteOfVisit = ({ siteReadiness, visit }: Pick<FleetFieldWork, "siteReadiness" | "visit">) => [
  siteState(siteReadiness),
  visit?.startsAt,
];

/** The site once the server has taken a step. */
export function siteAfter(site: Site, step: SiteAnswer | ObstacleStep): Site {
  const task = site?.task;
  const after =
    "status" in step
      ? { ...step, note: step.note.trim(), task: step.status === "READY" ? task : undefined }
      : { ...site, task: { ...task, ...step, ...("result" in step && { result: step.result.trim() }) } };
  return after as Site;
}

export const siteAnswer = (status: SiteAnswer["status"], note: string): SiteAnswer | null =>
  status === "READY" || !tooShort(note) ? { status, note } : null;

export function assignBody({ assigneeId, due }: Typed<"assigneeId" | "due">): ObstacleStep | null {
  const dueAt = parseDateTimeInput(due);
  return assigneeId && dueAt ? { action: "ASSIGN", assigneeId, dueAt } : null;
}

export const reportBody = ({ result }: Typed<"result">): ObstacleStep | null =>
  tooShort(result) ? null : { action: "REPORT", result };

/** The answer that was sent stands there, and was not there before. */
export const holdsAnswer = (now: Site, before: Site | undefined, { status, note }: SiteAnswer): boolean =>
  now?.status === status && now.note === note.trim() && now.at !== before?.at;

/** The same for a step of the obstacle's task. */
export function holdsStep(now: Site, before: Site | undefined, step: ObstacleStep): boolean {
  const task = now?.task;
  if (!task) return false;
  if (step.action === "REPORT") return task.result === step.result.trim() && !before?.task?.reportedAt;
  const isSame = task.assigneeId === step.assigneeId && Date.parse(task.dueAt) === Date.parse(step.dueAt);
  return isSame && task.assignedAt !== before?.task?.assignedAt;
}
