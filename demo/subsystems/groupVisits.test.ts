/*
 * Follows one group visit from start to end: a dispatcher finds the candidates and plans the
 * visit, the engineer confirms it for the whole group and then prepares one machine. The steps
 * build on each other in the same demo world, so their order matters.
 */
import { expect, test } from "vitest";
import type { GroupPreparationRow, VisitGroupCandidate } from "@/fleet/fieldWork/group/groupQueries";
import type { FleetFieldWork } from "@/fleet/fieldWork/queries";
import { freshDemo, type UserCalls } from "../freshDemo";

const demo = freshDemo();

test("three requests share one visit, which the engineer confirms and prepares at once", async () => {
  const dispatcher = await demo.signIn("dispatcher@fleet.example.com");
  const engineer = await demo.signIn("engineer@fleet.example.com");
  const { items } = (await dispatcher(`/requests?search=${encodeURIComponent("Стук в заднем мосту")}`))
    .content;
  const pathOf = (id: string) => `/fleet/field-work/${id}`;
  const group = `${pathOf(items[0].id)}/visit-group`;
  const read = async (call: UserCalls, id = items[0].id) =>
    (await call(pathOf(id))).content as FleetFieldWork;

  const candidates = (await dispatcher(`${group}/candidates`)).content as VisitGroupCandidate[];
  const requestIds = candidates.map(({ id }) => id);
  // The request in the path is not its own candidate, so two others make a group of three.
  expect(requestIds).toHaveLength(2);
  await dispatcher(group, { body: { startsAt: "2027-03-01T02:00:00Z", requestIds, minutesPerRequest: 90 } });
  // The last request is third in line: 02:00 plus 2 × 90 minutes is 05:00.
  expect(await read(engineer, requestIds[1])).toMatchObject({
    visit: { startsAt: "2027-03-01T05:00:00.000Z", confirmedAt: null },
    visitGroup: { canConfirm: true },
  });

  const { visit, visitGroup } = await read(engineer);
  // Version and group id are read after planning, because the confirmation must quote the current
  // ones.
  const confirmation = { groupId: visitGroup!.id, previousVersion: visit!.version };
  expect((await dispatcher(`${group}/confirm`, { body: confirmation })).code).toBe("FORBIDDEN");
  await engineer(`${group}/confirm`, { body: confirmation });
  // Read from another member than the one confirmed, to show that the confirmation reaches the
  // whole group.
  expect((await read(dispatcher, requestIds[1])).visit?.confirmedAt).toEqual(expect.any(String));

  const { rows } = (await engineer(`${group}/preparation`)).content as { rows: GroupPreparationRow[] };
  const { requestId, version } = rows[2]!;
  const body = { tools: "Съёмник тяг", prepared: true, previousVersion: version };
  const prepare = () => engineer(`${pathOf(requestId)}/visit-group/preparation`, { method: "PUT", body });
  expect(await prepare()).toMatchObject({ status: 204 });
  // The first call changed the version, so the same body is now stale.
  expect(await prepare()).toMatchObject({ code: "STALE_VERSION" });
});
