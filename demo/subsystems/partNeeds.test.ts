/*
 * Sends the same request for parts twice, adds a photo to it, and has the dispatcher reject it,
 * then checks the one record that is left.
 */
import { expect, test } from "vitest";
import { z } from "zod";
import { partNeedDtoSchema } from "@/requests/partNeeds/partNeedRecords";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("parts are asked for once, with a photo, and refused by the stock", async () => {
  const engineer = await demo.signIn("engineer@service.example.com");
  const dispatcher = await demo.signIn("dispatcher@service.example.com");
  const { content } = await engineer("/requests?status=ON_OBJECT");
  const path = `/requests/${content.items[0].id}/part-needs`;
  const body = { lines: [{ name: "Рукав", quantity: 2, unit: "м" }] };
  // Both posts carry this key, so the second gets the need that the first created, and its id
  // serves the rest of the test.
  const headers = { "Idempotency-Key": "need-1-abcdef" };
  await engineer(path, { body, headers });
  const { id } = (await engineer(path, { body, headers })).content;
  const form = new FormData();
  form.append("file", new File(["jpeg"], "plate.jpg", { type: "image/jpeg" }));
  await engineer(`/part-needs/${id}/photos`, { body: form });

  // The engineer who asked for the parts can't mark them as issued, since that takes the right to
  // write to the stock.
  expect((await engineer(`/part-needs/${id}/issued`, { body: {} })).code).toBe("FORBIDDEN");
  await dispatcher(`/part-needs/${id}/reject`, { body: { comment: "Есть у коллеги" } });
  const needs = fits(z.array(partNeedDtoSchema), (await dispatcher(path)).content);
  // The expected array has one element, so a second need from the repeated post would fail here.
  expect(needs).toMatchObject([{ status: "REJECTED", photos: [{}], decisionComment: "Есть у коллеги" }]);
});
