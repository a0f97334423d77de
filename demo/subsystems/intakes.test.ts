/*
 * Attaches one message twice and lets another company try to dismiss a second one, expecting both
 * the repeat and the foreign attempt to be refused.
 */
import { expect, test } from "vitest";
import { intakeDtoSchema } from "@/model/requests/intakes";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a customer's message is handled once, by the company that it was sent to", async () => {
  const call = await demo.signIn("dispatcher@service.example.com");
  const [first, second] = fits(intakeDtoSchema.array(), (await call("/intakes")).content);
  const options = (await call(`/intakes/${first!.id}/attach-options`)).content;
  const attach = () => call(`/intakes/${first!.id}/attach`, { body: { requestId: options[0].id } });
  expect((await attach()).content).toMatchObject({ status: "CONVERTED", request: { id: options[0].id } });
  expect((await attach()).code).toBe("INVALID_TRANSITION");
  const other = await demo.signIn("dispatcher@factory.example.com");
  // This message is still NEW, so the refusal comes from the search by company and not from the
  // status.
  expect((await other(`/intakes/${second!.id}/dismiss`, { method: "POST" })).code).toBe("NOT_FOUND");
});
