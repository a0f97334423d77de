/*
 * Runs the session service from its start to a sign-out against a fake server, with clock, storage
 * and phone under the tests' control. The answers table decides what a path returns, and startWith
 * saves a token and a profile before it starts a service on them. The checks compare the current
 * state, the saved profile and the query cache, which must agree on who is signed in. Modules are
 * reset before each test, so those that hold state are imported later, inside the tests; a static
 * import would give another copy than the one the service uses.
 */
import { QueryClient } from "@tanstack/react-query";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { SessionUser } from "@/model/account/sessionUser";

const anna = {
  id: "1",
  email: "anna@example.ru",
  fullName: "Анна Белова",
  role: "DISPATCHER",
  companyMode: "FLEET_OWNER",
  mustChangePassword: false,
} satisfies SessionUser;

/** What the server answers to a path: a record, a status, or nothing at all (no network). */
let answers: Record<string, unknown>;
let queries: QueryClient;

beforeEach(() => {
  // The clock stands at midnight UTC on 23 December 2026 and moves only when a test advances it or
  // waits with vi.waitFor.
  vi.useFakeTimers({ now: Date.UTC(2026, 11, 23) });
  vi.resetModules();
  answers = {
    "/auth/refresh": { accessToken: "a", refreshToken: "r2" },
    "/auth/login": { accessToken: "a", refreshToken: "r2", user: anna },
    "/auth/me": anna,
  };
  vi.stubGlobal("fetch", async (url: string) => {
    const answer = answers[new URL(url).pathname.replace("/api/v1", "")];
    // A path missing from the table rejects as fetch does without a network, so an empty table
    // means offline.
    if (answer === undefined) throw new TypeError("Failed to fetch");
    return typeof answer === "number" ? new Response("", { status: answer }) : Response.json(answer);
  });
  queries = new QueryClient();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Both secrets are written before the service starts, since it reads them then. A null token
 * stands for a phone on which no sign-in is left.
 */
async function startWith(saved: unknown, token: string | null = "r1") {
  const { writeSecret } = await import("@/device/secrets");
  await writeSecret("kalvor.refresh", token);
  await writeSecret("kalvor.user", saved ? JSON.stringify(saved) : null);
  const { SessionService } = await import("./sessionService");
  const session = new SessionService(queries);
  session.start();
  // Lets the pending promises and zero-delay timers of the start run, without moving the clock on.
  await vi.advanceTimersByTimeAsync(0);
  return session;
}
const savedProfile = async () => {
  const { readSecret } = await import("@/device/secrets");
  // The text "null" parses to null, so a profile that was removed compares as null.
  return JSON.parse((await readSecret("kalvor.user")) ?? "null");
};

test("without a network the saved user is there at once and stays", async () => {
  answers = {};
  const session = await startWith(anna);
  expect(session.current()).toMatchObject({ user: anna, ready: true, accountEpoch: 0 });
});

test.each([
  ["with the lists that the phone keeps", 0, ["KV-1"]],
  ["and no longer waits for lists that the phone is slow to read", 5000, undefined],
])("the saved user is shown %s", async (_, readMs, lists) => {
  answers = {};
  const { disk } = await import("@/device/disk");
  const { documentFile } = await import("@/device/files");
  const query = {
    queryKey: ["requests"],
    queryHash: '["requests"]',
    state: { status: "success", data: ["KV-1"] },
  };
  // The timestamp comes from the fake clock, so the copy is as old as the test itself.
  const copy = { buster: "1", timestamp: Date.now(), clientState: { mutations: [], queries: [query] } };
  await disk.writeText(documentFile("query-cache.json"), JSON.stringify(copy));
  // Kept before the spy takes its place, or the slow version would call itself.
  const read = disk.readText;
  vi.spyOn(disk, "readText").mockImplementation(async (uri) => {
    if (readMs) await new Promise((resolve) => setTimeout(resolve, readMs));
    return read(uri);
  });
  const session = await startWith(anna);
  // For the slow case this is 2500 ms of a 5000 ms read: the user must be shown already, while the
  // lists are still missing.
  await vi.advanceTimersByTimeAsync(readMs / 2);
  expect(session.current()).toMatchObject({ user: anna, ready: true });
  expect(queries.getQueryData(["requests"])).toEqual(lists);
});

test("a sign-in that a call finds ended while the lists are read shows nobody", async () => {
  answers = { "/auth/refresh": 401, "/notifications": 401 };
  const { disk } = await import("@/device/disk");
  // This read never ends, so the start is still waiting for the lists when the call below fails.
  vi.spyOn(disk, "readText").mockImplementation(() => new Promise(() => {}));
  const session = await startWith(anna);
  const shown = vi.fn();
  session.subscribe(() => shown(session.current().user));
  const { api } = await import("./api");
  // The call gets a 401 and the renewal of the token gets one too, which ends the sign-in.
  await expect(api("/notifications")).rejects.toMatchObject({ status: 401 });
  // Long enough for the start to give up its wait for the lists; it must not show the saved user
  // then.
  await vi.advanceTimersByTimeAsync(5000);
  expect(session.current()).toMatchObject({ user: null, ready: true });
  expect(shown).not.toHaveBeenCalledWith(anna);
});

test("the company's new time zone reaches open screens, and the next start", async () => {
  const session = await startWith(anna);
  session.changeTimeZone("Asia/Omsk");
  expect(session.current()).toMatchObject({ accountEpoch: 0, timeZoneEpoch: 1 });
  // The profile is saved asynchronously, after the state has changed.
  await vi.advanceTimersByTimeAsync(0);
  expect(await savedProfile()).toMatchObject({ id: "1", companyTimeZone: "Asia/Omsk" });
});

// The last two columns are the name expected afterwards, undefined when signed out, and the
// accountEpoch, which rises only when open screens belong to another account.
test.each<[string, Record<string, unknown>, string | undefined, number]>([
  ["the same account", { "/auth/me": { ...anna, fullName: "Анна Чернова" } }, "Анна Чернова", 0],
  ["another branch", { "/auth/me": { ...anna, fleetBranchName: "Север" } }, "Анна Белова", 1],
  ["a failing server", { "/auth/me": 500 }, "Анна Белова", 0],
  ["a refused profile", { "/auth/me": 401, "/auth/refresh": 401 }, undefined, 0],
  ["a refused sign-in", { "/auth/refresh": 401 }, undefined, 0],
])("behind the saved profile the server tells of %s", async (_case, answered, fullName, accountEpoch) => {
  answers = { ...answers, ...answered };
  queries.setQueryData(["requests"], "old");
  const session = await startWith(anna);
  expect(session.current()).toMatchObject({ ready: true, accountEpoch });
  expect(session.current().user?.fullName).toBe(fullName);
  expect((await savedProfile())?.fullName).toBe(fullName);
  // Lists outlive the start only where the same account stays: another branch raises the epoch to
  // 1 and empties them, and so does a sign-out.
  expect(queries.getQueryData(["requests"])).toBe(accountEpoch === 0 && fullName ? "old" : undefined);
});

test.each([
  ["a user", false, 1],
  ["a demo visitor", true, 0],
])("the phone looks for news of %s until the sign-out", async (_, demo, tasks) => {
  answers["/auth/me"] = { ...anna, demo };
  const session = await startWith(anna);
  await import("./notifyTask");
  // Loaded after the reset, this is the same set that the service's background task uses.
  const { started } = await import("@/device/backgroundTask.memory");
  await session.signIn(anna.email, "karier-2026");
  await vi.advanceTimersByTimeAsync(0);
  expect(started.size).toBe(tasks);
  await session.signOut();
  expect(started.size).toBe(0);
});

// In the second case a saved profile without a token is what tells of the ended sign-in. A demo
// has no e-mail worth telling, so it is empty.
test.each<[string, Partial<SessionUser>, string | null, string]>([
  ["at a start", {}, "r1", anna.email],
  ["while no screen was open", {}, null, anna.email],
  ["of a demo", { demo: true }, "r1", ""],
])("a sign-in that the server has ended %s is told of with its e-mail", async (_, more, token, email) => {
  answers = { "/auth/refresh": 401 };
  const session = await startWith({ ...anna, ...more }, token);
  expect(session.current()).toMatchObject({ user: null, ended: { email } });
});

test("so is one that a call finds ended, but not one that its user ends", async () => {
  const session = await startWith(null, null);
  expect(session.current().ended).toBeNull();
  const { api } = await import("./api");
  // The same sign-in is left in two ways: by a call that the server refuses, and by the user's own
  // sign-out.
  for (const leave of [() => api("/notifications").catch(() => {}), session.signOut]) {
    Object.assign(answers, { "/auth/refresh": 200, "/notifications": 401 });
    await session.signIn(anna.email, "secret");
    // Refused only after the sign-in, so that the 401 of the call can't be mended by a renewal.
    answers["/auth/refresh"] = 401;
    await leave();
    const isOwn = leave === session.signOut;
    expect(session.current()).toMatchObject({ user: null, ended: isOwn ? null : { email: anna.email } });
  }
});

test("a sign-in that the server refused is not asked for again at the next start", async () => {
  answers = { "/auth/refresh": 401 };
  await startWith(anna);
  await vi.advanceTimersByTimeAsync(0);
  const { readSecret } = await import("@/device/secrets");
  expect(await readSecret("kalvor.refresh")).toBeNull();
});

// None of these answers is the platform's own refusal: the first is no profile, the second a
// status from elsewhere, the third holds no tokens.
test.each([
  ["a server under repair", { "/auth/me": { status: "maintenance" } }],
  ["a hotspot", { "/auth/refresh": 403 }],
  ["nobody", { "/auth/refresh": { accessToken: null, refreshToken: null } }],
])("what %s says in the platform's place signs nobody out", async (_, answered) => {
  answers = { ...answers, ...answered };
  // The saved name differs from the server's "Анна Белова", so the check below proves that the
  // saved profile stayed.
  const session = await startWith({ ...anna, fullName: "Анна" });
  expect(session.current().user?.fullName).toBe("Анна");
  expect(await savedProfile()).toMatchObject({ id: "1" });
});

test("after a sign-in that ended while the app was closed, the next user gets no news of the last one", async () => {
  const { phone } = await import("@/device/notifications.memory");
  const { fitted } = await import("@/device/rustorePush.memory");
  // The phone's token belongs to the last user until deleteToken is through, three seconds after
  // it is called.
  let token = "Борис";
  fitted.module = {
    isConfigured: () => true,
    isAvailable: async () => true,
    getToken: async () => token,
    // The push service takes its time.
    deleteToken: async () => {
      await new Promise((resolve) => setTimeout(resolve, 3000));
      token = "Анна";
    },
    shownIds: () => [],
    clearShown: () => {},
    addListener: () => ({ remove() {} }),
  };
  const registered = vi.fn();
  const usual = fetch;
  vi.stubGlobal("fetch", async (url: string, request: RequestInit) => {
    // Other paths go on to the usual stub; only the tokens given to the server are recorded.
    if (!url.endsWith("/push-token")) return usual(url, request);
    registered(JSON.parse(String(request.body)).token);
    return new Response(null, { status: 204 });
  });
  phone.shown = [{ title: "Новая заявка", body: "Борису", data: {} }];
  // A profile without a token: the last user's sign-in ended while the app was closed.
  const session = await startWith({ ...anna, id: "2" }, null);
  await session.signIn(anna.email, "karier-2026");
  expect(phone.shown).toEqual([]);
  // Past the three seconds of the deletion. A registration that did not wait for it would have
  // sent "Борис".
  await vi.advanceTimersByTimeAsync(5000);
  expect(registered.mock.calls).toEqual([["Анна"]]);
});

test("nobody is signed in without a token, whatever profile is saved", async () => {
  const session = await startWith(anna, null);
  expect(session.current()).toMatchObject({ user: null, ready: true });
});

test("a sign-in that the background restore is too slow for stays", async () => {
  let answerLate = () => {};
  answers["/auth/refresh"] = undefined;
  const usual = fetch;
  vi.stubGlobal("fetch", async (url: string, request: RequestInit) => {
    if (!url.endsWith("/auth/refresh")) return usual(url, request);
    await new Promise<void>((resolve) => {
      // Holds the renewal of the last user's token open until the test lets its refusal through.
      answerLate = resolve;
    });
    return new Response("", { status: 401 });
  });
  const session = await startWith({ ...anna, id: "2", fullName: "Борис" });
  await session.signIn("anna@example.ru", "secret");
  // The 401 concerns the old token, so it must not end the sign-in made meanwhile.
  answerLate();
  await vi.advanceTimersByTimeAsync(0);
  expect(session.current().user?.fullName).toBe("Анна Белова");
  expect((await savedProfile()).id).toBe("1");
});

test("a slow sign-in and a reloaded branch show nothing once somebody else is signed in, or nobody", async () => {
  const session = await startWith(null, null);
  const usual = fetch;
  const late: (() => void)[] = [];
  let isSlow = true;
  vi.stubGlobal("fetch", async (url: string, request: RequestInit) => {
    const answer = await usual(url, request);
    // The answer is made before the wait, so it still describes the earlier user when it is let
    // go, even though the table has changed by then.
    if (isSlow && url.endsWith("/auth/me")) await new Promise<void>((resolve) => late.push(resolve));
    return answer;
  });
  const first = session.signIn("anna@example.ru", "secret");
  await vi.waitFor(() => expect(late).toHaveLength(1));
  isSlow = false;
  const demo = { ...anna, id: "2", fullName: "Демо" };
  Object.assign(answers, {
    "/auth/demo": { accessToken: "d", refreshToken: "d1", user: demo },
    "/auth/me": demo,
  });
  await session.signInDemo();
  // The first sign-in gets its profile only now, with the demo user signed in, and must not
  // replace him.
  late[0]?.();
  await first;
  expect(session.current().user?.fullName).toBe("Демо");

  isSlow = true;
  const reload = session.reloadBranch();
  await vi.waitFor(() => expect(late).toHaveLength(2));
  await session.signOut();
  // The reloaded profile arrives after the sign-out; it must be neither shown nor saved.
  late[1]?.();
  await reload;
  expect([session.current().user, await savedProfile()]).toEqual([null, null]);
});

test("a cover of another branch ends on time, without a network", async () => {
  answers["/auth/me"] = {
    ...anna,
    fleetBranchName: "Юг",
    fleetHomeBranchName: "Север",
    fleetCoverBranchName: "Юг",
    fleetCoverEndsAt: "2026-12-23T01:00:00Z",
  };
  // A token without a saved profile, so the user and the end of the cover come from the server.
  const session = await startWith(null);
  answers = {};
  // One hour from midnight reaches 01:00 UTC, exactly the end of the cover. The table is empty by
  // now, so the home branch must come from what the service already knows.
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(session.current()).toMatchObject({ accountEpoch: 1, user: { fleetBranchName: "Север" } });
  expect(session.current().user).not.toHaveProperty("fleetCoverEndsAt");
});
