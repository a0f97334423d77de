import { useSyncExternalStore } from "react";
import { at } from "@/core/at";
import { ApiError } from "@/core/errors";
import { formOf } from "@/core/formOf";
import { type Refused, thisPhone, userOutbox } from "@/core/outbox";
import type { PickedPhoto } from "@/media/takePhoto";
import type { ServiceCampaignResult } from "@/model/fleet/campaignBodies";
import { CAMPAIGN_OUTCOME_LABELS, type CampaignMachine, type ServiceCampaign } from "@/model/fleet/campaigns";
import { AppError } from "@/model/server/errors";
import { newUuid } from "@/model/server/ids";
import { dots } from "@/model/text/texts";
import { keepCopy, partsOf, removeCopies } from "@/sync/keptPhotos";
import { outboxWork } from "@/sync/workQueue";
import { serviceCampaigns } from "./campaignQueries";
import { isSameResult, machineIn, revisionOf, withResult } from "./campaignRules";

const MAX_WAITING = 100;

/** Whose result for which machine: of each there is one at a time. */
interface Inspection {
  userId: string;
  campaignId: string;
  equipmentId: string;
}

interface NewInspection extends Inspection {
  /** The machine in words; not sent, and not known of an old result. */
  machine?: string;
  input: ServiceCampaignResult;
  /** The stored result that its author saw, if any. */
  seen?: CampaignMachine["result"];
  photo?: PickedPhoto;
}

/** The result of a machine's check that waits on the phone, with its own copy of the photo. */
export interface QueuedInspection extends NewInspection {
  input: ServiceCampaignResult & { submissionId: string };
}

const isOf = (one: Inspection) => (other: Inspection) =>
  other.userId === one.userId && other.campaignId === one.campaignId && other.equipmentId === one.equipmentId;

interface Stored {
  items: QueuedInspection[];
  /** What the server has refused, with the reason. */
  failures: (QueuedInspection & { error: string })[];
}

const isRefused = (item: QueuedInspection): item is Refused<QueuedInspection> => "refusal" in item;

const twoLists = {
  read(stored: unknown) {
    const { items = [], failures = [] } = stored as Partial<Stored>;
    return [...failures.map(({ error, ...item }) => ({ ...item, refusal: error })), ...items];
  },
  write: (all: readonly QueuedInspection[]): Stored => ({
    items: all.filter((item) => !isRefused(item)),
    failures: all.filter(isRefused).map(({ refusal, ...item }) => ({ ...item, error: refusal })),
  }),
};

/** Gives the outbox of such results, and the function that keeps one there. */
export function inspectionQueue(surroundings = thisPhone) {
  const { api, files } = surroundings;
  const taken: QueuedInspection[] = [];

  async function put({ userId: user, campaignId, equipmentId, photo, input }: QueuedInspection) {
    const [file] = await partsOf(files, [photo ?? null]);
    const parts = file && { photo: { ...file, name: "inspection.jpg" } };
    const content = parts ? { form: await formOf(input, parts, files.appendFile) } : { body: input };
    const path = at("service-campaigns", campaignId, "machines", equipmentId, "result");
    await api(path, { method: "PUT", ...content, idempotencyKey: input.submissionId, user });
  }

  /** The present revision of the stored result, if that is still the one that the new one's author saw. */
  async function revisionOfSeen({ userId: user, campaignId, equipmentId, seen }: QueuedInspection) {
    const all = await api<ServiceCampaign[]>(at("service-campaigns"), { user });
    const machine = machineIn(all, campaignId, equipmentId);
    return machine?.result && isSameResult(machine.result, seen) ? revisionOf(machine) : undefined;
  }

  async function send(item: QueuedInspection) {
    try {
      await put(item);
    } catch (failure) {
      if (!(failure instanceof ApiError) || failure.code !== "STALE_VERSION") throw failure;
      // Whoever corrects his own result before the list was read anew does not know its revision.
      const expectedRevision = await revisionOfSeen(item);
      if (!expectedRevision) throw failure;
      await put({ ...item, input: { ...item.input, expectedRevision } });
    }
    taken.push(item);
  }

  const outbox = userOutbox<QueuedInspection>(
    "campaign-inspections.json",
    {
      send,
      format: twoLists,
      onRemoved: ({ photo }) => removeCopies(files, [photo ?? null]),
    },
    surroundings,
  );

  /**
   * Keeps a result until it can be sent; it takes the place of a refused one for the same machine. Fails when it or its
   * photo can't be written to the phone, and when no more may wait.
   */
  async function queueInspection({ photo, ...inspection }: NewInspection): Promise<void> {
    await outbox.start();
    if (inspection.userId !== surroundings.userId())
      throw new AppError("UNAUTHENTICATED", "Войдите в аккаунт заново");
    if (outbox.pending().length >= MAX_WAITING)
      throw new AppError("QUEUE_FULL", "Сначала отправьте накопленные осмотры");
    if (outbox.pending().some(isOf(inspection))) throw new AppError("DUPLICATE", "Осмотр уже ждёт отправки");
    const replaced = outbox.refused().filter(isOf(inspection));
    const submissionId = newUuid();
    const copy = photo && (await keepCopy(files, "campaign-inspection-photos", submissionId, photo));
    await outbox.keep({
      ...inspection,
      input: { ...inspection.input, submissionId },
      photo: photo && copy && { ...photo, uri: copy.uri },
    });
    for (const refused of replaced) outbox.remove(refused);
    void outbox.flush();
  }

  /** What the server has taken since the last call. */
  const newlyTaken = () => taken.splice(0);

  return { outbox, queueInspection, newlyTaken };
}
export const { outbox: inspectionOutbox, queueInspection, newlyTaken } = inspectionQueue();

/** The user's result for a machine that the server has not taken, and the way to discard a refused one. */
export function useInspectionOperation(campaignId: string, equipmentId: string, userId = "") {
  const isMeant = isOf({ userId, campaignId, equipmentId });
  const find = () => inspectionOutbox.pending().find(isMeant) ?? inspectionOutbox.refused().find(isMeant);
  const operation = useSyncExternalStore<QueuedInspection | Refused<QueuedInspection> | undefined>(
    inspectionOutbox.subscribe,
    find,
  );
  const refused = operation && isRefused(operation) ? operation : undefined;
  return { operation, error: refused?.refusal, discard: () => refused && inspectionOutbox.remove(refused) };
}

export const inspectionsWork = outboxWork(inspectionOutbox, {
  words: ["результат проверки", "результата проверки", "результатов проверки"],
  atSignOut: "результатов проверки",
  sendEvery: 30_000,
  changes: ["service-campaigns"],
  showTaken(queries) {
    const { queryKey } = serviceCampaigns();
    // What was asked for before would undo it, and count as fresh.
    void queries.cancelQueries({ queryKey });
    for (const item of newlyTaken()) queries.setQueryData(queryKey, (all) => all && withResult(all, item));
  },
  describe: ({ machine, input: { submissionId, outcome, measurement, note } }) => ({
    key: submissionId,
    title: dots("Результат проверки", machine),
    details: [dots(CAMPAIGN_OUTCOME_LABELS[outcome], measurement), note ?? ""],
    shownAt: { text: "Сервисные кампании", to: "/service-campaigns" },
  }),
});
