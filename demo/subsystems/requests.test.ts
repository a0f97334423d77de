/*
 * Plays whole request scenarios through the demo's routes, with calls signed in as an engineer or
 * a dispatcher, and checks the answers by content, error code or schema. Each test finds its
 * request by status through `requestOf` and builds the later paths from that id, so it leans on
 * the sample data holding a request in that status. Steps inside a test build on each other and
 * are awaited in turn. Two tests also read the demo's log, which shows what was carried out and by
 * whom.
 */
import { expect, test } from "vitest";
import { requestDetailSchema } from "@/model/requests/requestDetail";
import type { RequestListPage } from "@/model/requests/requestList";
import { ARRIVAL_SIDES } from "@/model/requests/requestPhotos";
import { fits, freshDemo, type UserCalls } from "../freshDemo";

const demo = freshDemo();
const ORLOV = "engineer@service.example.com";
const DISPATCHER = "dispatcher@service.example.com";

/**
 * Takes the first request of the list in that status. With an empty list the `!` hides an
 * undefined, and callers that destructure `id` fail right there.
 */
async function requestOf(call: UserCalls, status: string) {
  const { content } = await call(`/requests?status=${status}`);
  return (content as RequestListPage).items[0]!;
}

function photo(kind = "WORK", more: Record<string, string> = {}): FormData {
  const form = new FormData();
  form.append("file", new File(["jpeg"], "photo.jpg", { type: "image/jpeg" }));
  // `more` is spread last, so it can add fields such as `light` or replace `takenAt`. Form fields
  // travel as text, hence "1" and not true.
  for (const [name, value] of Object.entries({ takenAt: new Date().toISOString(), kind, ...more })) {
    form.append(name, value);
  }
  return form;
}

test("a request goes from the engineer's phone to the act", async () => {
  const orlov = await demo.signIn(ORLOV);
  const dispatcher = await demo.signIn(DISPATCHER);
  const { id } = await requestOf(orlov, "ASSIGNED");
  const path = `/requests/${id}`;
  const report = { engineerReport: "Заменил уплотнения штока, течи нет.", engineerHours: 2 };

  // Without a body the method has to be named; the calls below that carry a body go out as POST
  // without it.
  await orlov(`${path}/accept`, { method: "POST" });
  await orlov(`${path}/arrive`, { method: "POST" });
  // The same report is refused before the arrival photos and accepted after them, so this call
  // must stay ahead of the loop.
  const early = await orlov(`${path}/complete`, { body: report });
  expect(early.content.error.details.failed).toHaveLength(2);
  // The photos go one after another, which keeps their order in the log fixed.
  for (const side of ARRIVAL_SIDES) await orlov(`${path}/photos`, { body: photo(side) });
  const parts = [{ name: "Манжета", quantity: 2 }];
  const done = await orlov(`${path}/complete`, { body: { ...report, parts } });
  fits(requestDetailSchema, done.content);

  const { availableTransitions } = (await dispatcher(path)).content;
  expect(availableTransitions).toEqual(["CLOSE", "RETURN"]);
  await dispatcher(`${path}/close`, { body: {} });
  expect(fits(requestDetailSchema, (await dispatcher(path)).content)).toMatchObject({ status: "CLOSED" });
  // The last path segment names the step. The refused early completion and the dispatcher's reads
  // leave no entry, so "complete" stands here once although it was called twice.
  expect(
    demo
      .log()
      .filter(({ what }) => what.includes(id))
      .map(({ who, what }) => [who, what.split("/").at(-1)]),
  ).toEqual([
    [ORLOV, "accept"],
    [ORLOV, "arrive"],
    ...ARRIVAL_SIDES.map(() => [ORLOV, "photos"]),
    [ORLOV, "complete"],
    [DISPATCHER, "close"],
  ]);
});

test("a light photo that arrives twice is kept once and replaced by the full one", async () => {
  const call = await demo.signIn(ORLOV);
  const { id } = await requestOf(call, "ON_OBJECT");
  // Both uploads carry this key. The second differs in its fields, having no `light`, and still
  // gets the first answer back.
  const headers = { "Idempotency-Key": "local-1-abcdef" };
  const first = await call(`/requests/${id}/photos`, { body: photo("WORK", { light: "1" }), headers });
  const again = await call(`/requests/${id}/photos`, { body: photo(), headers });
  expect(again.content).toEqual(first.content);
  // The replacement goes by PUT to the id of the first photo and sends the file alone, without
  // kind or time.
  const full = new FormData();
  full.append("file", new File(["full size"], "photo.jpg", { type: "image/jpeg" }));
  await call(`/requests/${id}/photos/${first.content.id}`, { method: "PUT", body: full });
  const { photos } = (await call(`/requests/${id}`)).content;
  // An array in `toMatchObject` must match in length too, so this proves a single photo. "full
  // size" is 9 bytes where "jpeg" was 4, so the size shows that the content was replaced.
  expect(photos).toMatchObject([{ light: false, sizeBytes: 9 }]);
  // Three uploads were sent but two are logged: the repeat under the same key changed nothing.
  expect(demo.log().filter(({ what }) => what.includes("photos"))).toHaveLength(2);
});

test("an addition is made once and signed once", async () => {
  const call = await demo.signIn(ORLOV);
  const { id } = await requestOf(call, "ON_OBJECT");
  const signedAt = new Date().toISOString();
  const answer = {
    agree: true,
    signerName: "Лобанов Пётр",
    signerPosition: "Мастер",
    path: "M1 1 L2 2",
    signedAt,
  };
  // The engineer leaves the rate null; the dispatcher fills it in below, after the signature.
  const lines = [{ kind: "WORK", name: "Промывка радиатора", hours: 1, rate: null }];
  // `key` is what makes the second post a repeat of the first. The id from the second answer is
  // the one signed and priced below.
  const addition = { key: "d0000000-1-abcdef", reason: "Забит радиатор", lines, clientCreatedAt: signedAt };
  await call(`/requests/${id}/additions`, { body: addition });
  const made = await call(`/requests/${id}/additions`, { body: addition });
  expect((await call(`/additions/${made.content.id}/sign`, { body: answer })).status).toBe(200);
  expect((await call(`/additions/${made.content.id}/sign`, { body: answer })).code).toBe(
    "INVALID_TRANSITION",
  );
  const dispatcher = await demo.signIn(DISPATCHER);
  // A price line holds nothing but a rate, so it can refer to the addition's line by position
  // alone.
  const price = (rate: number) =>
    dispatcher(`/additions/${made.content.id}/prices`, { body: { lines: [{ rate }] } });
  // One hour at 2500 gives 3050, that is 550 or 22 percent above the bare sum. Prices are taken
  // once: the next call is refused even with another rate.
  expect((await price(2500)).content.total).toBe(3050);
  expect((await price(3000)).code).toBe("INVALID_TRANSITION");
  const { additions } = fits(requestDetailSchema, (await call(`/requests/${id}`)).content);
  expect(additions.map(({ status }) => status)).toEqual(["PENDING", "APPROVED"]);
});

test("steps are refused for the platform's reasons", async () => {
  const orlov = await demo.signIn(ORLOV);
  const dispatcher = await demo.signIn(DISPATCHER);
  const { id } = await requestOf(orlov, "ASSIGNED");
  const path = `/requests/${id}`;
  // Returns just the error code of a step. POST is named because most of these steps have no body.
  const refusal = async (call: typeof orlov, step: string, body?: unknown, ifMatch = "") =>
    (await call(`${path}/${step}`, { method: "POST", body, headers: { "If-Match": ifMatch } })).code;

  // The refusals up to the reassignment leave the request ASSIGNED to the first engineer, so each
  // one meets the same starting state.
  expect(await refusal(orlov, "arrive")).toBe("INVALID_TRANSITION");
  // Accepting is open from ASSIGNED, so the old stamp in If-Match is the sole reason for this
  // refusal.
  expect(await refusal(orlov, "accept", undefined, "2020-01-01T00:00:00.000Z")).toBe("STALE_VERSION");
  expect(await refusal(orlov, "decline", { declineReason: "Не могу" })).toBe("VALIDATION_ERROR");
  expect(await refusal(dispatcher, "accept")).toBe("FORBIDDEN");
  expect((await dispatcher("/nowhere")).code).toBe("NOT_FOUND");

  const zuev = (await dispatcher("/users?role=ENGINEER")).content.find(
    (user: { email: string }) => user.email === "engineer2@service.example.com",
  );
  await dispatcher(`${path}/assign`, { body: { engineerId: zuev.id } });
  // After the reassignment the former engineer can't read the request at all, yet a step on it
  // names the real reason. Reading and stepping look the request up by different rules.
  expect((await orlov(path)).code).toBe("NOT_FOUND");
  expect(await refusal(orlov, "accept")).toBe("NOT_ASSIGNEE");
});

test("a completion made against an older report meets the present one", async () => {
  const call = await demo.signIn(ORLOV);
  const { id } = await requestOf(call, "ON_OBJECT");
  // The basis is the report as the engineer's side knew it when the completion was written, here
  // still empty.
  const reportBasis = { engineerReport: null, engineerHours: null, equipmentHoursAtWork: null };
  const report = { engineerReport: "Заменил уплотнения штока, течи нет.", engineerHours: 2, reportBasis };
  // Has to be set before the completion is sent. The `*` stands in for the request's id, and the
  // refusal then carries the present report for comparison.
  demo.fault({ path: "/requests/*/complete", stale: true });
  const { content } = await call(`/requests/${id}/complete`, { body: report });
  expect(content.error).toMatchObject({
    code: "STALE_VERSION",
    details: { currentReport: { engineerHours: null } },
  });
});
