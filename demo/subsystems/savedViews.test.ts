/*
 * Saves two views, pins one after the other, deletes the first and checks what is left, also for
 * another user.
 */
import { expect, test } from "vitest";
import { freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a user has views of his own, one of them pinned", async () => {
  const call = await demo.signIn("dispatcher@service.example.com");
  const path = "/requests/saved-views";
  const put = async (body: object) => (await call(path, { method: "PUT", body })).content;
  const late = await put({ name: "Просрочено", query: "overdue=1" });
  const drafts = await put({ name: "Черновики", query: "status=DRAFT&page=2" });
  await put({ viewId: late.id, isDefault: true });
  await put({ viewId: drafts.id, isDefault: true });
  await call(`${path}/${late.id}`, { method: "DELETE" });
  // The view is kept without its page number, and deleting the other one leaves its pin in place.
  expect((await call(path)).content).toEqual([{ ...drafts, query: "status=DRAFT", isDefault: true }]);
  expect((await (await demo.signIn("engineer@service.example.com"))(path)).content).toEqual([]);
});
