/*
 * Takes one substitution through its life over the demo's routes: a dispatcher cancels the
 * sample's own, books another, an operator receives it, and a later cancel is refused. All the
 * calls share one demo world, so each step builds on what the last one left.
 */
import { expect, test } from "vitest";
import type { FleetSubstitutions } from "@/fleet/substitution/substitutionRecords";
import { freshDemo } from "../freshDemo";
import { SAMPLE_PICTURE } from "../pictures";

const demo = freshDemo();

test("a machine that stands gets a substitute, which its operator receives", async () => {
  const dispatcher = await demo.signIn("dispatcher@fleet.example.com");
  const operator = await demo.signIn("operator@fleet.example.com");
  const { items } = (await dispatcher("/equipment?search=БЛ-101")).content;
  const path = `/fleet/equipment/${items[0].id}/substitutions`;
  const read = async () => (await dispatcher(path)).content as FleetSubstitutions;
  const { candidates, sites, substitutions } = await read();
  // Both substitutions belong to the same operator, so the sample's active one must go first: the
  // operator's list is then matched against exactly one row.
  await dispatcher(`${path}/${substitutions[0]!.id}/cancel`, { method: "PUT" });
  const period = { startsAt: "2027-03-01T01:00:00Z", endsAt: "2027-03-05T11:00:00Z" };
  const body = { equipmentId: candidates[0]!.id, siteId: sites[0]!.id, ...period };
  const { id } = (await dispatcher(path, { body })).content;
  expect((await operator("/operator/substitutions")).content).toMatchObject([{ id, action: "RECEIVE" }]);
  const form = new FormData();
  form.append("phase", "RECEIVE");
  form.append("engineHours", "4120");
  form.append("condition", "Исправна");
  form.append("files", SAMPLE_PICTURE);
  expect(await operator(`/operator/substitutions/${id}/events`, { body: form })).toMatchObject({
    status: 204,
  });
  // New records go to the front, so the booked one precedes the cancelled one.
  const [received, cancelled] = (await read()).substitutions;
  expect(received).toMatchObject({ id, active: true, events: [{ phase: "RECEIVE", engineHours: 4120 }] });
  expect(cancelled).toMatchObject({ active: false, cancelledAt: expect.any(String) });
  expect(await dispatcher(`${path}/${id}/cancel`, { method: "PUT" })).toMatchObject({
    code: "INVALID_TRANSITION",
  });
});
