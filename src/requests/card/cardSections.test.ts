/*
 * Checks cardView and cardSections together: a record, a user and the phone's queue go in, and the
 * view's fields or the names of the shown sections come out. One base record is varied per case
 * through viewOf, so each case states just what differs. The first three tests cover queued photos
 * and steps, the table covers which sections each kind of user gets.
 */
import { expect, test } from "vitest";
import type { SessionUser } from "@/model/account/sessionUser";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { QueuedAction } from "@/sync/queuedAction";
import { cardSections, type SectionName } from "./cardSections";
import { cardView } from "./cardView";

/**
 * Photos reduced to their kind, the one field these cases supply.
 */
const photos = (...kinds: string[]) => kinds.map((kind) => ({ kind }));

/**
 * The engineer "me" is on site with front and back photographed, so left and right are missing;
 * the WORK photo is not a side. The cast goes through unknown because only part of the type is
 * filled in.
 */
const record = {
  status: "ON_OBJECT",
  assignedTo: { id: "me", fullName: "Орлов Игорь" },
  assignedBy: { fullName: "Белова Анна" },
  contractor: null,
  plannedAt: null,
  arrivedAt: null,
  equipment: { engineHours: 100, serviceIntervalHours: null },
  photos: photos("ARRIVAL_FRONT", "ARRIVAL_BACK", "WORK"),
  parts: [],
  returnReason: "Нет фото узла",
  cancelReason: null,
} as unknown as RequestDetail;

/**
 * The default id equals assignedTo.id of the record, which makes that user the assignee. Another
 * id makes a colleague or a dispatcher.
 */
const userOf = (role: string, id = "me") => ({ id, role, companyMode: "SERVICE_CENTER" }) as SessionUser;
const engineer = userOf("ENGINEER");
const dispatcher = userOf("DISPATCHER", "other");

/**
 * change replaces whole fields of the record, so a new photos array drops the old ones. queued is
 * spread last and can replace any argument of cardView. The fixed now keeps the results
 * independent of the day the tests run.
 */
const viewOf = (
  user: SessionUser,
  change: object = {},
  queued: Partial<Parameters<typeof cardView>[0]> = {},
) =>
  cardView({
    record: { ...record, ...change },
    user,
    steps: [],
    sidePhotos: [],
    now: new Date("2026-06-10T12:00:00Z"),
    ...queued,
  });

test("the works can be completed once the machine is photographed from all sides", () => {
  // The record lacks right and left. The queued left photo leaves right to be asked for, and with
  // right in the record as well nothing blocks. Server and queue are thus counted together. The
  // dispatcher is not blocked although the same photos are missing.
  const sidePhotos = [{ kind: "ARRIVAL_LEFT" as const }];
  expect(viewOf(engineer).completeBlocked).toBe("Сначала снимите машину: справа, слева");
  expect(viewOf(engineer, {}, { sidePhotos }).completeBlocked).toBe("Сначала снимите машину: справа");
  expect(
    viewOf(engineer, { photos: photos("ARRIVAL_FRONT", "ARRIVAL_BACK", "ARRIVAL_RIGHT") }, { sidePhotos })
      .completeBlocked,
  ).toBeNull();
  expect(viewOf(dispatcher).completeBlocked).toBeNull();
});

test("an arrival that waits on the phone already asks for the photos; the server's record stays as it was", () => {
  // The record says IN_PROGRESS and has no arrival. The waiting ARRIVE step puts the engineer on
  // site, and its queuedAt becomes arrivedAt in view.request, while view.record keeps the old
  // status.
  const steps = [{ code: "ARRIVE", status: "waiting", queuedAt: "2026-06-10T11:00:00Z" } as QueuedAction];
  const view = viewOf(engineer, { status: "IN_PROGRESS", photos: [] }, { steps });
  expect(view).toMatchObject({ showsArrival: true, isOnSite: true, record: { status: "IN_PROGRESS" } });
  expect(view.request.arrivedAt).toBe("2026-06-10T11:00:00Z");
});

test("no parts are asked for behind the report, which waits on the phone; a refused one does not count", () => {
  // A waiting COMPLETE hides askParts; a failed one leaves the section in place, since the report
  // has not gone through.
  const asksParts = (status: QueuedAction["status"]) => {
    const steps = [{ code: "COMPLETE", status } as QueuedAction];
    return cardSections(viewOf(engineer, {}, { steps })).some(({ name }) => name === "askParts");
  };
  expect([asksParts("waiting"), asksParts("failed")]).toEqual([false, true]);
});

// Columns: who it is, the user, the change to the record, sections that must be there and sections
// that must not. In the second row assignedBy.id is "me", the user's own id, so assigner stays
// away. An empty object such as contractor: {} is enough to count as present.
test.each<[string, SessionUser, object, SectionName[], SectionName[]]>([
  [
    "its engineer",
    engineer,
    {},
    ["sync", "arrival", "returned", "assigner"],
    ["performer", "customerLink", "deadline"],
  ],
  ["who took it himself", engineer, { assignedBy: { id: "me" } }, ["sync"], ["assigner"]],
  ["a colleague", userOf("ENGINEER", "other"), { photos: [] }, ["assigner"], ["sync", "arrival"]],
  ["a dispatcher", dispatcher, {}, ["arrival", "performer", "customerLink"], ["sync", "assigner"]],
  ["a dispatcher who may change it", dispatcher, { editable: true }, ["reschedule"], ["lateReschedule"]],
  [
    "a dispatcher whose parts come too late",
    dispatcher,
    { editable: true, partsWait: { repairRisk: {} } },
    ["lateReschedule"],
    ["reschedule"],
  ],
  ["whose parts are on the way", engineer, { partsWait: {} }, ["siteReceive"], []],
  [
    "a dispatcher after the works",
    dispatcher,
    { editable: true, status: "CLOSED", partsWait: {} },
    ["partsWait"],
    ["reschedule", "siteReceive"],
  ],
  [
    "a dispatcher whose listed request got an engineer",
    dispatcher,
    { listing: { status: "OPEN" } },
    ["exchange"],
    [],
  ],
  ["a customer of a contractor", dispatcher, { contractor: {} }, ["work", "site"], ["performer"]],
  [
    "a manager after a cancellation",
    userOf("MANAGER"),
    { status: "CANCELLED", cancelReason: "Продана" },
    ["cancelled"],
    ["returned"],
  ],
  ["an engineer at a paid repair", engineer, { type: "REPAIR" }, ["warrantyMark"], ["commercialWarranty"]],
  [
    "an engineer at one from the exchange",
    engineer,
    { type: "REPAIR", source: {} },
    ["work"],
    ["warrantyMark"],
  ],
  [
    "a manager after a paid repair",
    userOf("MANAGER"),
    { type: "REPAIR", status: "CLOSED" },
    ["commercialWarranty"],
    ["warrantyMark"],
  ],
  [
    "a manager after a contractor's repair",
    userOf("MANAGER"),
    { type: "REPAIR", status: "CLOSED", contractor: {} },
    ["work"],
    ["commercialWarranty"],
  ],
])("%s sees what concerns him", (_who, user, change, present, absent) => {
  // Names outside both lists are ignored, and so is the order, so a new section does not break
  // these cases. Filtering for the absent ones makes a failure show which names slipped in.
  const names = cardSections(viewOf(user, change)).map(({ name }) => name);
  expect(names).toEqual(expect.arrayContaining(present));
  expect(names.filter((name) => absent.includes(name))).toEqual([]);
});
