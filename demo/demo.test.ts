/*
 * Runs the demo server through its HTTP calls, from sign-in to answer. The first test reads the
 * main pages as each ordinary sample user and holds them against the app's schemas, the second
 * looks up requests with seldom-seen content, and the third orders faults and counts them off.
 */
import { expect, test, vi } from "vitest";
import { requestDetailSchema } from "@/model/requests/requestDetail";
import { requestListPageSchema } from "@/model/requests/requestList";
import { fits, freshDemo } from "./freshDemo";
import { RARE_BLOCKS } from "./rareBlocks";
import { COMPANIES } from "./subsystems/companies";
import { people } from "./subsystems/users";

/**
 * Has to run at the top level, since it registers the beforeEach that gives every test a new
 * server.
 */
const demo = freshDemo();

// These ids are read while tests are collected, and the server builds its world later, so sample
// ids must come out the same each time.
test.each(people().filter(({ demo, mustChangePassword }) => !demo && !mustChangePassword))(
  "$email reads what the home and the cards show",
  async ({ email, id, company }) => {
    const call = await demo.signIn(email);
    expect((await call("/auth/me")).content).toMatchObject({ id, companyMode: COMPANIES[company].mode });
    const page = await call("/requests?status=ASSIGNED&status=IN_PROGRESS&status=CLOSED&pageSize=100");
    const { items } = fits(requestListPageSchema, page.content);
    for (const request of items.slice(0, 20)) {
      fits(requestDetailSchema, (await call(`/requests/${request.id}`)).content);
    }
    for (const path of ["/company", "/users", "/equipment", "/notifications", "/intakes", "/auth/sessions"]) {
      expect((await call(path)).status, path).toBe(200);
    }
  },
);

test("the requests that show what few do are there", async () => {
  // Signs in as the user named in the block, takes the first request that the title finds, and
  // joins its card with its payment; on equal names the payment wins.
  const found = async ([, email, title]: (typeof RARE_BLOCKS)[number]) => {
    const call = await demo.signIn(email);
    const [item] = (await call(`/requests?search=${encodeURIComponent(title)}`)).content.items;
    const path = `/requests/${item?.id}`;
    return { ...(await call(path)).content, ...(await call(`${path}/payment`)).content };
  };
  // The names go by position, so the order of RARE_BLOCKS matters, here and for index 3 below.
  const [rated, guarded, refunded, corrected] = await Promise.all(RARE_BLOCKS.map(found));
  expect(rated.customerRating.score).toBe(5);
  expect(guarded.passReceived.number).toBe("418");
  expect(refunded.payment.invoice.refund.amount).toBeGreaterThan(0);
  const call = await demo.signIn(RARE_BLOCKS[3]![1]);
  // The first seven characters of an ISO time are its month: "2026-03-02T09:00:00.000Z" gives
  // "2026-03".
  const register = await call(`/deal-register?month=${corrected.completedAt.slice(0, 7)}`);
  const { documents } = register.content.items.find(({ id }: { id: string }) => id === corrected.id);
  expect(documents[0]).toMatchObject({ handoff: "CHANGED", actComparison: { current: { total: 18_900 } } });
});

test("faults come as ordered and as often as ordered", async () => {
  const call = await demo.signIn("engineer@service.example.com");
  const [{ id }] = (await call("/requests?status=ASSIGNED")).content.items;
  const accept = () => call(`/requests/${id}/accept`, { method: "POST" });
  // Faults that fit the same call are used up in the order they were added: two calls get 503, the
  // third and fourth lose the connection, and the fifth meets no fault.
  demo.fault({ method: "POST", path: "/requests/*/accept", status: 503, times: 2 });
  demo.fault({ path: `/requests/${id}/accept`, lostRequest: true });
  demo.fault({ path: `/requests/${id}/accept`, lostAnswer: true });
  expect([(await accept()).status, (await accept()).status]).toEqual([503, 503]);
  await expect(accept()).rejects.toThrow("fetch failed");
  await expect(accept()).rejects.toThrow("fetch failed");
  // The fourth call was carried out and lost only its answer, so the request is already accepted
  // by now.
  expect((await accept()).code).toBe("INVALID_TRANSITION");

  vi.useFakeTimers();
  demo.fault({ path: "/auth/me", delayMs: 40_000 });
  const slow = call("/auth/me");
  // The async form lets pending promises run, which the call needs to reach its timer at all.
  await vi.advanceTimersByTimeAsync(40_000);
  expect((await slow).status).toBe(200);
  vi.useRealTimers();
});
