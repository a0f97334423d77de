import { hasRecord } from "@/core/api";
import { at } from "@/core/at";
import { StrangerError } from "@/core/errors";
import { formOf } from "@/core/formOf";
import { staysInOutbox, thisPhone, userOutbox } from "@/core/outbox";
import { inOrder } from "@/device/inOrder";
import type { ShiftReport } from "@/model/operator/shiftReports";
import { newUuid } from "@/model/server/ids";
import { dots } from "@/model/text/texts";
import { type KeptPhoto, keepCopy, partsOf, removeCopies } from "@/sync/keptPhotos";
import { type CurrentShift, isMarkable } from "./currentShift";
import { afterMark, caughtUp, isHeld, type ShiftOp, surelyLacks } from "./shiftMarks";

const SHIFTS = at("operator", "shifts");

/** A mark as its press makes it. */
export type NewMark = ShiftOp extends infer Op
  ? Op extends ShiftOp
    ? Omit<Op, "key" | "userId">
    : never
  : never;

const photoOf = (op: ShiftOp): KeptPhoto | null => ("photo" in op ? op.photo : null);

/** An operator's marks on their way to the server, and his open shift as the phone knows it. */
export function shiftQueue(surroundings = thisPhone) {
  const { api, files } = surroundings;

  async function requestOf(op: ShiftOp) {
    const photo = await partsOf(files, [photoOf(op)]);
    switch (op.kind) {
      case "start": {
        const { shiftId: id, equipmentId, siteId, startedAt, hoursStart } = op;
        const fields = { id, equipmentId, siteId, startedAt, hoursStart };
        return { path: SHIFTS, form: await formOf(fields, { photo }, files.appendFile) };
      }
      case "downtime": {
        const { shiftId, downtimeId: id, category, startedAt } = op;
        const path = at("operator", "shifts", shiftId, "downtimes");
        return { path, method: "POST", body: { id, category, startedAt } };
      }
      case "resume": {
        const { shiftId, endedAt } = op;
        return { path: at("operator", "shifts", shiftId, "resume"), method: "POST", body: { endedAt } };
      }
      case "end": {
        const { shiftId, endedAt, hoursEnd, workKind, volume, note } = op;
        const signature = op.signature && JSON.stringify(op.signature);
        const fields = { endedAt, hoursEnd, workKind, volume, note, signature };
        const form = await formOf(fields, { photo }, files.appendFile);
        return { path: at("operator", "shifts", shiftId, "end"), form };
      }
    }
  }

  /** The user's shifts, or nothing when the server refuses to show them. */
  async function shiftsOf({ userId }: Pick<ShiftOp, "userId">): Promise<ShiftReport[] | null> {
    try {
      const shifts = await api<ShiftReport[]>(SHIFTS, { user: userId });
      if (!Array.isArray(shifts)) throw new StrangerError();
      return shifts;
    } catch (failure) {
      if (staysInOutbox(failure)) throw failure;
      return null;
    }
  }

  async function send(op: ShiftOp): Promise<void> {
    const { path, ...request } = await requestOf(op);
    /** Somebody on the way may say yes to what never reached the server. */
    const check = async (answer: unknown) => {
      if (hasRecord(answer)) return;
      const shifts = await shiftsOf(op);
      if (shifts && surelyLacks(shifts, op)) throw new StrangerError();
    };
    try {
      await api(path, { ...request, idempotencyKey: op.key, user: op.userId, check });
    } catch (failure) {
      if (staysInOutbox(failure)) throw failure;
      const shifts = await shiftsOf(op);
      if (!shifts || !isHeld(shifts, op)) throw failure;
    }
  }

  const outbox = userOutbox<ShiftOp>(
    "pending-shifts.json",
    { send, onRemoved: (op) => removeCopies(files, [photoOf(op)]) },
    surroundings,
  );

  const file = files.documentFile("current-shift.json");
  const listeners = new Set<() => void>();
  let shift: CurrentShift | null = null;

  function setCurrentShift(next: CurrentShift | null): void {
    shift = next;
    files.writeText(file, JSON.stringify(next)).catch(() => {});
    for (const listener of [...listeners]) listener();
  }

  async function restore(): Promise<void> {
    await outbox.start();
    const stored = (await files.readJson(file).catch(() => null)) as CurrentShift | null;
    shift = caughtUp(stored, outbox.pending());
    for (const listener of [...listeners]) listener();
  }
  let restoring: Promise<void> | undefined;
  const start = (): Promise<void> => {
    restoring ??= restore();
    return restoring;
  };

  /** The user's own: another one may have left his on this phone. */
  const currentShift = (userId: string | undefined) => (shift?.userId === userId ? shift : null);

  const inMarks = inOrder();

  /**
   * Keeps the marks of one press, and moves the shift after them: an app that ends in between has the marks. Each press
   * builds on the shift as the one before has left it. Fails when the marks can't be written to the phone.
   */
  const queueShiftOps = (
    userId: string,
    marksOf: (shift: CurrentShift | null) => NewMark[] | Promise<NewMark[]>,
  ): Promise<void> =>
    inMarks(async () => {
      await start();
      const marks = await marksOf(currentShift(userId));
      if (marks.length === 0) return;
      const ops = marks.map((mark): ShiftOp => ({ ...mark, key: newUuid(), userId }));
      await outbox.keep(...ops);
      setCurrentShift(ops.reduce(afterMark, shift));
      void outbox.flush();
    });

  /** Takes over the shift that runs on the server, on a phone that knows of none and has no marks of its own. */
  async function adoptServerShift(): Promise<void> {
    const userId = surroundings.userId();
    const isOwn = (op: ShiftOp) => op.userId === userId;
    const knowsBetter = () =>
      !!currentShift(userId ?? undefined) || outbox.pending().some(isOwn) || outbox.refused().some(isOwn);
    if (userId === null || knowsBetter()) return;
    const shifts = await shiftsOf({ userId }).catch(() => null);
    const open = shifts?.find(({ endedAt }) => !endedAt);
    if (open && !knowsBetter()) setCurrentShift(adopted(open, userId));
  }

  /** Takes refused marks of a shift away. Without its start the shift has never been. */
  function removeMarks(ops: readonly ShiftOp[]): void {
    const start = ops.find(({ kind }) => kind === "start");
    const isGone = (op: ShiftOp) => ops.includes(op) || op.shiftId === start?.shiftId;
    for (const op of [...outbox.refused(), ...outbox.pending()].filter(isGone)) outbox.remove(op);
    if (start && shift?.id === start.shiftId) setCurrentShift(null);
    // What was refused may have been so because another shift runs there.
    void adoptServerShift();
  }

  return {
    outbox,
    start,
    currentShift,
    queueShiftOps,
    removeMarks,
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    /** Copies a photo of the counter. Fails when it can't be written to the phone. */
    keepPhoto: async (photo: KeptPhoto | undefined, name: string): Promise<KeptPhoto | null> =>
      photo ? keepCopy(files, "shift-photos", name, photo) : null,
    sendNow: async (): Promise<void> => {
      await start();
      await outbox.flush();
      await adoptServerShift();
    },
  };
}

function adopted(
  { id, equipment, site, startedAt, hoursStart, downtimes }: ShiftReport,
  userId: string,
): CurrentShift {
  const [running = null] = downtimes.flatMap(({ id, category, startedAt, endedAt }) =>
    !endedAt && isMarkable(category) ? [{ id, category, startedAt }] : [],
  );
  return {
    id,
    userId,
    equipmentId: equipment.id,
    machine: dots(equipment.inventoryNumber, equipment.model),
    siteName: site?.name ?? null,
    startedAt,
    hoursStart,
    downtime: running,
    downtimeMinutes: downtimes.reduce((sum, { endedAt, minutes }) => sum + (endedAt ? minutes : 0), 0),
  };
}
