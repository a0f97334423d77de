/*
 * Holds the one queue of shift marks and offers it to the screens and, as shiftWork, to the
 * general handling of waiting work. Screens add marks through queueShiftOps and follow the open
 * shift through useCurrentShift; a kept mark moves the shift first and is sent afterwards.
 */
import { useSyncExternalStore } from "react";
import type { Refused } from "@/core/outbox";
import { SHIFT_DOWNTIME_LABELS } from "@/model/operator/downtimes";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { outboxWays, type RefusedItem } from "@/sync/refusedItem";
import { useWaiting } from "@/sync/useOutbox";
import type { WorkQueue } from "@/sync/workQueue";
import type { CurrentShift } from "./currentShift";
import { markedAt, type ShiftOp } from "./shiftMarks";
import { shiftQueue } from "./shiftQueue";

/**
 * Made once at load, so that its users share one outbox, one open shift and one order of marks. A
 * second queue would write the same files from a state of its own.
 */
const queue = shiftQueue();
export const { outbox: shiftOutbox, currentShift, queueShiftOps, keepPhoto } = queue;

/** The user's open shift, as it changes. */
export const useCurrentShift = (userId: string | undefined): CurrentShift | null =>
  useSyncExternalStore(queue.subscribe, () => currentShift(userId));

/** How many of the user's marks the server has not got yet. */
export const useQueuedShiftOps = (userId: string | undefined): number =>
  useWaiting(shiftOutbox, userId).length;

function markText(op: ShiftOp): string {
  switch (op.kind) {
    case "start":
      return dots("Начало смены", op.machine, op.siteName);
    case "downtime":
      return `Простой: ${SHIFT_DOWNTIME_LABELS[op.category].toLowerCase()}`;
    case "resume":
      return "Работа продолжается";
    case "end":
      return dots("Конец смены", `${op.hoursEnd} мото·ч`, op.workKind, op.volume, op.note);
  }
}

/** The refused marks of one shift hang together: without its start none of the others can go. */
function refusedShift(shiftId: string, ops: readonly Refused<ShiftOp>[]): RefusedItem {
  // Removal goes through removeMarks and not straight to the outbox: when the start is among the
  // marks, the shift's pending marks and the open shift have to go with it.
  return {
    key: shiftId,
    lines: [
      { text: "Отметки смены", tone: "crit" },
      ...ops.flatMap((op) => [
        { text: `${formatDateTime(markedAt(op))} · ${markText(op)}`, kind: "secondary" } as const,
        op.refusal,
      ]),
    ],
    ways: outboxWays(shiftOutbox, ops, () => queue.removeMarks(ops)),
  };
}

export const shiftWork: WorkQueue = {
  words: ["отметка", "отметки", "отметок"],
  before: "смена — ",
  isOnHome: true,
  atSignOut: "отметок смены",
  sendEvery: 60_000,
  onlyFor: "OPERATOR",
  subscribe: shiftOutbox.subscribe,
  start: queue.start,
  // One entry for each mark, not for each shift: one refused and two pending marks make three.
  items: () => [
    ...shiftOutbox.refused().map(({ userId }) => ({ userId, isRefused: true })),
    ...shiftOutbox.pending().map(({ userId }) => ({ userId, isRefused: false })),
  ],
  sendNow: queue.sendNow,
  // Groups the user's refused marks by shift, in order of first appearance: marks of shifts A, B,
  // A give one item for A with two marks, then one for B.
  refused: (user) => {
    const own = shiftOutbox.refused().filter(({ userId }) => userId === user);
    const shifts = new Set(own.map(({ shiftId }) => shiftId));
    return [...shifts].map((id) =>
      refusedShift(
        id,
        own.filter(({ shiftId }) => shiftId === id),
      ),
    );
  },
};
