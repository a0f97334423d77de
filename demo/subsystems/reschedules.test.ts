/*
 * Plays a dispatcher through the calls about moved visits: the queue of proposals, the reminder
 * and withdrawal, and the report of delays. Each test signs in anew and checks what the next read
 * shows. The first leaves the queue empty while the second takes a row from it, so the tests
 * cannot run on one common state.
 */
import { expect, test } from "vitest";
import type { RescheduleQueueRow, VisitDelayGroup } from "@/fleet/reschedules/rescheduleQueries";
import { freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a moved visit's engineer is reminded, and the proposal is taken back", async () => {
  const dispatcher = await demo.signIn("dispatcher@fleet.example.com");
  const first = async () =>
    (await dispatcher("/fleet/field-work/reschedules")).content[0] as RescheduleQueueRow | undefined;
  const { requestId, version, canRemind } = (await first())!;
  expect(canRemind).toBe(true);
  const act = (action: string, previousVersion: string) =>
    dispatcher(`/fleet/field-work/${requestId}/visit/reschedule-action`, {
      method: "PUT",
      body: { action, previousVersion },
    });
  await act("REMIND", version);
  // The reminder has given the visit a new version, so the one read before it is refused and the
  // row must be read again.
  expect(await act("WITHDRAW", version)).toMatchObject({ code: "STALE_VERSION" });
  const reminded = (await first())!;
  expect(reminded).toMatchObject({ canRemind: false, proposal: { remindedAt: expect.any(String) } });
  await act("WITHDRAW", reminded.version);
  expect(await first()).toBeUndefined();
});

test("nobody is asked about the visit of a cancelled request", async () => {
  const dispatcher = await demo.signIn("dispatcher@fleet.example.com");
  const moves = async (): Promise<RescheduleQueueRow[]> =>
    (await dispatcher("/fleet/field-work/reschedules")).content;
  const { requestId } = (await moves())[0]!;
  await dispatcher(`/requests/${requestId}/cancel`, { body: { cancelReason: "Машину списали" } });
  expect(await moves()).toEqual([]);
});

test("visits that began later are told by their cause", async () => {
  const dispatcher = await demo.signIn("dispatcher@fleet.example.com");
  const groups = (await dispatcher("/fleet/field-work/delays")).content as VisitDelayGroup[];
  // Groups come in the order of the cause codes, with delays of no named cause last.
  expect(groups.map(({ cause, events }) => [cause, events.length])).toEqual([
    ["PARTS", 1],
    ["ACCESS", 1],
    [null, 1],
  ]);
});
