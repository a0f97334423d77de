/*
 * Follows two flows through the demo's routes as signed-in users: planning maintenance for a
 * machine, and sharing a machine between its owner and a contractor. The first relies on an open
 * maintenance request blocking another. The second relies on history being kept per company, so
 * the two sides read different lists for the same machine.
 */
import { expect, test } from "vitest";
import type { MaintenancePlanRow } from "@/equipment/plan/planRules";
import { freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a machine gets one maintenance at a time, and with its end the next one counts anew", async () => {
  const owner = await demo.signIn("owner@solo.example.com");
  const planned = async () => {
    // The 90 days must be enough for the row with 500 hours left too, or the second reading would
    // find no row.
    const rows: MaintenancePlanRow[] = (await owner("/maintenance-plan?days=90")).content;
    return rows.find(({ equipment }) => equipment.inventoryNumber === "ТР-1")!;
  };
  const { equipment, maintenance, openMaintenance } = await planned();
  expect(maintenance.remaining).toBe(70);
  const item = { equipmentId: equipment.id, plannedAt: "2027-01-12T07:00:00.000Z" };
  const create = async (items: object[]) =>
    (await owner("/maintenance-plan/requests", { body: { items } })).content;
  const reason = `ТР-1: уже есть заявка ${openMaintenance!.number}`;
  expect(await create([item])).toEqual({ created: [], skipped: [{ reason }] });

  await owner(`/requests/${openMaintenance!.id}/close`, { method: "POST" });
  expect(await planned()).toMatchObject({ maintenance: { remaining: 500 }, openMaintenance: null });
  const request = (await owner(`/requests/${openMaintenance!.id}`)).content;
  expect(request.equipment.lastServiceHours).toBe(7300);
  // The same machine twice in one batch: the draft made for the first item already counts as open
  // when the second is looked at, hence one created and one skipped.
  const { created, skipped } = await create([item, item]);
  expect([created.length, skipped.length]).toEqual([1, 1]);
});

test("a contractor reads the machine of his deal and adds to its history, and its owner alone changes it", async () => {
  const contractor = await demo.signIn("dispatcher@service.example.com");
  const title = "Ремонт гидромотора хода";
  const [{ equipment }] = (await contractor(`/requests?search=${encodeURIComponent(title)}`)).content.items;
  const path = `/equipment/${equipment.id}`;
  const { clientId } = (await contractor(path)).content;
  const [site] = (await contractor(`/sites?clientId=${clientId}`)).content;
  expect(site.clientId).toBe(clientId);
  const repair = { date: "2025-03-10", type: "REPAIR", report: "Заменён насос", siteId: site.id };
  await contractor(`${path}/past-repairs`, { body: repair });
  const titles = async (call: typeof contractor) =>
    (await call(`${path}/history`)).content.requests.map((row: { title: string }) => row.title);
  // The report is shorter than 60 characters, so it serves whole as the title of the recorded
  // repair, which follows the company's own requests.
  expect(await titles(contractor)).toEqual([title, repair.report]);
  // Reading is allowed to the contractor, but a change is answered as if the machine didn't exist.
  expect((await contractor(path, { method: "PATCH", body: { year: 2020 } })).code).toBe("NOT_FOUND");

  const owner = await demo.signIn("dispatcher@fleet.example.com");
  expect((await owner(path)).content.clientId).toBeNull();
  // The repair was recorded by the contractor's company, and the owner's history leaves out what
  // others recorded.
  expect(await titles(owner)).not.toContain(repair.report);
  const stranger = await demo.signIn("owner@solo.example.com");
  expect((await stranger(path)).code).toBe("NOT_FOUND");
});
