/*
 * Checks how the demo answers a step that comes too late. Each row of the table plays the users in
 * turn and returns the answer to its last call, which one shared body compares with
 * INVALID_TRANSITION and the title of the row. All users sign in to the one demo made at load, so
 * what one of them changes is what the next one meets. repairToCheck and confirmedTie prepare a
 * record and hand back closures bound to it, so a row can choose who acts first. Two more tests
 * cover engine hours with repeated keys, and when the check after a repair stops being offered.
 */
import { expect, test } from "vitest";
import { formOf } from "@/core/formOf";
import { formatNumber } from "@/model/text/numbers";
import { freshDemo } from "../freshDemo";
import { SAMPLE_PICTURE } from "../pictures";

const demo = freshDemo();
const dispatcherOf = (company: string) => demo.signIn(`dispatcher@${company}.example.com`);
const operator = () => demo.signIn("operator@fleet.example.com");

const PUT = { method: "PUT" };
const POST = { method: "POST" };

/**
 * Finds a repair that waits for the operator's check and returns the calls that can end it or
 * reschedule it. They all share one downtimeId, so confirm or reportAgain by the operator and
 * schedule by the dispatcher meet on the same record.
 */
async function repairToCheck() {
  const [fleet, driver] = [await dispatcherOf("fleet"), await operator()];
  const machines = (await driver("/operator/machines")).content;
  // The sample data must hold a machine with a repairCheck: without one, find gives undefined and
  // the destructuring throws before a case starts.
  const { id: equipmentId, repairCheck } = machines.find((one: { repairCheck: unknown }) => one.repairCheck);
  const { downtimeId, checklist } = repairCheck;
  // Gives the same answer to each item of the checklist: true when the check is confirmed, false
  // when the fault is reported again.
  const answers = (passed: boolean) => checklist.map(({ id }: { id: string }) => ({ id, passed }));
  const body = { kind: "DAYS", value: 3 };
  return {
    confirm: () =>
      driver(`/operator/repair-checks/${downtimeId}/confirm`, { ...PUT, body: { answers: answers(true) } }),
    reportAgain: async () => {
      // The report travels as a form, whose fields are text, so the list of answers is packed into
      // one JSON string.
      const checkAnswers = JSON.stringify(answers(false));
      const report = {
        equipmentId,
        description: "Опять течёт",
        repeatForDowntimeId: downtimeId,
        checkAnswers,
      };
      return driver("/operator/reports", { body: await formOf(report) });
    },
    schedule: () => fleet(`/downtimes/${downtimeId}/repair-check-schedule`, { ...PUT, body }),
    // Reads the list anew at each call, so it can be asked both before and after the operator's
    // answer.
    isOffered: async () => {
      const downtimes = (await fleet(`/equipment/${equipmentId}/downtimes`)).content;
      return downtimes.find(({ id }: { id: string }) => id === downtimeId).canScheduleRepairCheck;
    },
  };
}

/**
 * Takes an invitation through to its acceptance by the customer, then returns the two calls by
 * which the service could still invite again or withdraw it.
 */
async function confirmedTie() {
  const [service, customer] = [await dispatcherOf("service"), await demo.signIn("admin@fleet.example.com")];
  const { items } = (await service(`/clients?search=${encodeURIComponent("Нерудпром")}`)).content;
  const path = `/clients/${items[0].id}/priority-invite`;
  const invite = () => service(path, POST);
  // The first invite gives the token that is accepted below. The returned invite is the same call,
  // made later when the tie already stands.
  const body = { token: (await invite()).content.token, action: "ACCEPT" };
  await customer("/priority-connections/invite", { body });
  return { invite, revoke: () => service(path, { method: "DELETE" }) };
}

// Each opens a form, lets somebody else bring the record to its end, and then sends the form.
test.each([
  [
    "Получатель уже подтвердил ознакомление",
    async () => {
      const sender = await dispatcherOf("fleet");
      const recipient = await demo.signIn("north@fleet.example.com");
      const { id: recipientId } = (await recipient("/auth/me")).content;
      const path = "/fleet/handovers/6f1f6d0e-4c43-4b0e-9d53-0a2f4a1b2c3d";
      // The sender picks the id himself. It is cut from the end of the path, 36 characters being
      // the length of a UUID, so the body and the later addresses can't differ.
      const handover = { id: path.slice(-36), recipientId, branchName: null, note: "", ackMinutes: 30 };
      await sender("/fleet/handovers", { body: handover });
      // The deadline and the candidates are read before the recipient acknowledges, which makes
      // them the contents of the form left open.
      const { ackDueAt: previousDueAt, replacementCandidates } = (await sender(path)).content;
      await recipient(`${path}/acknowledge`, PUT);
      const body = { recipientId: replacementCandidates[0].id, ackMinutes: 30, previousDueAt };
      return sender(`${path}/recipient`, { ...PUT, body });
    },
  ],
  [
    "Проверку уже завершили",
    async () => {
      const factory = await dispatcherOf("factory");
      const { items, assignees } = (await factory("/incoming-claims/stats")).content.batchInvestigations;
      // The stats may hold rows whose investigation is null, so the optional chaining passes over
      // them to one that can still be finished.
      const open = items.find(
        ({ investigation }: { investigation: { canFinish: boolean } | null }) => investigation?.canFinish,
      );
      // Both actions go to the same address and differ in the body alone, so the refusal of ASSIGN
      // comes from the FINISH before it.
      const send = (body: object) =>
        factory(`/incoming-claims/batch-investigations/${open.key}`, { method: "PATCH", body });
      await send({ action: "FINISH", cause: "Раковины в литье", decision: "Заменим" });
      return send({ action: "ASSIGN", assigneeId: assignees[0].id, dueOn: "2027-03-01" });
    },
  ],
  [
    "Отсутствие уже подтвердили",
    async () => {
      const [service, engineer] = [
        await dispatcherOf("service"),
        await demo.signIn("engineer@service.example.com"),
      ];
      const leave = { kind: "VACATION", startsOn: "2027-03-01", endsOn: "2027-03-05" };
      const { id } = (await engineer("/absences/my", { body: leave })).content;
      // The same dispatcher confirms and then rejects. The rejection is well-formed, and what
      // stops it is the state of the absence.
      await service(`/absences/${id}/confirm`, POST);
      return service(`/absences/${id}/reject`, { body: { reason: null } });
    },
  ],
  [
    "Производитель уже получил деталь",
    async () => {
      const service = await dispatcherOf("service");
      const claims = (await service("/manufacturer-claims?status=OPEN")).content;
      // Starts from a claim without a shipment, so that the first ship below is the one that
      // creates it.
      const { id } = claims.find(({ shipment }: { shipment: unknown }) => !shipment);
      // Called twice with different carriers: first to send the part, then to change the shipment
      // after its receipt has been noted.
      const ship = async (carrier: string) =>
        service(`/manufacturer-claims/${id}/shipment`, {
          body: await formOf({ shippedAt: "2026-10-06", carrier }),
        });
      await ship("СДЭК");
      await service(`/manufacturer-claims/${id}/shipment/received`, { body: { note: null } });
      return ship("ПЭК");
    },
  ],
  [
    "Подмену уже отменили",
    async () => {
      const [fleet, driver] = [await dispatcherOf("fleet"), await operator()];
      const [{ id }] = (await driver("/operator/substitutions")).content;
      const { items } = (await fleet(`/equipment?search=${encodeURIComponent("БЛ-101")}`)).content;
      // The dispatcher cancels the substitution whose id the operator has already read, so the
      // RECEIVE event below is sent for a cancelled one.
      await fleet(`/fleet/equipment/${items[0].id}/substitutions/${id}/cancel`, PUT);
      const body = await formOf({ phase: "RECEIVE", engineHours: 4120, condition: "Исправна" });
      body.append("files", SAMPLE_PICTURE);
      return driver(`/operator/substitutions/${id}/events`, { body });
    },
  ],
  [
    "Машинист уже проверил машину после этого ремонта",
    async () => {
      // The check can be over in two ways, and both must block the schedule with the same message.
      // Here the operator confirms that the machine works.
      const { confirm, schedule } = await repairToCheck();
      await confirm();
      return schedule();
    },
  ],
  [
    "Машинист уже проверил машину после этого ремонта",
    async () => {
      // Here the fault is reported again with failed answers, and repeatForDowntimeId ties that
      // report to the same repair.
      const { reportAgain, schedule } = await repairToCheck();
      await reportAgain();
      return schedule();
    },
  ],
  ["Заказчик уже подтвердил связь", async () => (await confirmedTie()).invite()],
  ["Заказчик уже подтвердил связь", async () => (await confirmedTie()).revoke()],
])("refused: %s", async (message, act) => {
  // Just the last answer is compared. If an earlier step of a row failed, the final call would not
  // be refused in this way, and the row would fail here.
  expect((await act()).content.error).toMatchObject({ code: "INVALID_TRANSITION", message });
});

test("engine hours only grow", async () => {
  const driver = await operator();
  const [{ id, engineHours }] = (await driver("/operator/machines")).content;
  // The key is passed in separately from the hours, so a test can repeat a request exactly or send
  // the same hours as a new one.
  const enter = (hours: number, key: string) =>
    driver(`/operator/machines/${id}/hours`, {
      body: { engineHours: hours },
      headers: { "Idempotency-Key": key },
    });
  // With a counter at 100 the steps are 100, which is accepted since equal is not less, then 105,
  // then 100 under a new key, which is refused with 105 in the message.
  await enter(engineHours, "reading-0001");
  await enter(engineHours + 5, "reading-0002");
  const { details } = (await enter(engineHours, "reading-0003")).content.error;
  expect(details).toEqual([
    { field: "engineHours", message: `Меньше текущих ${formatNumber(engineHours + 5)} — проверьте счётчик` },
  ]);
  // Its first answer was lost.
  expect((await enter(engineHours, "reading-0001")).status).toBe(204);
});

test("a check after a repair is offered until the operator has answered it", async () => {
  const { schedule, isOffered, confirm } = await repairToCheck();
  // Scheduling succeeds while the check is unanswered and does not withdraw the offer, so the
  // dispatcher may choose again.
  expect(await schedule()).toMatchObject({ status: 204 });
  expect(await isOffered()).toBe(true);
  await confirm();
  expect(await isOffered()).toBe(false);
});
