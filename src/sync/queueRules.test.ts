/*
 * Pins down, mostly with tables, how the queued steps and photos of one request hold each other
 * back, what their user is told, and when a refused step counts as done after all. Rows are short
 * texts that the two helpers below turn into queue items, which then go straight into the rule
 * functions. Most checks are pure calls; only the test of a step taken again runs a real
 * ActionQueue with a stubbed sender and an array as its storage. The times in the later table hang
 * together with the queuing time in the step helper and the try time set in the test body.
 */
import { expect, test, vi } from "vitest";
import { ApiError, OfflineError } from "@/core/errors";
import { ActionQueue } from "./actionQueue";
import { isDone, mayBeDone } from "./doneSteps";
import type { QueuedAction } from "./queuedAction";
import {
  holdsPhotos,
  keepStep,
  photosAllow,
  shownWait,
  stepsBeforePhoto,
  waitsFor,
  withQueuedSteps,
} from "./queueRules";
import { actionErrorMessage, metLostSession, refusalText } from "./queueTexts";
import type { QueuedPhoto } from "./uploadQueue";

/** "anna ACCEPT" or "anna WARRANTY_MARK failed p1": a step, its state and the photos that it names. */
function step(text: string, body: QueuedAction["body"] = {}): QueuedAction {
  // The state has to be written out before photos can be named: in "anna WARRANTY_MARK p1" the p1
  // would be read as the status. Without photos the rest is an empty list, so the step names none.
  const [userId, code, status = "pending", ...photoUploadKeys] = text.split(" ");
  const more = { requestId: "r1", requestNumber: "1", queuedAt: "2026-05-01T10:00:00Z", attempts: 0 };
  // The whole text serves as the id. The rules find a step's place in its list by id, so two steps
  // of one list need different texts. A photoUploadKeys in the given body would replace the one
  // from the text.
  return { id: text, userId, code, status, body: { photoUploadKeys, ...body }, ...more } as QueuedAction;
}

/**
 * Photos share the request r1 with the steps. Here the second word is the id, which is what a
 * WARRANTY_MARK refers to.
 */
function photo(text: string): QueuedPhoto {
  const [userId, id, status = "pending"] = text.split(" ");
  return { id, userId, status, requestId: "r1" } as QueuedPhoto;
}

// A photo waits for its own user's open ACCEPT or ARRIVE, unless an open step in front of it needs
// that photo first; otherwise both would wait for each other. With a pending WARRANTY_MARK naming
// p1 before ARRIVE, the list for p1 is cut at place 0 and nothing holds it, while p2 is not named
// and still waits. A failed mark or COMPLETE cuts nothing, so ARRIVE holds the photo again.
test.each<[photo: string, steps: string[], isHeld: boolean]>([
  ["anna p1", ["anna ACCEPT"], true],
  ["anna p1", ["anna ACCEPT failed", "anna ADDITION"], false],
  ["anna p1", ["boris ACCEPT", "boris ARRIVE"], false],
  ["anna p1", ["anna ARRIVE", "anna COMPLETE"], true],
  ["anna p1", ["boris COMPLETE", "anna ARRIVE"], true],
  ["anna p1", ["anna COMPLETE failed", "anna ARRIVE"], true],
  ["anna p1", ["anna WARRANTY_MARK pending p1", "anna ARRIVE"], false],
  ["anna p2", ["anna WARRANTY_MARK pending p1", "anna ARRIVE"], true],
  ["anna p1", ["anna WARRANTY_MARK failed p1", "anna ARRIVE"], true],
])("whether the photo %s waits for %j: %s", (waiting, steps, isHeld) => {
  expect(
    holdsPhotos(
      stepsBeforePhoto(
        steps.map((text) => step(text)),
        photo(waiting),
      ),
    ),
  ).toBe(isHeld);
});

// COMPLETE is held even by a refused photo of its own user, whereas WARRANTY_MARK lets a refused
// one go and waits only for named photos still to be sent. ADDITION waits for no photo.
test.each<[step: string, photos: string[], mayGo: boolean]>([
  ["anna COMPLETE", [], true],
  ["anna COMPLETE", ["anna p1 failed"], false],
  ["anna COMPLETE", ["boris p1 failed", "boris p2"], true],
  ["anna WARRANTY_MARK pending p1", ["anna p1 waiting"], false],
  ["anna WARRANTY_MARK pending p1", ["anna p1 failed", "anna p2"], true],
  ["anna ADDITION", ["anna p1"], true],
])("whether the step %s may go before the photos %j: %s", (waiting, photos, mayGo) => {
  expect(photosAllow(step(waiting), photos.map(photo))).toBe(mayGo);
});

test("a request shows its queued accept and arrival", () => {
  const request = {
    status: "ASSIGNED",
    availableTransitions: ["ACCEPT", "DECLINE"],
    arrivedAt: null,
  } as const;
  const shown = (...steps: string[]) =>
    withQueuedSteps(
      { ...request, availableTransitions: [...request.availableTransitions] },
      steps.map((s) => step(s)),
    );
  // The order matters: ACCEPT first turns ASSIGNED into IN_PROGRESS, the only status on which the
  // arrival is applied. As the request has no arrival time yet, it takes the moment the step was
  // queued.
  expect(shown("anna ACCEPT", "anna ARRIVE")).toEqual({
    status: "ON_OBJECT",
    availableTransitions: ["COMPLETE"],
    arrivedAt: "2026-05-01T10:00:00Z",
  });
  expect(shown("anna ACCEPT")).toMatchObject({ status: "IN_PROGRESS", availableTransitions: ["ARRIVE"] });
  // A refused ACCEPT leaves the status at ASSIGNED, so the open ARRIVE behind it changes nothing
  // either.
  expect(shown("anna ACCEPT failed", "anna ARRIVE")).toEqual(request);
});

// A hold by the user outranks a colleague's earlier step, and "network" is what remains. PART_NEED
// needs no photo itself, yet it waits for the user because the COMPLETE before it is held by the
// refused p1. Boris's refused p2 does not count against anna's step.
test.each<[steps: string[], photos: string[], waitsFor: string | null]>([
  [["anna ACCEPT"], [], "network"],
  [["anna ARRIVE sending"], [], null],
  [["boris ACCEPT", "anna ARRIVE"], [], "colleague"],
  [["anna ADDITION failed", "anna ARRIVE"], [], "user"],
  [["anna COMPLETE"], ["anna p1 uploading", "boris p2 failed"], "network"],
  [["anna COMPLETE"], ["anna p1 failed"], "user"],
  [["anna COMPLETE", "anna PART_NEED"], ["anna p1 failed"], "user"],
  [["anna WARRANTY_MARK pending p1"], ["anna p1 failed"], "network"],
])("the last of %j with the photos %j waits for: %s", (texts, photos, expected) => {
  const steps = texts.map((text) => step(text));
  expect(waitsFor(steps.at(-1)!, steps, photos.map(photo))).toBe(expected);
});

// Only an answer of "user" is looked at more closely. In the first row p2 merely waits for a
// network, so the refused p1 is the sole hold and "photos" results; in the second the failed
// ADDITION is a hold besides the photo, which keeps it at "user".
test.each<[steps: string[], photos: string[], shown: string | null]>([
  [["anna COMPLETE"], ["anna p1 failed", "anna p2 waiting"], "photos"],
  [["anna ADDITION failed", "anna COMPLETE"], ["anna p1 failed"], "user"],
  [["anna COMPLETE"], ["anna p1 waiting"], "network"],
])("the last of %j with the photos %j is shown as held by: %s", (texts, photos, expected) => {
  const steps = texts.map((text) => step(text));
  expect(shownWait(steps.at(-1)!, steps, photos.map(photo))).toBe(expected);
});

test("a step that the queue did not take is told only when another user's stands in its way", () => {
  // The stub's answer to enqueue is fixed, so the result depends only on whose step is already in
  // the list.
  const queue = (taken: boolean, ...steps: string[]) => ({
    enqueue: () => taken,
    forRequest: () => steps.map((text) => step(text)),
  });
  expect(keepStep(queue(true), step("anna ACCEPT"))).toBeNull();
  expect(keepStep(queue(false, "anna ACCEPT"), step("anna ACCEPT"))).toBeNull();
  expect(keepStep(queue(false, "boris ACCEPT"), step("anna ACCEPT"))).toMatch("другого сотрудника");
});

test("a step taken again takes the place of the one that was refused, in one write", async () => {
  const written: string[] = [];
  const queue = new ActionQueue({
    send: async () => Promise.reject(new Error("Не ваша")),
    // Makes the rejection above final, so that the first step ends as failed instead of being
    // tried again.
    isTemporary: () => false,
    describe: String,
    persist: (items) => written.push(items.map(({ id }) => id).join()),
  });
  queue.enqueue(step("anna ACCEPT"));
  queue.enqueue(step("anna ARRIVE"));
  queue.setUser("anna");
  await vi.waitFor(() => expect(queue.snapshot()[0]?.status).toBe("failed"));
  queue.setUser(null);
  // Drops the writes made so far. A removal followed by a separate addition would then show up as
  // two entries below, and a step put at the end would change the order of the ids.
  written.length = 0;
  expect(keepStep(queue, { ...step("anna ACCEPT"), id: "again" })).toBeNull();
  expect(queue.snapshot()).toMatchObject([{ id: "again", status: "pending" }, { id: "anna ARRIVE" }]);
  expect(written).toEqual(["again,anna ARRIVE"]);
});

test("the texts of refused steps", () => {
  // The blank text and the number are left out, and the remaining two are joined with "; ".
  const failed = ["фото", " ", 7, "отчёт"];
  expect(actionErrorMessage("TRANSITION_PRECONDITION_FAILED", "", { failed })).toBe(
    "Не выполнены условия: фото; отчёт",
  );
  expect(actionErrorMessage("TRANSITION_PRECONDITION_FAILED", "")).toMatch(
    "нужны фотография и отчёт о работах",
  );
  expect(actionErrorMessage("OTHER", "Текст сервера")).toBe("Текст сервера");
  // The status 401 decides here, whatever code comes with it. The resulting text must match the
  // stored constant exactly, because metLostSession compares nothing else.
  const lost = refusalText(new ApiError(401, { code: "VALIDATION_ERROR", message: "" }));
  expect(lost).toBe("Сессия истекла, войдите заново");
  expect([metLostSession({ error: lost }), metLostSession({})]).toEqual([true, false]);
});

const REPORT = { engineerReport: "Заменил фильтр", engineerHours: 2, equipmentHoursAtWork: null };
const noted = (toStatus: string, time: string, id = "anna") => ({
  history: [{ kind: "TRANSITION", toStatus, actor: { id }, createdAt: `2026-05-01T${time}:00Z` }],
});
/**
 * One minute after the try at 10:05 that the test body sets.
 */
const COMPLETED = noted("COMPLETED_BY_ENGINEER", "10:06");
const SEEN = {
  status: "COMPLETED_BY_ENGINEER",
  assignedTo: { id: "anna" },
  additions: [],
  ...REPORT,
  ...COMPLETED,
};
const HANDED_OVER = { ...SEEN, status: "ASSIGNED", assignedTo: { id: "boris" } };
const EDIT = { kind: "EDIT", toStatus: "COMPLETED_BY_ENGINEER", actor: { id: "office" } };
const edited = ({ history }: typeof COMPLETED) => ({
  ...SEEN,
  engineerReport: "Заменён фильтр",
  history: [...history, EDIT],
});
/**
 * The id a1 is the one that AGREED refers to.
 */
const answered = (addition: object) => ({ ...SEEN, additions: [{ id: "a1", ...addition }] });
const SIGNED = { status: "APPROVED", approvedVia: "SIGNATURE", signerName: "Петров" };
const AGREED = { additionId: "a1", agree: true, signerName: "Петров" };

// Status alone does not settle it: ON_OBJECT with an empty history is not done, but with anna's
// own completion at 10:06 it is. For a request handed over, her ACCEPT noted at 10:00, the moment
// of queuing, counts, and one from 09:30 does not. An undefined equipmentHoursAtWork has to equal
// the null in the request.
test.each<[step: string, body: object, request: object, isDone: boolean]>([
  ["anna ACCEPT", {}, { ...SEEN, status: "ASSIGNED" }, false],
  ["anna ACCEPT", {}, { ...SEEN, status: "IN_PROGRESS" }, true],
  ["anna ARRIVE", {}, { ...SEEN, status: "IN_PROGRESS" }, false],
  ["anna ARRIVE", {}, { ...SEEN, status: "CANCELLED" }, false],
  ["boris ARRIVE", {}, SEEN, false],
  ["anna COMPLETE", { ...REPORT, equipmentHoursAtWork: undefined }, { ...SEEN, status: "CLOSED" }, true],
  [
    "anna COMPLETE",
    { ...REPORT, engineerHours: 3 },
    { ...SEEN, ...noted("COMPLETED_BY_ENGINEER", "10:04") },
    false,
  ],
  ["anna COMPLETE", REPORT, { ...SEEN, status: "ON_OBJECT", history: [] }, false],
  // The office was quicker than the second try: it sent the works back, closed them in its own words, or handed over.
  ["anna COMPLETE", REPORT, { ...SEEN, status: "ON_OBJECT" }, true],
  ["anna COMPLETE", REPORT, edited(COMPLETED), true],
  ["anna COMPLETE", REPORT, edited(noted("COMPLETED_BY_ENGINEER", "10:06", "boris")), false],
  // Nobody has changed it: it is another one, from her second device.
  ["anna COMPLETE", REPORT, { ...SEEN, engineerReport: "Заменён фильтр" }, false],
  ["anna ACCEPT", {}, { ...HANDED_OVER, ...noted("IN_PROGRESS", "10:00") }, true],
  ["anna ACCEPT", {}, { ...HANDED_OVER, ...noted("IN_PROGRESS", "09:30") }, false],
  ["anna ADDITION_SIGN", AGREED, answered(SIGNED), true],
  ["anna ADDITION_SIGN", AGREED, answered({ ...SIGNED, approvedVia: "APP", signerName: null }), false],
  ["anna ADDITION_SIGN", AGREED, answered({ status: "REJECTED", rejectReason: "Дорого" }), false],
  [
    "anna ADDITION_SIGN",
    { additionId: "a1", agree: false, reason: "Дорого" },
    answered({ status: "REJECTED", rejectReason: "Дорого" }),
    true,
  ],
])("a refused %s with %j counts as done by the request %j: %s", (refused, body, request, done) => {
  const tried = { ...step(refused, body as QueuedAction["body"]), triedAt: "2026-05-01T10:05:00Z" };
  expect(isDone(tried, request as never)).toBe(done);
});

test("which refusals are worth a look at the request", () => {
  // The status is 409 unless a row gives another; 401, 403 and a failure without any answer are
  // expected to need no look.
  const refusal = (code: string, status = 409) => new ApiError(status, { code, message: "" });
  expect(mayBeDone(step("anna ACCEPT"), refusal("INVALID_TRANSITION"))).toBe(true);
  expect(mayBeDone(step("anna ACCEPT"), refusal("FORBIDDEN", 403))).toBe(false);
  expect(mayBeDone(step("anna COMPLETE"), refusal("STALE_VERSION"))).toBe(true);
  expect(mayBeDone(step("anna ADDITION_SIGN"), refusal("UNAUTHENTICATED", 401))).toBe(false);
  expect(mayBeDone(step("anna ADDITION_SIGN"), new OfflineError())).toBe(false);
});
