/*
 * Puts the start mark of a new shift into the phone's queue, along with a kept copy of the
 * counter's photo, and remembers the site for the machine's next start.
 */
import type { PickedPhoto } from "@/media/takePhoto";
import { AppError } from "@/model/server/errors";
import { newUuid } from "@/model/server/ids";
import { keepPhoto, queueShiftOps } from "../shiftOutbox";
import { rememberSite } from "./lastSites";

export interface NewShift {
  equipmentId: string | undefined;
  machine: string;
  site: { id: string; name: string } | null;
  hoursStart: number;
  photo: PickedPhoto | undefined;
}

/** Begins a shift on the phone, with or without a network. */
export function startShift(userId: string, { equipmentId, machine, site, hoursStart, photo }: NewShift) {
  // Time and id are fixed at the press, before any wait for earlier marks.
  const startedAt = new Date().toISOString();
  const shiftId = newUuid();
  return queueShiftOps(userId, async (running) => {
    // Checked inside the queue's turn, where running is already what the press before has left: a
    // second start right after the first ends here.
    if (running) throw new AppError("SHIFT_RUNS", `Смена уже идёт: ${running.machine}. Сначала закончите её`);
    if (!equipmentId)
      throw new AppError("NO_MACHINE", "Не выбрана машина — начните смену с её карточки на главной");
    // The remembered site is only a convenience, so a failed write must not stop the start. A null
    // site clears the old one.
    await rememberSite(equipmentId, site).catch(() => {});
    return [
      {
        kind: "start",
        shiftId,
        equipmentId,
        machine,
        siteId: site?.id ?? null,
        siteName: site?.name ?? null,
        startedAt,
        hoursStart,
        photo: await keepPhoto(photo, `${shiftId}-start`),
      },
    ];
  });
}
