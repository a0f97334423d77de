/*
 * Plays a removed unit's whole journey through the demo's routes, with one user of the service and
 * one of the factory taking turns. The steps build on each other: each acts on the shipment that
 * the previous answer returned and passes its version along, so their order cannot be changed.
 */
import { expect, test } from "vitest";
import { formOf } from "@/core/formOf";
import { claimShipmentInspectionSchema } from "@/model/warranty/unitBodies";
import { freshDemo } from "../freshDemo";
import { WARRANTY_REPAIRS } from "./warrantySample";

const demo = freshDemo();

test("a removed unit goes to the factory, is examined and comes back", async () => {
  const service = await demo.signIn("dispatcher@service.example.com");
  const factory = await demo.signIn("dispatcher@factory.example.com");
  // The sample claim for this repair has been sent and has no shipment yet, so the
  // replacement-return route offers it.
  const { title } = WARRANTY_REPAIRS.swing;
  const [{ id }] = (await service(`/requests?search=${encodeURIComponent(title)}`)).content.items;
  const { updatedAt } = (await service(`/requests/${id}`)).content;
  const { claim } = (await service(`/requests/${id}/replacement-return`)).content;
  const ship = async (unit: object) => {
    const body = await formOf({ shippedAt: "2026-10-06", carrier: "СДЭК", ...unit });
    return (await service(`/manufacturer-claims/${claim.id}/shipment`, { body })).content.shipment;
  };
  expect((await ship({})).removedUnit).toBeNull();
  // The same shipment is sent again, now naming a replaced unit. This works because nobody has
  // received it yet; unitVersion is the request's updatedAt.
  let shipment = await ship({ unitIndex: 0, unitVersion: updatedAt });

  // Keeps the newest shipment and returns the answer's code. A refused step brings no shipment, so
  // the last good one stays.
  const step = async (side: typeof service, body: object, path = "review") => {
    const root = side === factory ? "incoming-claims" : "manufacturer-claims";
    const answer = await side(`/${root}/${claim.id}/shipment/${path}`, { body });
    if (answer.content?.shipment) shipment = answer.content.shipment;
    return answer.code;
  };
  // A function, because the version moves with each step and has to be read at the moment of the
  // call.
  const version = () => ({ version: shipment.version });
  await step(factory, { note: "Цел", serial: "РП-1", condition: "Зуб сколот" }, "received");
  // The serial the factory read differs from the one recorded for the removed unit.
  expect(shipment.inspection.mismatch).toBe(true);
  await step(service, { ...version(), text: "Номер перебит" });
  await step(factory, { action: "RESOLVE", accepted: true, text: "Узел наш", ...version() });
  const [{ id: assigneeId }] = shipment.experts;
  await step(factory, { action: "ASSIGN", assigneeId, dueOn: "2026-10-20", ...version() });
  // Held back on purpose: the first publication uses this version up, so repeating it must be
  // refused.
  const old = version();
  await step(factory, { action: "PUBLISH", text: "Дефект литья", ...old });
  expect(await step(factory, { action: "PUBLISH", text: "Дефект литья", ...old })).toBe("STALE_VERSION");
  await step(factory, { action: "DISPOSITION", decision: "RETURN", text: "Возвращаем", ...version() });
  await step(service, { action: "REMIND_RETURN", ...version() });
  await step(factory, { action: "RETURN_SHIP", carrier: "СДЭК", trackNumber: "42", ...version() });
  await step(service, { action: "CONFIRM_RETURN", ...version() });
  expect(shipment.returnProgress.stage).toBe("RECEIVED");
  // The inspection built up by all these steps still has to fit the shared schema.
  expect(claimShipmentInspectionSchema.safeParse(shipment.inspection).error).toBeUndefined();
});
