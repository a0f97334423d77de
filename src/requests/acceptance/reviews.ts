import type { Tolerance } from "@/model/requests/tolerances";
import { type CodeOf, codes } from "@/model/text/codes";

/** How much one return of works may say. */
export const ACCEPTANCE_REVIEW_LIMIT = {
  ROWS: 20,
  PHOTOS: 4,
  /** The server's own limit: the phone's photos are smaller. */
  PHOTO_BYTES: 5 * 1024 * 1024,
  NOTE: 700,
} as const;

/** The shortest remark or answer that says anything. */
export const MIN_NOTE = 3;

const visitEvidence = codes({ PHOTO: "Фото", MEASUREMENT: "Повторный замер" });
export const VISIT_EVIDENCE_LABELS = visitEvidence.labels;
export type VisitEvidence = CodeOf<typeof visitEvidence.codes>;

/** A line of the act, as it stands now. */
export interface AcceptanceLine {
  /** "visit:…" for a follow-up visit, "control:…" for a control step. */
  key: string;
  label: string;
  value: string;
  outsideTolerance: boolean;
  /** The photo that proves the line. */
  evidencePhotoUrl?: string;
  /** Only a measured line may be measured again. */
  measurement?: unknown;
}

export const isVisitLine = ({ key }: { key: string }) => key.startsWith("visit:");
export const isControlLine = ({ key }: { key: string }) => key.startsWith("control:");

/** What the accepting side finds wrong with one line, and how that went on. */
export interface AcceptanceRemark {
  key: string;
  /** Names the line in every version of the act. */
  identity: string;
  label: string;
  note: string;
  /** The line's value when the works were returned. */
  value: string;
  /** The line now; none once it has been removed. */
  current?: { value: string };
  photoId?: string;
  /** What the answer about a visit has to bring. */
  visitEvidence?: VisitEvidence;
  requiresRemeasurement?: true;
  measurement?: { value: number; tolerance: Tolerance };
  /** The engineer's latest answer. */
  response?: {
    note: string;
    at: string;
    photoId?: string;
    /** As typed, with its unit. */
    visitMeasurement?: string;
    remeasurement?: { value: number; outsideTolerance: boolean };
  };
  decision?: { status: "CONFIRMED" | "REOPENED"; note: string; at: string };
  canReply: boolean;
  canDecide: boolean;
}

/** A line of the act that is no longer what it was when the works were returned. */
export interface AcceptanceChange {
  identity: string;
  label: string;
  /** None for a line added since. */
  before: string | null;
  /** None for a line removed since. */
  after: string | null;
}

/** One return of works with remarks. */
export interface AcceptanceReview {
  id: string;
  createdAt: string;
  remarks: AcceptanceRemark[];
  changes: AcceptanceChange[];
}

export interface AcceptanceReviewList {
  /** The latest first; only that one still counts. */
  reviews: AcceptanceReview[];
  /** What can be remarked now. */
  lines: AcceptanceLine[];
}

/** An engineer's answer that waits for the dispatcher. */
export interface AcceptanceReviewQueueItem {
  reviewId: string;
  /** Of the remarked line. */
  key: string;
  requestId: string;
  number: string;
  title: string;
  label: string;
  period: "TODAY" | "OVERDUE" | "UPCOMING";
  dueAt?: string;
  answeredAt: string;
  hasPhoto: boolean;
  hasMeasurement: boolean;
}
