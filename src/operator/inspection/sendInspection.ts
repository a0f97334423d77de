/*
 * Sends an inspection to the server, or turns its remarks into a breakdown report that waits on
 * the phone. When the machine stands, the promise is also noted under the user and machine while
 * the request is still running.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { isTemporaryError } from "@/core/errors";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import type { PickedPhoto } from "@/media/takePhoto";
import { AppError } from "@/model/server/errors";
import { keepReport, machineOf, noteSending } from "../report/sendReport";
import type { Inspection } from "./inspectionForm";
import { inspectionReportText } from "./inspectionRules";

export interface NewInspection extends Inspection {
  equipmentId: string | undefined;
  /** In words. */
  machine: string;
  photos: PickedPhoto[];
}

/** "reported": the remarks are with the dispatchers; "kept": they wait on the phone. */
export type InspectionOutcome = "clean" | "reported" | "kept";

/**
 * Without a network only remarks are kept, as a breakdown report. Fails when the server refuses the inspection, and when
 * it can neither be sent nor kept.
 */
export function sendInspection(
  inspection: NewInspection,
  userId: string,
  key: string,
): Promise<InspectionOutcome> {
  const { equipmentId, machineDown } = inspection;
  const sending = sendOrKeep(inspection, userId, key);
  if (equipmentId && machineDown) noteSending(machineOf(userId, equipmentId), sending);
  return sending;
}

async function sendOrKeep(
  { equipmentId, machine, items, hasRemarks, machineDown, photos }: NewInspection,
  userId: string,
  key: string,
): Promise<InspectionOutcome> {
  if (!equipmentId)
    throw new AppError("NO_MACHINE", "Не выбрана машина — откройте осмотр с её карточки на главной");
  // Taken before the request, so a kept report carries the time of the inspection and not of the
  // failure.
  const inspectedAt = new Date().toISOString();
  try {
    const fields = { equipmentId, items: JSON.stringify(items), machineDown };
    const files = hasRemarks ? photos.map((photo) => photoPart(photo)) : [];
    const answer = await api<{ reportId?: string } | null>(at("operator", "inspections"), {
      form: await formOf(fields, { files }),
      idempotencyKey: key,
      user: userId,
    });
    // The server's answer decides, not hasRemarks: a reportId means that a report was made.
    return answer?.reportId ? "reported" : "clean";
  } catch (failure) {
    // Only remarks that met a temporary error go on to be kept; any other failure reaches the
    // caller.
    if (!hasRemarks || !isTemporaryError(failure)) throw failure;
  }
  const description = inspectionReportText(items);
  const report = { equipmentId, machine, description, machineDown, photos };
  // The id comes from the key, "k1" giving "k1-report", so the same key leads to the same report
  // id.
  await keepReport({ ...report, id: `${key}-report`, userId, inspectedAt });
  return "kept";
}
