/*
 * Sends steps and photos through the two senders with a fake api in place of the server, while
 * photo files are really written, read and removed through the device's file module. The fake
 * notes every call in `calls` and takes its reply from `answer`, which a test sets to play the
 * server: it may return a record, return something else, or throw. A test sends something, then
 * compares the noted calls with those it expects, in order. Both variables are set anew before
 * each test, but not between two sends of one test, so some tests empty `calls` themselves.
 */
import { beforeEach, expect, test } from "vitest";
import type { ApiOptions, api } from "@/core/api";
import { ApiError, NoResponseError, OfflineError, StrangerError } from "@/core/errors";
import * as files from "@/device/files";
import { actionSender } from "./actionSending";
import { photoSender } from "./photoSending";
import type { QueuedAction } from "./queuedAction";
import { keepPhoto, loadQueue, phoneStorage, saveQueue } from "./queueStorage";
import type { QueuedPhoto } from "./uploadQueue";
import { UploadSpeed } from "./uploadSpeed";

/**
 * One noted call. The form becomes a plain object here, since the entries of real form data are
 * awkward to compare.
 */
interface Call extends Omit<ApiOptions, "form"> {
  path: string;
  form?: Record<string, unknown>;
}

let calls: Call[];
/**
 * Gets the noted call, so that a test can tell a reading, which has no method, from a POST.
 */
let answer: (call: Call) => unknown;
// The reply set here has an id, so it counts as a record and no second look at the request
// follows. `photo` is declared further down, which works because the hook runs only after the
// whole module has been evaluated.
beforeEach(async () => {
  calls = [];
  answer = () => ({ id: "new", light: false });
  await files.writeText(photo.uri, "photo");
});

/**
 * Stands in for the real call. `check` is taken out of the options so that it is not compared, but
 * it still runs on the reply, and what it throws fails the call.
 */
const call = (async (path: string, { form, check, ...options }: ApiOptions = {}) => {
  // A file is noted by its name and type only, such as "full.png image/png".
  const parts = [...(form ?? [])].map(([name, value]) => {
    return [name, value instanceof File ? `${value.name} ${value.type}` : value];
  });
  const made: Call = { path, ...options, ...(form && { form: Object.fromEntries(parts) }) };
  // Noted before the reply is asked for, so calls that fail are counted too.
  calls.push(made);
  const said = answer(made);
  await check?.(said);
  return said;
}) as typeof api;

/**
 * Holds nothing, so no photo counts as refused earlier.
 */
const refusedPhotos = { add: async () => {}, holds: () => false };
const sendStep = actionSender({ api: call, files, storage: phoneStorage, refusedPhotos });
/**
 * `more` is spread last and wins over the defaults. The paths and users expected below rest on
 * "r1" and "anna".
 */
const step = (code: QueuedAction["code"], more: Partial<QueuedAction> = {}): QueuedAction => ({
  id: "s1",
  userId: "anna",
  requestId: "r1",
  requestNumber: "1",
  queuedAt: "",
  status: "sending",
  attempts: 1,
  code,
  ...more,
});

// An id that goes into the path leaves the body: `additionId` is gone from the signature's, and a
// receipt, which has nothing but `quoteId`, sends an empty object. The signature has no
// `signedTotal` here, so no price is read before it.
test.each<[QueuedAction["code"], body: Record<string, unknown> | undefined, path: string, sent: unknown]>([
  ["ACCEPT", undefined, "/requests/r1/accept", undefined],
  ["ARRIVE", undefined, "/requests/r1/arrive", undefined],
  ["COMPLETE", { engineerHours: 2 }, "/requests/r1/complete", { engineerHours: 2 }],
  ["ADDITION", { key: "k" }, "/requests/r1/additions", { key: "k" }],
  ["ADDITION_SIGN", { additionId: "a1", agree: true }, "/additions/a1/sign", { agree: true }],
  ["PART_RECEIVED", { quoteId: "q1" }, "/part-quotes/q1/receive-on-site", {}],
  ["WARRANTY_MARK", { version: "v" }, "/requests/r1/commercial-warranty/field", { version: "v" }],
])("%s goes to its place under its user's name", async (code, body, path, sent) => {
  await sendStep(step(code, { body }));
  // `toEqual` takes an undefined field for an absent one, so the rows without a body hold either
  // way.
  expect(calls).toEqual([{ path, method: "POST", body: sent, user: "anna" }]);
});

// A signature is held back only when it agrees, carries the sum that was seen, and meets a pending
// addition whose price is now another: 6100 signed against 36,600. Each of the other rows changes
// one of these conditions, and the signature goes.
test.each<[string, body: object, signed: number | undefined, now: object, goes: boolean]>([
  ["a higher price", { agree: true }, 6100, { total: 36_600 }, false],
  ["the same price", { agree: true }, 6100, { total: 6100 }, true],
  ["no price any more", { agree: true }, 6100, { total: null }, true],
  // The answer to an earlier try got lost: the server's refusal tells of it.
  ["a decision", { agree: true }, 6100, { total: 36_600, status: "APPROVED" }, true],
  ["a higher price than the one refused", { agree: false }, 6100, { total: 36_600 }, true],
  ["a price after a signature for the scope", { agree: true }, undefined, { total: 36_600 }, true],
])("a signature meets %s", async (_, body, signedTotal, now, goes) => {
  // The reading shows the addition as pending unless the row says otherwise. The POST gets just an
  // id, which is record enough.
  answer = ({ method }) => ({
    id: "r1",
    ...(!method && { additions: [{ id: "a1", status: "PENDING", ...now }] }),
  });
  const sent = sendStep(step("ADDITION_SIGN", { body: { additionId: "a1", ...body }, signedTotal }));
  if (goes) await sent;
  else await expect(sent).rejects.toThrow("Цена изменилась после подписи: подпишите заново");
  // The reading is in `calls` as well, so only calls with a method count. A signature that is held
  // back must post nothing at all.
  expect(calls.filter(({ method }) => method).map((made) => made.body)).toEqual(goes ? [body] : []);
});

// The last column says whether the request proves that the step never arrived. In doubt it counts
// as arrived: some other addition, "a2", is enough for ADDITION, and a request that is merely
// ON_OBJECT says nothing against a warranty mark.
test.each<[QueuedAction["code"], seen: object, isLacking: boolean]>([
  ["ACCEPT", { status: "ASSIGNED" }, true],
  ["ACCEPT", { status: "IN_PROGRESS", assignedTo: { id: "anna" } }, false],
  ["ACCEPT", { status: "CANCELLED" }, false],
  ["ARRIVE", { status: "IN_PROGRESS" }, true],
  ["ARRIVE", { status: "ON_OBJECT", assignedTo: { id: "anna" } }, false],
  ["COMPLETE", { status: "ON_OBJECT" }, true],
  ["COMPLETE", { status: "COMPLETED_BY_ENGINEER" }, false],
  ["ADDITION", { additions: [] }, true],
  ["ADDITION", { additions: [{ id: "a2" }] }, false],
  ["ADDITION_SIGN", { additions: [{ id: "a1", status: "PENDING" }] }, true],
  ["ADDITION_SIGN", { additions: [{ id: "a1", status: "APPROVED" }] }, false],
  ["WARRANTY_MARK", { status: "ON_OBJECT" }, false],
])(
  "%s answered without a record, while the request shows %o: goes again %s",
  async (code, seen, isLacking) => {
    const made = step(code, { body: { additionId: "a1" }, queuedAt: "2026-05-01T10:00:00Z" });
    const request = { id: "r1", history: [], additions: [], ...seen };
    // None of these four replies has an id, so each sends the check to read the request.
    for (const said of [undefined, {}, { ok: true }, { status: "maintenance" }]) {
      answer = ({ method }) => (method ? said : request);
      // Turns the outcome into a boolean: true when the step was rejected and so has to go again.
      const sent = sendStep(made).then(
        () => false,
        () => true,
      );
      expect(await sent).toBe(isLacking);
    }
    // A reading that shows no request decides nothing, and one that is refused leaves the answer as it is.
    answer = () => ({ status: "maintenance" });
    // The reading gets the same useless reply as the POST, so even the codes that lacked nothing
    // above are rejected.
    await expect(sendStep(made)).rejects.toThrow(StrangerError);
    // The POST gets undefined and the reading a 404. `requestOf` turns the 404 into null, and the
    // check then lets the step pass.
    answer = ({ method }) => {
      if (!method) throw new ApiError(404, { code: "NOT_FOUND", message: "" });
    };
    await sendStep(made);
  },
);

// The step was first tried on 2 May. A report handed in on 1 May must be an earlier one, so this
// one goes again; one of 3 May can be its own.
test.each([
  ["that was sent back before this one went", "2026-05-01T10:00:00Z", true],
  ["that went since and was sent back", "2026-05-03T10:00:00Z", false],
])(
  "a report answered without a record, in the words of one %s: goes again %s",
  async (_, createdAt, goes) => {
    const body = { engineerReport: "Заменён фильтр", engineerHours: 2 };
    const handedIn = {
      kind: "TRANSITION",
      toStatus: "COMPLETED_BY_ENGINEER",
      actor: { id: "anna" },
      createdAt,
    };
    const sentBack = { kind: "TRANSITION", toStatus: "ON_OBJECT", actor: { id: "office" }, createdAt };
    // The request is ON_OBJECT again and holds the very words of the report, so neither its status
    // nor its text can decide. Only the time in the history can.
    const request = { id: "r1", status: "ON_OBJECT", ...body, equipmentHoursAtWork: null };
    answer = ({ method }) => (method ? {} : { ...request, history: [handedIn, sentBack] });
    const sent = sendStep(step("COMPLETE", { body, triedAt: "2026-05-02T10:00:00Z" }));
    if (goes) await expect(sent).rejects.toThrow(StrangerError);
    else await sent;
  },
);

test("a signature waits until the present price can be read, unless the request is out of reach for good", async () => {
  // The signed sum is what makes the sender read the request before it posts.
  const signature = step("ADDITION_SIGN", { body: { additionId: "a1", agree: true }, signedTotal: 6100 });
  let failure: Error = new OfflineError();
  answer = ({ method }) => {
    if (!method) throw failure;
    return { id: "a1" };
  };
  await expect(sendStep(signature)).rejects.toThrow(failure);
  failure = new ApiError(404, { code: "NOT_FOUND", message: "" });
  await sendStep(signature);
  // Offline, the reading fails and nothing is posted. After the 404 the second reading gives no
  // request, and the signature goes.
  expect(calls.map(({ method }) => method)).toEqual([undefined, undefined, "POST"]);
});

// The engineer has seen p1 and p2 and kept only p1, so p2 stays out. The unseen p3 and p4 must
// join: p3 has the article of the typed hose, in other letter case, and is tied to that line,
// while p4 becomes a line of its own.
test("a report takes along what the request has got since it was written, and goes as it is when that can't be read", async () => {
  const seen = { plannedPartId: "p1", name: "Фильтр", quantity: 2 };
  const line = { name: "Рукав", article: "рвд-16", quantity: 3 };
  const report = step("COMPLETE", {
    body: { engineerHours: 2, parts: [seen, line] },
    seenParts: ["p1", "p2"],
  });
  const part = (id: string, name: string, article: string | null = null) => {
    return { id, name, article, quantity: 1, unit: "шт" };
  };
  const parts = [part("p1", "Фильтр"), part("p2", "Хомут"), part("p3", "РВД", "РВД-16"), part("p4", "Масло")];
  answer = ({ method }) => ({ id: "r1", ...(!method && { parts }) });
  await sendStep(report);
  expect(calls.map(({ path }) => path)).toEqual(["/requests/r1", "/requests/r1/complete"]);
  // The hose keeps its typed name and its quantity of 3 and gains only the planned part's id. The
  // last line is built with the helper, and its undefined `id` counts as absent.
  expect(calls[1]?.body).toEqual({
    engineerHours: 2,
    // The clamp was taken out of the report, and the hose had been typed before it came.
    parts: [
      seen,
      { ...line, plannedPartId: "p3" },
      { plannedPartId: "p4", ...part("", "Масло"), id: undefined },
    ],
  });

  calls = [];
  // The POST gets no record here, so the request may be read once more after it. The report is
  // still the second call.
  answer = ({ method }) => {
    if (!method) throw new ApiError(404, { code: "NOT_FOUND", message: "" });
  };
  await sendStep(report);
  expect(calls[1]?.body).toEqual(report.body);
  answer = () => {
    throw new OfflineError();
  };
  calls = [];
  await expect(sendStep(report)).rejects.toThrow(OfflineError);
  // Being offline may pass, so the report must not go without the parts it could still get: the
  // reading is the only call.
  expect(calls).toHaveLength(1);
});

test("a need for parts takes its photos along, without those that are lost or refused", async () => {
  // Each copy is kept under the step's id and its place, which is also the form of the upload's
  // key.
  const kept = await Promise.all(
    ["a.jpg", "b.PNG", "c.jpg"].map(async (name, place) => {
      await files.writeText(files.cacheFile(name), "photo");
      return keepPhoto(files.cacheFile(name), `s1-p${place}`);
    }),
  );
  // The first copy is lost before sending. The others keep their places, so their keys remain
  // s1-p1 and s1-p2.
  await files.removeFile(kept[0] as string);
  // The need itself has the key "s1" and gets the id n1 that the photo paths use. The third photo
  // is refused for good, which must not fail the step.
  answer = ({ idempotencyKey }) => {
    if (idempotencyKey === "s1-p2") throw new ApiError(413, { code: "FILE_TOO_LARGE", message: "" });
    return { id: "n1" };
  };
  await sendStep(step("PART_NEED", { body: { lines: [] }, files: kept }));
  const photos = { path: "/part-needs/n1/photos", user: "anna" };
  expect(calls).toEqual([
    {
      path: "/requests/r1/part-needs",
      method: "POST",
      body: { lines: [] },
      idempotencyKey: "s1",
      user: "anna",
    },
    { ...photos, form: { file: "s1-p1.png image/png" }, idempotencyKey: "s1-p1" },
    { ...photos, form: { file: "s1-p2.jpg image/jpeg" }, idempotencyKey: "s1-p2" },
  ]);
  // Once the need is sent its copies are removed, that of the refused photo included.
  expect(await Promise.all(kept.map(files.fileExists))).toEqual([false, false, false]);
});

// The same 409 is success for a receipt and a failure for an addition.
test("parts that somebody has already received count as received", async () => {
  answer = () => {
    throw new ApiError(409, { code: "DUPLICATE", message: "" });
  };
  await sendStep(step("PART_RECEIVED", { body: { quoteId: "q1" } }));
  await expect(sendStep(step("ADDITION"))).rejects.toThrow(ApiError);
});

const photo: QueuedPhoto = {
  id: "p1",
  userId: "anna",
  requestId: "r1",
  uri: files.cacheFile("full.png"),
  mimeType: "image/png",
  takenAt: "2026-05-01T10:00:00Z",
  kind: "ARRIVAL_LEFT",
  status: "uploading",
  attempts: 1,
};

/**
 * The table below must use these two constants themselves, since the test later compares with
 * LIGHT by identity.
 */
const FULL = { file: "full.png image/png", takenAt: photo.takenAt, kind: "ARRIVAL_LEFT" };
const LIGHT = { ...FULL, file: "light.jpg image/jpeg", light: "1" };

// Speeds are bytes in one second, and the number beside a form is its time limit. With nothing
// known the full file gets 15 seconds; at 9,000 the light copy goes first, if there is one. When
// time runs out the light copy follows within the same upload, but without a connection nothing
// does.
test.each<
  [name: string, speeds: number[], canShrink: boolean, failure: Error | null, sent: [object, number?][]]
>([
  ["an unknown link gets a short limit", [], true, null, [[FULL, 15_000]]],
  ["a good link", [90_000], true, null, [[FULL]]],
  ["a slow link", [9_000], true, null, [[LIGHT]]],
  ["a slow link, no light copy", [9_000], false, null, [[FULL]]],
  ["no answer in time", [], true, new NoResponseError(15_000), [[FULL, 15_000], [LIGHT]]],
  ["no connection", [], true, new OfflineError(), [[FULL, 15_000]]],
])("which file of a photo goes: %s", async (_, speeds, canShrink, failure, sent) => {
  const speed = new UploadSpeed();
  for (const bytes of speeds) speed.record(bytes, 1000);
  const lightCopy = async () => {
    await files.writeText(files.cacheFile("light.jpg"), "light");
    return canShrink ? files.cacheFile("light.jpg") : null;
  };
  // Only the full file meets the failure, so a light copy that follows can succeed.
  answer = ({ form }) => {
    if (failure && !form?.light) throw failure;
    return { id: "new", light: !!form?.light };
  };
  const sender = photoSender({ api: call, files, lightCopy, speed, now: Date.now });
  const uploaded = await sender.upload(photo).catch((error) => error);
  const path = "/requests/r1/photos";
  // Both files of one photo go under the same key, the photo's id.
  expect(calls).toEqual(
    sent.map(([form, timeoutMs]) => ({ path, form, timeoutMs, idempotencyKey: "p1", user: "anna" })),
  );
  const isLight = sent.at(-1)?.[0] === LIGHT;
  const isLost = failure instanceof OfflineError;
  expect(uploaded).toEqual(
    isLost ? failure : { record: { id: "new", light: isLight }, full: !isLight, light: isLight },
  );
  // Either kind of failure leaves the link marked as slow, just as the recorded 9,000 does.
  expect(speed.isSlow()).toBe(!!failure || speeds[0] === 9_000);
});

// A reply without a record is treated like having no connection. The need has given no id, so its
// photo, though on the phone, is not uploaded.
test("a photo and a part need stay on the phone while nobody shows what has become of them", async () => {
  answer = () => ({ status: "maintenance" });
  const speed = new UploadSpeed();
  const sender = photoSender({ api: call, files, lightCopy: async () => null, speed, now: Date.now });
  await expect(sender.upload(photo)).rejects.toThrow(OfflineError);
  await expect(sendStep(step("PART_NEED", { files: [photo.uri] }))).rejects.toThrow(OfflineError);
  expect(calls.map(({ path }) => path)).toEqual(["/requests/r1/photos", "/requests/r1/part-needs"]);
});

test("the full-size file of a PNG photo goes as one", async () => {
  const surroundings = {
    api: call,
    files,
    lightCopy: async () => null,
    speed: new UploadSpeed(),
    now: Date.now,
  };
  // A replacement goes to the photo's own path by PUT and carries the file alone, without the time
  // and kind of the first upload.
  await photoSender(surroundings).replace({ ...photo, photoId: "p9" });
  const form = { file: "full.png image/png" };
  expect(calls).toEqual([{ path: "/requests/r1/photos/p9", method: "PUT", form, user: "anna" }]);
});

test("the list of photos comes back without those whose copy is gone", async () => {
  const uri = await keepPhoto(photo.uri, "p1");
  // Deliberately not awaited: the second save starts while the first may still be writing, and the
  // later list must win.
  void saveQueue([]);
  await saveQueue([
    { ...photo, uri },
    { ...photo, id: "p2", uri: `${uri}.gone` },
  ]);
  expect((await loadQueue()).map(({ id }) => id)).toEqual(["p1"]);
  // This is the original, not a kept copy, so forgetting it must leave the file in place.
  await phoneStorage.forgetPhoto(photo.uri);
  await phoneStorage.forgetPhoto(uri);
  expect([await files.fileExists(photo.uri), await files.fileExists(uri)]).toEqual([true, false]);
});
