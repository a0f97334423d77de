import { codes } from "@/model/text/codes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";

// The web page on which a client sees his machines and their maintenance. The platform applies these rules; the app
// only hands out the page's address.

export const CLIENT_PORTAL = {
  /** How far ahead the plan reaches. */
  PLAN_DAYS: 90,
  /** Submissions from one address. */
  PER_IP_HOUR: 10,
  /** Submissions that wait to be checked. */
  MAX_PENDING: 20,
  DECIDED_SHOWN: 30,
} as const;

const submissionKinds = codes({ EQUIPMENT: "Машина", SITE: "Объект" });
export const CLIENT_SUBMISSION_KIND_LABELS = submissionKinds.labels;

export const CLIENT_SUBMISSION_STATUS_LABELS = codes({
  PENDING: "На проверке",
  ACCEPTED: "Принято",
  REJECTED: "Отклонено",
}).labels;

interface SubmittedMachine {
  manufacturer: string;
  model: string;
  number: string;
  year?: number | null;
  engineHours?: number | null;
}

interface SubmittedSite {
  name: string;
  address: string;
  contactName?: string | null;
  contactPhone?: string | null;
}

/** A machine or site that a client has entered himself. */
type ClientSubmission = ({ kind: "EQUIPMENT" } & SubmittedMachine) | ({ kind: "SITE" } & SubmittedSite);

export function submissionTitle(submission: ClientSubmission): string {
  if (submission.kind === "SITE") return submission.name;
  const { manufacturer, model, number } = submission;
  return dots(`${manufacturer} ${model}`, number);
}

/** The machine as the form for a new one takes it; its kind is left to who accepts it. */
export function equipmentDraft({ manufacturer, model, number, year, engineHours }: SubmittedMachine) {
  return {
    inventoryNumber: number,
    manufacturer,
    model,
    kind: "",
    year: year ?? null,
    engineHours: engineHours ?? 0,
  };
}

export function siteDraft({ name, address, contactName, contactPhone }: SubmittedSite) {
  return { name, address, contactName: contactName ?? null, contactPhone: contactPhone ?? null };
}

/** A machine of the company's maintenance plan. */
interface PlannedMaintenance {
  equipment: { id: string };
  /** YYYY-MM-DD. */
  dueDate: string;
  /** In engine hours; negative when overdue. */
  maintenance: { dueAt: number; remaining: number };
  rateSource: string;
  openMaintenance: { number: string; plannedAt: string | null } | null;
}

/** One client's rows of the plan, as he sees them. */
export function portalPlan(rows: readonly PlannedMaintenance[]) {
  return rows.map(
    ({ equipment, dueDate, maintenance: { dueAt, remaining }, rateSource, openMaintenance }) => ({
      equipmentId: equipment.id,
      title: `ТО на ${formatNumber(dueAt)} мото·ч`,
      hint: hintOf(remaining),
      // A guessed rate is no ground to promise a day.
      dueDate: rateSource === "READINGS" || remaining <= 0 ? dueDate : null,
      request: openMaintenance && { number: openMaintenance.number, plannedAt: openMaintenance.plannedAt },
    }),
  );
}

function hintOf(remaining: number): string {
  if (remaining === 0) return "пора";
  const hours = `${formatNumber(Math.abs(remaining))} мото·ч`;
  return remaining < 0 ? `перепробег ${hours}` : `через ~${hours}`;
}
