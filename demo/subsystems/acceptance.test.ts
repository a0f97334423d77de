/*
 * Walks one completed request through the whole loop: the dispatcher returns a line, the engineer
 * answers and hands the works in again, and the dispatcher confirms, prices and closes. Both
 * accounts share one demo world, so each step builds on the one before and the order can't be
 * changed.
 */
import { expect, test } from "vitest";
import { requestDetailSchema } from "@/model/requests/requestDetail";
import type { AcceptanceReviewList } from "@/requests/acceptance/reviews";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a returned line is answered, handed in again, confirmed and priced", async () => {
  const dispatcher = await demo.signIn("dispatcher@service.example.com");
  const engineer = await demo.signIn("engineer@service.example.com");
  const { content: works } = await dispatcher("/requests?status=COMPLETED_BY_ENGINEER");
  const path = `/requests/${works.items[0].id}`;
  const reviews = `${path}/acceptance-reviews`;

  const [line] = (await dispatcher(reviews)).content.lines;
  const { key } = line;
  const form = new FormData();
  form.append("returnReason", "Напряжение ниже нормы");
  // photoIndex counts within the files field of the same form, so 0 means the single file added
  // below.
  const remark = { key, note: "Измерьте ещё раз", visitEvidence: "MEASUREMENT", photoIndex: 0 };
  form.append("remarks", JSON.stringify([remark]));
  form.append("files", new File(["jpeg"], "remark-1.jpg", { type: "image/jpeg" }));
  const returned: AcceptanceReviewList = (await dispatcher(reviews, { body: form })).content;
  const [review] = returned.reviews;
  // The dispatcher isn't the assigned engineer, so he can't reply, and he can't decide while the
  // returned request is back in work.
  expect(review?.remarks).toMatchObject([{ value: "23,8 В", canReply: false, canDecide: false }]);
  expect(review?.remarks[0]?.photoId).toBeTruthy();

  const reply = new FormData();
  for (const [name, text] of Object.entries({
    key,
    note: "Поджал",
    visitMeasurement: "24,6 В",
  })) {
    reply.append(name, text);
  }
  const answered = await engineer(`${reviews}/${review?.id}/reply`, { method: "PATCH", body: reply });
  // The new measurement becomes the line's present value, and the engineer may still correct his
  // answer.
  expect(answered.content.reviews[0].remarks).toMatchObject([
    { current: { value: "24,6 В" }, canReply: true },
  ]);
  const report = {
    engineerReport: "Отрегулировал клапан, давление в норме.",
    engineerHours: 4,
    equipmentHoursAtWork: 1950,
  };
  // Has to come before the queue is read, which lists only remarks that the dispatcher can decide
  // on at that moment.
  await engineer(`${path}/complete`, { body: report });

  const { equipment } = (await dispatcher(path)).content;
  const machine = (await dispatcher(`/equipment/${equipment.id}`)).content;
  // The hours from the report must reach both the request and the machine's own record.
  expect([equipment.engineHours, machine.engineHours]).toEqual([1950, 1950]);

  const queue = await dispatcher("/requests/acceptance-review/queue");
  expect(queue.content).toMatchObject([{ key, hasMeasurement: true }]);
  const decisions = [{ key, status: "CONFIRMED" }];
  await dispatcher(`${reviews}/${review?.id}/decision`, { method: "PATCH", body: { decisions } });
  // A confirmed remark is closed and leaves the queue.
  expect((await dispatcher("/requests/acceptance-review/queue")).content).toEqual([]);

  const lines = [{ name: "Клапан", quantity: 1, unitPrice: 4200.5 }];
  const priced = await dispatcher(`${path}/pricing`, {
    method: "PATCH",
    body: { laborRate: 3000, parts: lines },
  });
  expect(fits(requestDetailSchema, priced.content)).toMatchObject({ laborRate: 3000, parts: lines });
  // Sends the updatedAt that pricing has just returned, the newest one known here.
  const headers = { "If-Match": priced.content.updatedAt };
  expect((await dispatcher(`${path}/close`, { method: "POST", headers })).content.act).toBeTruthy();
});
