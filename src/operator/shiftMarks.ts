import type { ShiftReport } from "@/model/operator/shiftReports";
import type { SignaturePath } from "@/model/requests/signatures";
import type { KeptPhoto } from "@/sync/keptPhotos";
import { type CurrentShift, isMarkable, type MarkedDowntimeCategory, withDowntime } from "./currentShift";

interface Mark {
  key: string;
  userId: string;
  /** Made on the phone at the start; the server files all marks of the shift under it. */
  shiftId: string;
}

interface StartMark extends Mark {
  kind: "start";
  equipmentId: string;
  /** The machine and the site in words: they are not sent. */
  machine: string;
  siteName: string | null;
  siteId: string | null;
  startedAt: string;
  hoursStart: number;
  /** Of the engine-hour counter. */
  photo: KeptPhoto | null;
}

interface DowntimeMark extends Mark {
  kind: "downtime";
  downtimeId: string;
  category: MarkedDowntimeCategory;
  startedAt: string;
}

interface ResumeMark extends Mark {
  kind: "resume";
  endedAt: string;
}

export interface ShiftSignature {
  signerName: string;
  signerPosition: string;
  path: SignaturePath;
  signedAt: string;
}

/** It also ends a running downtime. */
interface EndMark extends Mark {
  kind: "end";
  /** Not sent. Older marks lack it. */
  equipmentId?: string;
  endedAt: string;
  hoursEnd: number;
  workKind: string | null;
  volume: string | null;
  note: string | null;
  /** By the customer's foreman. */
  signature: ShiftSignature | null;
  photo: KeptPhoto | null;
}

/** What an operator marks on the phone and the server must still get. */
export type ShiftOp = StartMark | DowntimeMark | ResumeMark | EndMark;

/** The last reading of a machine's counter that only the phone knows, whoever has entered it. */
export const waitingHours = (waiting: readonly ShiftOp[], equipmentId: string | undefined): number =>
  Math.max(
    0,
    ...waiting.map((op) => (op.kind === "end" && op.equipmentId === equipmentId ? op.hoursEnd : 0)),
  );

export const markedAt = (op: ShiftOp): string => ("startedAt" in op ? op.startedAt : op.endedAt);

/** The open shift after a mark. */
export function afterMark(shift: CurrentShift | null, op: ShiftOp): CurrentShift | null {
  const lastMarkAt = markedAt(op);
  if (op.kind === "start") {
    const { shiftId: id, userId, equipmentId, machine, siteName, startedAt, hoursStart } = op;
    const begun = { id, userId, equipmentId, machine, siteName, startedAt, hoursStart };
    return { ...begun, downtime: null, downtimeMinutes: 0, lastMarkAt };
  }
  if (shift?.id !== op.shiftId) return shift;
  if (op.kind === "end") return null;
  const downtime =
    op.kind === "downtime" ? { id: op.downtimeId, category: op.category, startedAt: op.startedAt } : null;
  return { ...withDowntime(shift, downtime, lastMarkAt), lastMarkAt };
}

/** A reason tapped twice: its screen closes at the first tap, and the second one lands on the button that resumes. */
const SECOND_TAP_MS = 1000;

/** What "Работа продолжается" marks. */
export function resumeMarks(shift: CurrentShift | null, now: Date) {
  if (!shift?.downtime) return [];
  const stoodFor = now.getTime() - Date.parse(shift.downtime.startedAt);
  if (Math.abs(stoodFor) < SECOND_TAP_MS) return [];
  return [{ kind: "resume", shiftId: shift.id, endedAt: now.toISOString() } as const];
}

/** What the stored shift has become by marks that the app could keep, but not note in it before it ended. */
export function caughtUp(stored: CurrentShift | null, waiting: readonly ShiftOp[]): CurrentShift | null {
  const isMissing = (op: ShiftOp) =>
    !stored || (op.userId === stored.userId && markedAt(op) > (stored.lastMarkAt ?? ""));
  return waiting.filter(isMissing).reduce(afterMark, stored);
}

const isSame = (one: string | null, other: string) => one !== null && Date.parse(one) === Date.parse(other);

/** Whether the server has the mark: the answer to an earlier try may have been lost. */
export function isHeld(shifts: readonly ShiftReport[], op: ShiftOp): boolean {
  const shift = shifts.find(({ id }) => id === op.shiftId);
  if (!shift) return false;
  switch (op.kind) {
    case "start":
      return true;
    case "downtime":
      return shift.downtimes.some(({ id }) => id === op.downtimeId);
    case "resume":
      return shift.downtimes.some(({ endedAt }) => isSame(endedAt, op.endedAt));
    case "end":
      return isSame(shift.endedAt, op.endedAt);
  }
}

const DAY_MS = 24 * 60 * 60_000;

/** Work that goes on ends a running downtime of the operator's own. */
const shouldHaveEnded = (
  { category, startedAt, endedAt }: ShiftReport["downtimes"][number],
  resume: ResumeMark,
): boolean => !endedAt && isMarkable(category) && Date.parse(startedAt) < Date.parse(resume.endedAt);

/** Whether the server can't have taken the mark. It may no longer list a shift that began long ago. */
export function surelyLacks(shifts: readonly ShiftReport[], op: ShiftOp): boolean {
  if (isHeld(shifts, op)) return false;
  const shift = shifts.find(({ id }) => id === op.shiftId);
  if (op.kind === "resume") return !!shift?.downtimes.some((downtime) => shouldHaveEnded(downtime, op));
  if (!shift) return Date.now() - Date.parse(markedAt(op)) < DAY_MS;
  return op.kind === "downtime" || !shift.endedAt;
}
