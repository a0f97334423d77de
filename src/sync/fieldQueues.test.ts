import { expect, test } from "vitest";
import type { api } from "@/core/api";
import { isTemporaryError } from "@/core/errors";
import { type ReportBasis, reportBasis, withReportChoice } from "@/model/requests/reportBasis";
import type { PhotoKind } from "@/model/requests/requestPhotos";
import { Clock, diceOf, Phone, Server, type ServerRequest } from "@/testing/faultyWorld";
import { localId } from "./localId";
import { type NewAction, newStep } from "./queuedAction";
import { keepStep, withQueuedSteps } from "./queueRules";
import { stepCheck } from "./stepCheck";

const ENGINEERS: Record<string, string> = { r1: "anna", r2: "anna", r3: "boris" };
const MINUTE = 60_000;
const TYPING_A_PASSWORD = 10_000;

/** Something that a user did on the phone. */
interface Deed {
  /** The photo's text, or the step's id and those of its refused tries. */
  ids: string[];
  user: string;
  requestId: string;
  text: string;
  code: NewAction["code"] | "PHOTO" | "VIDEO";
  /** The texts of the photos that it names. */
  names?: string[];
  /** A photo that such a mark took along, past the steps behind it. */
  jumpsQueue?: boolean;
  /** The server refused it from there. It may come back when the app ends before a write. */
  staysInForm?: boolean;
  /** It has the place of a refused try that was put away, and came back when the app ended before a write. */
  hasOldPlace?: boolean;
}

const newRequest = (id: string, engineer: string): ServerRequest => ({
  id,
  status: "ASSIGNED",
  availableTransitions: [],
  arrivedAt: null,
  engineerReport: null,
  engineerHours: null,
  equipmentHoursAtWork: null,
  history: [],
  parts: [],
  assignedTo: { id: engineer },
  additions: [1, 2].map((n) => ({ id: `${id}-${n}`, status: "PENDING" })),
});

/** A few hours of two engineers with one phone, then a quiet end in which everything should settle. */
async function live(seed: number): Promise<void> {
  const dice = diceOf(seed);
  const pick = <T>(list: readonly T[]) => list[Math.floor(dice() * list.length)] as T;
  const clock = new Clock();
  const verdicts = new Map<string, boolean>();
  const server = new Server(
    Object.fromEntries(Object.entries(ENGINEERS).map(([id, engineer]) => [id, newRequest(id, engineer)])),
    (text) => {
      if (text.includes("elsewhere")) return false;
      // An accept or an arrival is refused once at most: its engineer takes it again.
      const isFirstStep = /accept|arrive/.test(text);
      if (isFirstStep && verdicts.has(text)) return false;
      if (!verdicts.has(text)) verdicts.set(text, dice() < (isFirstStep ? 0.3 : 0.1));
      return verdicts.get(text) as boolean;
    },
    () => clock.now,
  );
  const phone = new Phone(clock, dice, server);
  const deeds: Deed[] = [];
  /** The places of steps in `deeds`. When the app ends before a write, a refused step has its place back. */
  const turns = new Map<string, number>();
  /** What the phone showed as refused until its user put it away. */
  const shownRefused = new Set<string>();
  const seen = structuredClone(server.requests);

  function takeTurn(turn: number, deed: Deed): void {
    deeds[turn] = deed;
    for (const photo of deeds) if (deed.names?.includes(photo.text)) photo.jumpsQueue = true;
  }

  async function photograph(user: string, requestId: string): Promise<void> {
    const text = `${requestId} photo ${deeds.length}-${dice()}`;
    phone.disk.set(text, text);
    await phone.queues.enqueuePhoto(user, requestId, { uri: text, mimeType: "image/jpeg", takenAt: "" });
    deeds.push({ ids: [text], user, requestId, text, code: "PHOTO" });
  }

  async function film(user: string, requestId: string): Promise<void> {
    const text = `${requestId} video ${deeds.length}-${dice()}`;
    phone.disk.set(text, text);
    await phone.videos.enqueue(user, requestId, { uri: text, name: "video.mp4", size: 1 });
    deeds.push({ ids: [text], user, requestId, text, code: "VIDEO" });
  }

  async function act(user: string): Promise<void> {
    const requestId = pick(Object.keys(ENGINEERS));
    if (dice() < 0.15) return film(user, requestId);
    if (ENGINEERS[requestId] !== user) return dice() < 0.3 ? photograph(user, requestId) : undefined;
    // Now and then the screen still shows what it read some time ago.
    if (dice() < 0.8) seen[requestId] = structuredClone(server.requests[requestId] as ServerRequest);
    const { actions, photos } = phone.queues;
    const request = seen[requestId] as ServerRequest;
    const shown = withQueuedSteps(request, actions.forRequest(requestId)).status;
    const ref = { id: requestId, number: requestId };
    const text = `${requestId} ${deeds.length}-${dice()}`;
    const queue = (made: NewAction, more: Partial<Deed> = {}) => {
      const step = { ...made, queuedAt: new Date(clock.now).toISOString() };
      const before = actions.snapshot();
      if (keepStep(actions, step) || !actions.snapshot().some(({ id }) => id === step.id)) return;
      const deed: Deed = { ids: [step.id], user, requestId, text, code: step.code, ...more };
      // A step taken again has the place of its refused try, and its turn.
      const replaced = before.find(({ id }) => actions.snapshot().every((other) => other.id !== id));
      const turn = (replaced && turns.get(replaced.id)) ?? deeds.length;
      turns.set(step.id, turn);
      deed.hasOldPlace = !!replaced && shownRefused.has(replaced.id);
      if (deeds[turn]?.text === deed.text) deed.ids.push(...deeds[turn].ids);
      takeTurn(turn, deed);
    };

    if (shown === "ASSIGNED") return queue(newStep("ACCEPT", user, ref), { text: `${requestId} accept` });
    if (shown === "IN_PROGRESS" && dice() < 0.7) {
      return queue(newStep("ARRIVE", user, ref), { text: `${requestId} arrive` });
    }
    if (shown !== "IN_PROGRESS" && shown !== "ON_OBJECT") return;
    const chance = dice();
    if (chance < 0.5) return photograph(user, requestId);
    const step = { ...newStep("ACCEPT", user, ref), id: localId("step") };
    if (chance < 0.6) {
      const own = photos.forRequest(requestId).filter((p) => p.userId === user && p.status !== "failed");
      const body = { text, submissionId: step.id, photoUploadKeys: own.map((p) => p.id) };
      const names = own.map((p) => phone.disk.get(p.uri) as string);
      return queue({ ...step, code: "WARRANTY_MARK", body }, { names });
    }
    if (chance < 0.7) {
      const addition = request.additions.find(({ status }) => status === "PENDING");
      const body = { text, additionId: addition?.id, agree: true, signerName: text };
      return addition && queue({ ...step, code: "ADDITION_SIGN", body });
    }
    if (chance < 0.73) return queue({ ...step, code: "ADDITION", body: { text, key: step.id } });
    if (chance < 0.76) {
      return queue(
        { ...step, code: "PART_RECEIVED", body: { quoteId: step.id } },
        { text: `${step.id} receive-on-site` },
      );
    }
    if (chance < 0.84) {
      const picture = `${text} picture`;
      phone.disk.set(picture, picture);
      const files = [await phone.storage.keepPhoto(picture, `${step.id}-p0`)];
      return queue({ ...step, code: "PART_NEED", body: { text }, files });
    }
    if (shown === "ON_OBJECT") {
      const report = { engineerReport: text, engineerHours: 2, equipmentHoursAtWork: null };
      const body = { text, ...report, reportBasis: reportBasis(request) };
      const step = { ...newStep("COMPLETE", user, ref, body), queuedAt: new Date(clock.now).toISOString() };
      // Now and then the request has to be read before its report may go.
      await handIn(dice() < 0.5 ? { ...step, seenParts: [] } : step);
    }
  }

  /** The form tries to send a report itself, unless something is in its way. */
  async function handIn(step: NewAction): Promise<void> {
    const { actions, photos } = phone.queues;
    const { id, userId: user, requestId, code, body } = step;
    await phone.queues.start();
    const own = actions.forRequest(requestId).filter((other) => other.userId === user);
    const isBehind = own.some(({ status }) => status !== "failed") || photos.hasUnsent(requestId);
    // Sent by its form, it goes past the steps that were refused.
    const hasOldPlace = !isBehind && own.length > 0;
    if (!actions.hold(step)) return;
    turns.set(id, deeds.length);
    const deed: Deed = { ids: [id], user, requestId, text: String(body?.text), code, hasOldPlace };
    deeds.push(deed);
    const basis = body?.reportBasis as ReportBasis;
    const isChanged = server.requests[requestId]?.engineerReport !== basis.engineerReport;
    if (isBehind || isChanged) return actions.release(id);
    actions.begin(id);
    const check = stepCheck(phone.call as typeof api, step);
    const failure = await phone
      .call(`/requests/${requestId}/complete`, { method: "POST", body, user, check })
      .then(
        () => null,
        (error: unknown) => ({ error }),
      );
    if (failure && isTemporaryError(failure.error)) return actions.release(id);
    actions.settle(id);
    if (failure) {
      deed.staysInForm = true;
      deed.hasOldPlace = true;
      return;
    }
    // One that was taken settles those refused before it.
    for (const other of actions.forRequest(requestId)) {
      if (other.code !== "COMPLETE" || other.userId !== user) continue;
      shownRefused.add(other.id);
      actions.remove(other.id);
    }
  }

  /** The engineer has a second device, and reports from there. */
  function reportElsewhere(): void {
    const [id, request] = pick(Object.entries(server.requests));
    // It would look as if the server had taken the report that never reached it.
    if (request.status !== "ON_OBJECT" || phone.deceived.has(`/requests/${id}/complete`)) return;
    const text = `${id} elsewhere`;
    const body = { text, engineerReport: text, engineerHours: 1 };
    server.handle(request.assignedTo.id, `/requests/${id}/complete`, { body });
  }

  /** The user reads what was refused: he takes a first step again and puts the rest away. */
  function putAway(user: string): void {
    const { actions, photos } = phone.queues;
    for (const step of actions.snapshot()) {
      if (step.userId !== user || step.status !== "failed" || step.error?.startsWith("Сессия")) continue;
      if (step.code === "ACCEPT" || step.code === "ARRIVE") {
        const again = newStep(step.code, user, { id: step.requestId, number: step.requestNumber });
        expect(keepStep(actions, again)).toBeNull();
        turns.set(again.id, turns.get(step.id) as number);
        for (const { ids } of deeds) if (ids.includes(step.id)) ids.push(again.id);
        continue;
      }
      if (phone.hasFaults && dice() < 0.2) {
        actions.sendAgain(step.id);
        continue;
      }
      if (step.reportConflict && dice() < 0.5) {
        actions.resolveReport(step.id, withReportChoice(step.body, step.reportConflict, false) ?? {});
        continue;
      }
      shownRefused.add(step.id);
      actions.remove(step.id);
    }
    for (const queue of [photos, phone.videos.queue]) {
      for (const item of queue.snapshot()) {
        if (item.userId !== user || item.status !== "failed") continue;
        shownRefused.add(phone.disk.get(item.uri) as string);
        queue.discard(item.id);
      }
    }
  }

  for (let turn = 0; turn < 60; turn += 1) {
    await clock.run(dice() * (dice() < 0.1 ? 10 * MINUTE : 10_000));
    const user = phone.signedIn;
    const chance = dice();
    if (chance < 0.08) phone.start();
    else if (user && chance < 0.11) phone.signIn(pick(["anna", "boris"]));
    else if (!user || chance < 0.15) {
      phone.signIn(null);
      await clock.run(TYPING_A_PASSWORD);
      phone.signIn(pick(["anna", "anna", "boris"]));
    } else if (chance < 0.2) phone.queues.wake();
    else if (chance < 0.25) putAway(user);
    else if (chance < 0.3)
      server.judge(pick(Object.values(server.requests)), pick(["CLOSED", "ON_OBJECT", "edit"]));
    else if (chance < 0.32) reportElsewhere();
    else void act(user);
  }
  phone.hasFaults = false;
  for (const user of ["anna", "boris", "anna", "boris"]) {
    phone.signIn(user);
    for (let round = 0; round < 6; round += 1) {
      await clock.run(10 * MINUTE);
      putAway(user);
    }
  }

  expect(phone.queues.actions.snapshot(), "steps that wait for ever").toEqual([]);
  expect(phone.queues.photos.snapshot(), "photos that wait for ever").toEqual([]);
  expect(phone.videos.queue.snapshot(), "videos that wait for ever").toEqual([]);
  // What a filter has refused is tried after the next start.
  phone.start();
  for (const user of ["anna", "boris"]) {
    phone.signIn(user);
    await clock.run(10 * MINUTE);
  }
  const place = (text: string) => server.taken.findLastIndex((entry) => entry.text === text);
  // A mark or a signature made before the stored list was read takes the turn of a refused one there.
  for (const [turn, { code, user, requestId, text, ids }] of deeds.entries()) {
    if (
      (code !== "WARRANTY_MARK" && code !== "ADDITION_SIGN") ||
      !verdicts.get(text) ||
      !ids.some((id) => phone.kept.has(id))
    )
      continue;
    if (ids.some((id) => shownRefused.has(id))) continue;
    const isNext = (deed: Deed, place: number) =>
      place > turn && deed.code === code && deed.user === user && deed.requestId === requestId;
    const next = deeds.find(isNext);
    if (!next) continue;
    deeds.splice(deeds.indexOf(next), 1);
    takeTurn(turn, next);
  }
  const kept = deeds.filter(({ ids }) => ids.some((id) => phone.kept.has(id)));
  for (const deed of kept) {
    // Nothing on the server tells any more that it was taken before a report from elsewhere.
    const isCovered = deed.code === "COMPLETE" && place(deed.text) >= 0;
    if (isCovered && place(deed.text) < place(`${deed.requestId} elsewhere`)) continue;
    const takers = server.taken.filter(({ text }) => text === deed.text).map(({ user }) => user);
    const isRefused = deed.staysInForm ? takers.length === 0 : deed.ids.some((id) => shownRefused.has(id));
    expect(takers, `${deed.code} ${deed.text}`).toEqual(isRefused ? [] : [deed.user]);
    if (deed.code === "PHOTO") {
      const files = server.photos.map(({ file }) => file).filter((file) => file.endsWith(deed.text));
      expect(files, "the full-size file").toEqual(takers.length > 0 ? [deed.text] : []);
    }
    if (deed.code === "PART_NEED" && takers.length > 0) {
      const picture = server.taken.filter(({ text }) => text === `${deed.text} picture`);
      expect(picture).toHaveLength(verdicts.get(`${deed.text} picture`) ? 0 : 1);
    }
  }

  // An old screen can offer a step that is already done: its second press has no place in the order.
  const isFirst = (deed: Deed) => deeds.find(({ text }) => text === deed.text) === deed;
  const ordered = kept.filter((deed) => place(deed.text) >= 0 && isFirst(deed) && !deed.hasOldPlace);
  for (const [index, later] of ordered.entries()) {
    for (const earlier of ordered.slice(0, index).filter((deed) => mustPrecede(deed, later))) {
      // Photos do not wait for a refused step until it is taken again.
      if (later.code === "PHOTO" && verdicts.get(earlier.text)) continue;
      expect(place(earlier.text), `${earlier.code} before ${later.code}`).toBeLessThan(place(later.text));
    }
    for (const photo of later.names ?? [])
      expect(place(photo), "a mark's photo").toBeLessThan(place(later.text));
  }
}

function mustPrecede(earlier: Deed, later: Deed): boolean {
  if (earlier.requestId !== later.requestId || [earlier.code, later.code].includes("VIDEO")) return false;
  if (earlier.code === "PHOTO") return later.code === "COMPLETE" && earlier.user === later.user;
  if (later.code !== "PHOTO") return true;
  const isArrival = earlier.code === "ACCEPT" || earlier.code === "ARRIVE";
  return isArrival && earlier.user === later.user && !later.jumpsQueue;
}

const [FIRST = 1, LAST = 200] = process.env.FIELD_DAYS?.split("-").map(Number) ?? [];
const DAYS = Array.from({ length: LAST - FIRST + 1 }, (_, day) => FIRST + day);

test(
  "whatever fails, all that a user did arrives once, in order and under his name",
  async () => {
    for (const seed of DAYS) {
      await live(seed).catch((error) => {
        throw new Error(`Seed ${seed}: ${error.message}`, { cause: error });
      });
    }
  },
  300 * DAYS.length,
);

test("a retake takes the place of a refused photo that its request asks for", async () => {
  const clock = new Clock();
  const server = new Server({ r1: newRequest("r1", "anna") }, (text) => text.startsWith("bad"));
  const phone = new Phone(clock, diceOf(1), server);
  phone.hasFaults = false;
  phone.signIn("anna");
  await clock.run(1_000);
  const shoot = async (uri: string, kind: PhotoKind) => {
    phone.disk.set(uri, uri);
    void phone.queues.enqueuePhoto("anna", "r1", { uri, mimeType: "image/jpeg", takenAt: "" }, kind);
    await clock.run(MINUTE);
    return phone.queues.photos.snapshot().map((photo) => phone.disk.get(photo.uri));
  };
  await shoot("bad work", "WORK");
  await shoot("bad front", "ARRIVAL_FRONT");
  await shoot("bad back", "ARRIVAL_BACK");
  expect(await shoot("bad front again", "ARRIVAL_FRONT")).toEqual([
    "bad work",
    "bad back",
    "bad front again",
  ]);
  expect(await shoot("front", "ARRIVAL_FRONT")).toEqual(["bad work", "bad back"]);
  expect(await shoot("work", "WORK")).toEqual(["bad work", "bad back"]);
  // The camera outlived the app: its photo is taken in before the queue has been read.
  phone.start();
  phone.queues.setUser("anna");
  expect(await shoot("back", "ARRIVAL_BACK")).toEqual(["bad work"]);
});

test("an hour without a network costs little battery", async () => {
  const clock = new Clock();
  const phone = new Phone(clock, diceOf(1), new Server({}, () => false));
  phone.hasFaults = false;
  phone.hasNetwork = false;
  phone.signIn("anna");
  await clock.run(1_000);
  phone.queues.actions.enqueue(newStep("ACCEPT", "anna", { id: "r2", number: "2" }));
  for (let place = 0; place < 40; place += 1) {
    const uri = `photo ${place}`;
    phone.disk.set(uri, uri);
    void phone.queues.enqueuePhoto("anna", "r1", { uri, mimeType: "image/jpeg", takenAt: "" });
  }
  await clock.run(60 * MINUTE);
  const { lightCopies, writes, calls } = phone.work;
  expect(lightCopies).toBe(40);
  expect(writes).toBeLessThan(100);
  expect(calls.filter((path) => path.includes("accept")).length).toBeLessThan(40);

  phone.hasNetwork = true;
  await clock.run(60 * MINUTE);
  expect([phone.queues.photos.snapshot(), lightCopies]).toEqual([[], phone.work.lightCopies]);
  expect([...phone.disk.keys()].filter((uri) => uri.startsWith("light"))).toEqual([]);
});
