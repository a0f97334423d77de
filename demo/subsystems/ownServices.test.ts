/*
 * Follows one tie between a service and its customer through acceptance, disabling and a second
 * acceptance, reading the service's card of the client after each step.
 */
import { expect, test } from "vitest";
import { freshDemo } from "../freshDemo";
import { sampleId } from "../sampleId";

const demo = freshDemo();

test("a client's card tells what he has done with the tie, and a new invitation ties him again", async () => {
  const service = await demo.signIn("admin@service.example.com");
  const customer = await demo.signIn("admin@fleet.example.com");
  const path = `/clients/${sampleId("client", 1)}`;
  const card = async () => (await service(path)).content;
  // Issues a fresh invitation each time and returns the id of the new connection, which disable
  // needs later.
  const accept = async () => {
    const { token } = (await service(`${path}/priority-invite`, { method: "POST" })).content;
    const taken = await customer("/priority-connections/invite", { body: { token, action: "ACCEPT" } });
    return taken.content.id as string;
  };
  const disable = (id: string) => customer(`/priority-connections/${id}/disable`, { method: "POST" });

  const first = await accept();
  const tied = { kalvorJoinedAt: expect.any(String), priorityDisabledAt: null };
  expect(await card()).toMatchObject(tied);
  await disable(first);
  expect(await card()).toMatchObject({ priorityDisabledAt: expect.any(String) });
  // The journal puts new entries first, so its head is the disabling that has just happened.
  const [{ event }] = (await service(`${path}/priority-invite/journal`)).content;
  expect(event).toBe("DISABLED");
  await accept();
  // The old tie is over, whoever presses there once more.
  await disable(first);
  // The first connection was already disabled, so the repeated press must not touch the card,
  // which now belongs to the second one.
  expect(await card()).toMatchObject(tied);
});
