import { at } from "@/core/at";
import { formOf } from "@/core/formOf";
import { thisPhone, userOutbox } from "@/core/outbox";
import { serverNow } from "@/core/serverClock";
import { formatDateTime } from "@/model/time/dates";
import { type KeptPhoto, keepCopy, partsOf, removeCopies } from "@/sync/keptPhotos";
import { outboxWork } from "@/sync/workQueue";
import type { OperatorReportItem } from "./operatorRecords";
import { operatorMachines } from "./queries";

/** What an operator tells the dispatchers of a breakdown. */
export interface BreakdownReport {
  equipmentId: string;
  /** The machine in words; not sent. */
  machine: string;
  description: string;
  /** The machine stands still. */
  machineDown: boolean;
  /** The downtime whose repair has not held, and the answers of the check after it, as JSON text. */
  repeatForDowntimeId?: string;
  checkAnswers?: string;
  photos: KeptPhoto[];
}

/** A report that waits on the phone, with its own copies of the photos. */
export interface QueuedReport extends BreakdownReport {
  /** The server takes a report once under this key. */
  id: string;
  userId: string;
  queuedAt: string;
  /** When it went out as an inspection whose answer never came: the server may have made a report of that. */
  inspectedAt?: string;
}

const REPORTS = at("operator", "reports");

/** Whether the server has made this report of the inspection, of which the phone has heard no answer. */
function isFromInspection(
  { equipment, description, createdAt }: OperatorReportItem,
  { machine, description: queued, inspectedAt = "" }: QueuedReport,
): boolean {
  // The phone's clock may be set wrong, and the server's is known to the second.
  const ahead = serverNow().getTime() - Date.now();
  const since = Date.parse(inspectedAt) + ahead - 10_000;
  const [inventoryNumber] = machine.split(" · ");
  return (
    equipment.inventoryNumber === inventoryNumber && description === queued && Date.parse(createdAt) >= since
  );
}

/** Gives the outbox of such reports, and the function that keeps one there. */
export function reportQueue(surroundings = thisPhone) {
  const { files } = surroundings;
  /** The downtimes whose repair has not held, as the server has just been told. */
  const repeated: string[] = [];

  async function send(item: QueuedReport): Promise<void> {
    const { id, userId: user } = item;
    if (item.inspectedAt) {
      const reports = await surroundings.api<OperatorReportItem[]>(REPORTS, { user });
      if (reports.some((report) => isFromInspection(report, item))) return;
    }
    const form = await reportForm(item, files);
    await surroundings.api(REPORTS, { form, idempotencyKey: id, user });
    if (item.repeatForDowntimeId) repeated.push(item.repeatForDowntimeId);
  }

  const outbox = userOutbox<QueuedReport>(
    "pending-reports.json",
    { send, onRemoved: ({ photos }) => removeCopies(files, photos) },
    surroundings,
  );

  /** Keeps a report until it can be sent. Fails when it or one of its photos can't be written to the phone. */
  async function queueReport(report: Omit<QueuedReport, "queuedAt">): Promise<void> {
    const photos: KeptPhoto[] = [];
    for (const [index, photo] of report.photos.entries())
      photos.push(await keepCopy(files, "pending-reports", `${report.id}-${index}`, photo));
    await outbox.keep({ ...report, photos, queuedAt: new Date().toISOString() });
  }

  return { outbox, queueReport, repeated };
}
const { repeated, ...queue } = reportQueue();
export const { outbox: reportOutbox, queueReport } = queue;

export const reportsWork = outboxWork(reportOutbox, {
  words: ["сообщение о поломке", "сообщения о поломке", "сообщений о поломке"],
  isOnHome: true,
  atSignOut: "сообщений о поломке",
  sendEvery: 60_000,
  changes: ["operator"],
  // The card would ask again whether the fault is gone.
  showTaken: (queries) => {
    const told = repeated.splice(0);
    queries.setQueryData(operatorMachines().queryKey, (known) =>
      known?.map((machine) =>
        told.includes(machine.repairCheck?.downtimeId ?? "") ? { ...machine, repairCheck: null } : machine,
      ),
    );
  },
  describe: ({ id, queuedAt, machine, description }) => ({
    key: id,
    title: `Сообщение о поломке от ${formatDateTime(queuedAt)}`,
    details: [machine, description],
  }),
});

export async function reportForm(report: BreakdownReport, files = thisPhone.files): Promise<FormData> {
  const { equipmentId, description, machineDown, repeatForDowntimeId, checkAnswers, photos } = report;
  const fields = { equipmentId, description, machineDown, repeatForDowntimeId, checkAnswers };
  return formOf(fields, { files: await partsOf(files, photos) }, files.appendFile);
}
