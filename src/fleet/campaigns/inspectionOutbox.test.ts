/*
 * Runs the inspection queue against a fake server while the phone's own file functions stay in
 * use, so what is stored can be read back. The tests steer the server through a shared failure and
 * look at the requests it accepted; both are reset before each test. A second queue made over the
 * same file plays the app being started again.
 */
import { beforeEach, expect, test } from "vitest";
import type { ApiOptions, api } from "@/core/api";
import { ApiError, OfflineError } from "@/core/errors";
import { type Surroundings, thisPhone } from "@/core/outbox";
import { documentFile, fileExists, readJson, removeFile, writeText } from "@/device/files";
import type { PickedPhoto } from "@/media/takePhoto";
import { surviveFaults } from "@/testing/surviveFaults";
import { inspectionQueue, inspectionsWork } from "./inspectionOutbox";

const photo: PickedPhoto = { uri: "file:///cache/shot.jpg", mimeType: "image/jpeg", takenAt: "" };
const resultOf = (equipmentId: string, note = "Трещина", userId = "anna") => ({
  userId,
  campaignId: "brakes",
  equipmentId,
  machine: equipmentId,
  input: { outcome: "NEEDS_REPAIR", note, measurement: "", expectedRevision: "NEW" } as const,
});

let failure: Error | null;
let sent: ApiOptions[];
const phone: Surroundings = {
  ...thisPhone,
  api: (async (_path: string, options: ApiOptions) => {
    // The failure is looked up on each call, so a test can change the server's mood between two
    // flushes. A request that fails is not recorded in the sent list.
    if (failure) throw failure;
    sent.push(options);
  }) as typeof api,
  userId: () => "anna",
};

beforeEach(async () => {
  // Starting offline keeps results waiting, although queueInspection itself sets off a flush that
  // nobody awaits.
  [failure, sent] = [new OfflineError(), []];
  await removeFile(documentFile("campaign-inspections.json"));
  await writeText(photo.uri, "jpeg");
});

test("a refused result outlives the app, and gives way to the next one for its machine", async () => {
  const first = inspectionQueue(phone);
  await first.queueInspection({ ...resultOf("1"), photo });
  await expect(first.queueInspection(resultOf("1"))).rejects.toThrow("Осмотр уже ждёт отправки");
  // On STALE_VERSION the queue reads the campaigns anew, and that call fails here with the same
  // error, so this message becomes the refusal.
  failure = new ApiError(409, { code: "STALE_VERSION", message: "Есть новый результат" });
  await first.outbox.flush();
  await first.outbox.flush();
  await first.outbox.stored();
  const stored = await readJson(documentFile("campaign-inspections.json"));
  expect(stored).toMatchObject({
    items: [],
    failures: [{ equipmentId: "1", error: "Есть новый результат" }],
  });

  // Knows the refused result only from the file, where its reason is stored as "error" and comes
  // back as "refusal".
  const next = inspectionQueue(phone);
  await next.outbox.start();
  const [refused] = next.outbox.refused();
  expect(refused?.refusal).toBe("Есть новый результат");
  failure = null;
  // The form begins with the refused photo.
  await next.queueInspection({ ...resultOf("1", "Уже две"), photo: refused?.photo });
  await next.outbox.flush();
  expect([next.outbox.refused(), next.outbox.pending()]).toEqual([[], []]);
  const form = sent[0]?.form;
  const fields = ["outcome", "note", "measurement", "expectedRevision", "submissionId", "photo"];
  // User, campaign and machine stay out of the form; the empty measurement is still sent.
  expect([...(form?.keys() ?? [])]).toEqual(fields);
  // The replaced result's copy is deleted without queueInspection waiting for it, hence the
  // polling. The new result has copied that photo before, under its own submission id.
  await expect.poll(() => fileExists(refused?.photo?.uri ?? "")).toBe(false);
});

test("without a photo a result goes as JSON; no more than a hundred wait, and only its user queues one", async () => {
  const { outbox, queueInspection } = inspectionQueue(phone);
  await expect(queueInspection(resultOf("1", "", "boris"))).rejects.toThrow("Войдите в аккаунт заново");
  // Numbers 0 to 99 fill the queue to its limit of 100, so the next one is turned away before
  // anything is stored.
  for (let n = 0; n < 100; n += 1) await queueInspection(resultOf(String(n)));
  await expect(queueInspection(resultOf("100"))).rejects.toThrow("Сначала отправьте накопленные осмотры");
  failure = null;
  await outbox.flush();
  await outbox.flush();
  expect(sent).toHaveLength(100);
  expect(sent[0]).toMatchObject({
    method: "PUT",
    body: { measurement: "", submissionId: expect.any(String) },
  });
});

// In both cases the author saw "Трещина" and sends revision NEW, while the server holds 8. If the
// stored note is still that one, the queue retries with 8; if it is "Уже меняем", the first
// refusal stands.
test.each([
  ["that its author has sent himself is taken", "Трещина", ["8"], 0],
  ["of a colleague is refused", "Уже меняем", [], 1],
])("a correction of a result %s", async (_, note, revisions, refused) => {
  const machine = { id: "1", result: { outcome: "NEEDS_REPAIR", note }, resultRevision: "8" };
  const server = async (path: string, options: ApiOptions) => {
    if (path === "/service-campaigns") return [{ id: "brakes", machines: [machine] }];
    const { expectedRevision } = options.body as { expectedRevision: string };
    if (expectedRevision !== "8") throw new ApiError(409, { code: "STALE_VERSION", message: "" });
    return phone.api(path, options);
  };
  failure = null;
  const { outbox, queueInspection } = inspectionQueue({ ...phone, api: server as typeof api });
  // The leading blank and the empty measurement, which the server's result lacks, must not count
  // as a difference.
  const seen = { outcome: "NEEDS_REPAIR", note: " Трещина", measurement: "" } as const;
  await queueInspection({ ...resultOf("1", "Две трещины"), seen });
  await outbox.flush();
  expect(sent.map(({ body }) => (body as { expectedRevision: string }).expectedRevision)).toEqual(revisions);
  expect(outbox.refused()).toHaveLength(refused);
});

test("whatever fails, a result that was kept arrives once and in order", () =>
  surviveFaults((phone) => {
    const { outbox, queueInspection } = inspectionQueue(phone);
    // The note doubles as the machine's id, so results with different notes don't collide as
    // duplicates.
    const keep = (userId: string, note: string) =>
      queueInspection({ ...resultOf(note, note, userId), photo });
    return { outbox, keep };
  }));

test("a refused result of an older version names no machine", async () => {
  const { machine: _, ...old } = resultOf("1");
  const stored = { items: [], failures: [{ ...old, error: "Кампания закрыта" }] };
  await writeText(documentFile("campaign-inspections.json"), JSON.stringify(stored));
  // This is the app's shared outbox, not one made for the test, so the file has to be written
  // before it starts.
  await inspectionsWork.start();
  const [refused] = inspectionsWork.refused("anna", []);
  expect(refused?.lines[0]).toMatchObject({ text: "Результат проверки" });
});
