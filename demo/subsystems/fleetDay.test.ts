/*
 * Signs people in to the demo and calls the fleet endpoints in their names, mostly to check that
 * what one person does shows up for another. The steps within a test build on each other: an event
 * must get its step before it can be completed, and a handover must exist before it is confirmed.
 * Due times are counted from the present, so the tests do not depend on the day they run.
 */
import { expect, test } from "vitest";
import type { FleetCalendarWeek } from "@/fleet/calendar/calendarRecords";
import type { FleetOverview } from "@/fleet/home/fleetRecords";
import { fleetHandoverSnapshotSchema } from "@/model/fleet/dispatchBodies";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();
const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString();

test("an event gets a next step, its engineer does it, and the history tells both", async () => {
  const dispatcher = await demo.signIn("dispatcher@fleet.example.com");
  const engineer = await demo.signIn("engineer@fleet.example.com");
  const { attention } = (await dispatcher("/fleet/overview")).content as FleetOverview;
  // The kind and sourceId together address an event in the paths, while the history is looked up
  // by requestId.
  const { kind, sourceId, requestId } = attention![0]!;
  const path = `/fleet/attention/${kind}/${sourceId}`;
  const staff = (await dispatcher(`${path}/assignees`)).content as { id: string; fullName: string }[];
  // This has to be the person signed in as the engineer above, or his task list would stay empty.
  const assigneeId = staff.find(({ fullName }) => fullName.startsWith("Барсуков"))!.id;
  await dispatcher(`${path}/follow-up`, { method: "PUT", body: { assigneeId, dueAt: inHours(2) } });
  // Matching an array also checks its length, so exactly one task is expected. It is due in two
  // hours and therefore not overdue.
  expect((await engineer("/fleet/my-tasks")).content).toMatchObject([{ sourceId, overdue: false }]);
  await engineer(`/fleet/my-tasks/${kind}/${sourceId}/complete`, { method: "PUT" });
  expect((await engineer("/fleet/my-tasks")).content).toEqual([]);
  const history = await dispatcher(`/fleet/attention/history?requestId=${requestId}`);
  // The history puts the newest entry first, so the completion stands before the assignment.
  expect(history.content).toMatchObject([{ action: "COMPLETED" }, { action: "ASSIGNED" }]);
});

test("a step ends with its downtime; those in other branches stay", async () => {
  const dispatcher = await demo.signIn("dispatcher@fleet.example.com");
  const assignee = await demo.signIn("north@fleet.example.com");
  const { id: assigneeId } = (await assignee("/auth/me")).content;
  const { attention } = (await dispatcher("/fleet/overview")).content as FleetOverview;
  // The second event must not be a downtime, so that closing the downtime leaves it open. Its
  // branch differs from the assignee's own, which is "Север".
  const south = attention!.find(({ kind, branchName }) => kind !== "DOWNTIME" && branchName === "Юг")!;
  const downtime = attention!.find(({ kind }) => kind === "DOWNTIME")!;
  for (const { kind, sourceId } of [downtime, south]) {
    const body = { assigneeId, dueAt: inHours(2) };
    await dispatcher(`/fleet/attention/${kind}/${sourceId}/follow-up`, { method: "PUT", body });
  }
  const tasks = async () => (await assignee("/fleet/my-tasks")).content;
  // Both tasks arrive although one belongs to another branch: tasks are picked by assignee, not by
  // working branch.
  expect(await tasks()).toHaveLength(2);
  const downtimes = (await dispatcher(`/equipment/${downtime.equipmentId}/downtimes`)).content;
  // Once the downtime is closed, its event no longer counts as open, and the step leaves the task
  // list without having been completed.
  await dispatcher(`/downtimes/${downtimes[0].id}/close`, { body: {} });
  expect(await tasks()).toMatchObject([{ sourceId: south.sourceId }]);
});

test("a shift is handed over with its events, and only its recipient confirms it", async () => {
  const sender = await demo.signIn("dispatcher@fleet.example.com");
  const recipient = await demo.signIn("north@fleet.example.com");
  const { branchName, recipients } = (await sender("/fleet/handovers")).content;
  const { id: recipientId } = recipients.find(({ fullName }: { fullName: string }) =>
    /^Ларина/.test(fullName),
  );
  // The sender supplies the id, so the test can address the handover without reading it from an
  // answer.
  const id = crypto.randomUUID();
  await sender("/fleet/handovers", { body: { id, branchName, recipientId } });
  const { snapshot, canAcknowledge } = (await sender(`/fleet/handovers/${id}`)).content;
  expect(fits(fleetHandoverSnapshotSchema, snapshot).length).toBeGreaterThan(0);
  // Having sent the handover does not give the right to confirm it.
  expect(canAcknowledge).toBe(false);
  expect((await recipient("/notifications")).content.items[0]).toMatchObject({ fleetHandoverId: id });
  await recipient(`/fleet/handovers/${id}/acknowledge`, { method: "PUT" });
  // Read by the sender, so this also shows that the confirmation reaches him.
  expect((await sender(`/fleet/handovers/${id}`)).content.acknowledgedAt).toEqual(expect.any(String));
});

test("who covers another branch works in it until he returns", async () => {
  const dispatcher = await demo.signIn("north@fleet.example.com");
  // The set reduces the visible events to their branches; a single name in it shows that nothing
  // from elsewhere slipped in.
  const branches = async () => {
    const { attention } = (await dispatcher("/fleet/overview")).content as FleetOverview;
    return [...new Set(attention!.map(({ branchName }) => branchName))];
  };
  const select = (coverId: string | null) =>
    dispatcher("/fleet/dispatcher-covers/select", { method: "PUT", body: { coverId } });
  const moves = async () => (await dispatcher("/fleet/field-work/reschedules")).content;
  expect(await branches()).toEqual(["Север"]);
  expect(await moves()).toEqual([]);
  const { items } = (await dispatcher("/fleet/dispatcher-covers")).content;
  // A dispatcher gets just his own covers here. The sample one began an hour before the demo was
  // set up, so it is active and can be selected.
  await select(items[0].id);
  expect((await dispatcher("/auth/me")).content).toMatchObject({
    fleetBranchName: "Юг",
    fleetHomeBranchName: "Север",
  });
  expect(await branches()).toEqual(["Юг"]);
  expect(await moves()).toHaveLength(1);
  // Null deselects the cover, after which the home branch applies again.
  await select(null);
  expect((await dispatcher("/auth/me")).content.fleetBranchName).toBe("Север");
});

test("the calendar shows the visits to come, and which of them the site is not ready for", async () => {
  const dispatcher = await demo.signIn("dispatcher@fleet.example.com");
  // The first ten characters of an ISO time are its date in UTC.
  const start = inHours(0).slice(0, 10);
  const { visits } = (await dispatcher(`/fleet/calendar?start=${start}`)).content as FleetCalendarWeek;
  // A visit without a risk would give undefined, so equality demands exactly two visits, both
  // waiting.
  expect(visits!.map(({ risk }) => risk?.status)).toEqual(["WAITING", "WAITING"]);
});
