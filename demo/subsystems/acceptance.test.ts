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

  const form = new FormData();
  form.append("returnReason", "Давление ниже нормы");
  const remark = { key: "visit:1", note: "Измерьте ещё раз", visitEvidence: "MEASUREMENT", photoIndex: 0 };
  form.append("remarks", JSON.stringify([remark]));
  form.append("files", new File(["jpeg"], "remark-1.jpg", { type: "image/jpeg" }));
  const returned: AcceptanceReviewList = (await dispatcher(reviews, { body: form })).content;
  const [review] = returned.reviews;
  expect(review?.remarks).toMatchObject([{ value: "180 бар", canReply: false, canDecide: false }]);
  expect(review?.remarks[0]?.photoId).toBeTruthy();

  const reply = new FormData();
  for (const [name, text] of Object.entries({
    key: "visit:1",
    note: "Поджал",
    visitMeasurement: "210 бар",
  })) {
    reply.append(name, text);
  }
  const answered = await engineer(`${reviews}/${review?.id}/reply`, { method: "PATCH", body: reply });
  expect(answered.content.reviews[0].remarks).toMatchObject([
    { current: { value: "210 бар" }, canReply: true },
  ]);
  const report = { engineerReport: "Отрегулировал клапан, давление в норме.", engineerHours: 4 };
  await engineer(`${path}/complete`, { body: report });

  const queue = await dispatcher("/requests/acceptance-review/queue");
  expect(queue.content).toMatchObject([{ key: "visit:1", hasMeasurement: true }]);
  const decisions = [{ key: "visit:1", status: "CONFIRMED" }];
  await dispatcher(`${reviews}/${review?.id}/decision`, { method: "PATCH", body: { decisions } });
  expect((await dispatcher("/requests/acceptance-review/queue")).content).toEqual([]);

  const lines = [{ name: "Клапан", quantity: 1, unitPrice: 4200.5 }];
  const priced = await dispatcher(`${path}/pricing`, {
    method: "PATCH",
    body: { laborRate: 3000, parts: lines },
  });
  expect(fits(requestDetailSchema, priced.content)).toMatchObject({ laborRate: 3000, parts: lines });
  const headers = { "If-Match": priced.content.updatedAt };
  expect((await dispatcher(`${path}/close`, { method: "POST", headers })).content.act).toBeTruthy();
});
