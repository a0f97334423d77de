/*
 * Drives the demo server through two operator stories, checking answers against the schemas of the
 * real model. The first starts a shift, records a downtime, ends the shift and reads the hours;
 * the second sends a breakdown as an operator and reads it as a dispatcher. Both run on one demo,
 * so what the first test leaves behind is there for the second.
 */
import { expect, test } from "vitest";
import { formOf } from "@/core/formOf";
import { myMonthSchema, myShiftsSchema } from "@/model/operator/shiftReports";
import { intakeDtoSchema } from "@/model/requests/intakes";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("an operator's shift, from its start to the month's hours", async () => {
  const call = await demo.signIn("operator@fleet.example.com");
  const [machine] = (await call("/operator/machines")).content;
  const id = "6f1f6d0e-4c43-4b0e-9d53-0a2f4a1b2c3d";
  const startedAt = new Date(Date.now() - 3_600_000).toISOString();
  const start = { id, equipmentId: machine.id, startedAt, hoursStart: machine.engineHours };
  expect((await call("/operator/shifts", { body: await formOf(start) })).status).toBe(204);
  // The same start sent twice must be refused, so that a repeated request opens no second shift.
  expect((await call("/operator/shifts", { body: await formOf(start) })).code).toBe("INVALID_TRANSITION");
  // The downtime begins with the shift and gets no end of its own, so it fills the whole hour: 1
  // in total, 0 of work, 1 of downtime.
  const downtime = { id: machine.id, category: "WEATHER", startedAt };
  await call(`/operator/shifts/${id}/downtimes`, { body: downtime });
  const end = { endedAt: new Date().toISOString(), hoursEnd: machine.engineHours + 1 };
  await call(`/operator/shifts/${id}/end`, { body: await formOf(end) });

  const [shift] = fits(myShiftsSchema, (await call("/operator/shifts")).content);
  expect(shift).toMatchObject({ id, hours: { total: 1, work: 0, downtime: 1 } });
  const month = end.endedAt.slice(0, 7);
  const hours = fits(myMonthSchema, (await call(`/operator/shifts/month?month=${month}`)).content);
  expect(hours.shifts).toBeGreaterThan(0);
});

test("a breakdown reaches the dispatchers, who hear that the repair has not held", async () => {
  const call = await demo.signIn("operator@fleet.example.com");
  const machines = (await call("/operator/machines")).content;
  // Takes whichever machine has a repair awaiting confirmation; the sample must hold one for this
  // operator.
  const { id: equipmentId, repairCheck } = machines.find((one: { repairCheck: unknown }) => one.repairCheck);
  const checkAnswers = JSON.stringify([{ id: repairCheck.checklist[0].id, passed: false }]);
  const report = {
    equipmentId,
    description: "Опять стучит",
    repeatForDowntimeId: repairCheck.downtimeId,
    checkAnswers,
  };
  const form = await formOf(report);
  form.append("files", new File(["jpeg"], "photo.jpg", { type: "image/jpeg" }));
  await call("/operator/reports", { body: form });
  const dispatcher = await demo.signIn("dispatcher@fleet.example.com");
  // New messages go to the front of the list, so the first is the one just sent.
  const [intake] = fits(intakeDtoSchema.array(), (await dispatcher("/intakes")).content);
  expect(intake?.photos).toHaveLength(1);
  expect(intake).toMatchObject({
    description: "Опять стучит",
    previousRepair: { number: repairCheck.number },
    repairCheckAnswers: [{ label: repairCheck.checklist[0].label, passed: false }],
  });
});
