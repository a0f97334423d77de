/*
 * Runs the API client and the sign-in against a fake server that stands in for the global `fetch`.
 * Modules are loaded anew before a test, because tokens and the memory of who has answered live in
 * module variables. Anna is then signed in, so a test starts with tokens "a1" and "r1" and an
 * empty list of calls. Tests replace single answers through `meddle`, move a fake clock by hand,
 * and compare the outcome, the calls made and the stored refresh token.
 */
import { QueryClient } from "@tanstack/react-query";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";

/**
 * `fakeServer` passes the login's email as the id, so whoever signs in as "anna" is also the user
 * "anna" of the `user` option.
 */
const profile = (id: string) => ({ id, fullName: id, role: "ENGINEER", companyMode: "SERVICE_CENTER" });

/** A server of one user's tokens: access token "aN" is good until `expire`, refresh token "rN" only once. */
function fakeServer() {
  const server = {
    issued: 0,
    good: "",
    calls: [] as string[],
    /** What happens to a call to this path, in place of the usual answer. */
    meddle: {} as Record<string, (usual: () => Response) => Promise<Response>>,
    // No issued token is called "none", so calls get a 401 until a login or refresh issues the
    // next one.
    expire: () => {
      server.good = "none";
    },
  };
  // Only the latest pair works. Login gives "a1" and "r1"; a refresh with "r1" gives "a2" and
  // "r2", after which "r1" is refused.
  const tokens = (user: string) => {
    server.issued += 1;
    server.good = `a${server.issued}`;
    return Response.json({
      accessToken: server.good,
      refreshToken: `r${server.issued}`,
      user: profile(user),
    });
  };
  // The sign-in paths are answered before the token is looked at. Other paths echo the token they
  // came with, which lets a test see under which one a call finally went out.
  const answer = (path: string, request: RequestInit): Response => {
    const body = JSON.parse(typeof request.body === "string" ? request.body : "{}");
    if (path === "/auth/login") return tokens(body.email);
    if (path === "/auth/logout") return new Response(null, { status: 204 });
    if (path === "/auth/refresh") {
      return body.refreshToken === `r${server.issued}` ? tokens("same") : new Response("", { status: 401 });
    }
    const { Authorization: token } = request.headers as Record<string, string>;
    if (token !== `Bearer ${server.good}`) return new Response("", { status: 401 });
    return Response.json({ id: path, token });
  };
  vi.stubGlobal("fetch", async (url: string, request: RequestInit) => {
    const path = new URL(url).pathname.replace("/api/v1", "");
    // Noted before the answer is made, so that calls that fail or hang are in the list too. The
    // query isn't part of the noted path.
    server.calls.push(path);
    const usual = () => answer(path, request);
    // Looked up at the time of the call, so a test may change an answer while other calls are
    // under way.
    return server.meddle[path] ? server.meddle[path](usual) : usual();
  });
  return server;
}

/**
 * Never settles: only a time limit of the caller can end such a call.
 */
const dead = () => new Promise<Response>(() => {});
/**
 * Rejects the way `fetch` does when there is no connection.
 */
const broken = async (): Promise<Response> => {
  throw new TypeError("Failed to fetch");
};

let server: ReturnType<typeof fakeServer>;
let api: typeof import("./api");
let entry: typeof import("./signIn");

// The order matters: the clock and `fetch` are replaced before the modules load, and the list of
// calls is emptied last, so that Anna's login isn't counted.
beforeEach(async () => {
  vi.useFakeTimers();
  vi.resetModules();
  server = fakeServer();
  api = await import("./api");
  entry = await import("./signIn");
  await entry.login("anna", "secret");
  server.calls = [];
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Imported at the time of use: after `resetModules` a static import would hold another copy of the
 * module than the one the client writes to.
 */
const refreshToken = async () => (await import("@/device/secrets")).readSecret("kalvor.refresh");
/**
 * Turns a call into a plain word: "ok", the error's code, or its name if it has no code. It never
 * rejects, so a call can be left running while the clock is moved.
 */
const outcome = (call: Promise<unknown>) =>
  call.then(
    () => "ok",
    (error: { code?: string; name: string }) => error.code ?? error.name,
  );

test("calls that meet an expired token at once share one refresh and are each repeated once", async () => {
  server.expire();
  // Both go out with "a1" and get a 401. The server takes "r1" only once, so a second refresh
  // would be refused and end the sign-in.
  const answers = await Promise.all([api.api("/one"), api.api("/two")]);
  expect(answers).toEqual([
    { id: "/one", token: "Bearer a2" },
    { id: "/two", token: "Bearer a2" },
  ]);
  expect(server.calls.filter((path) => path === "/auth/refresh")).toHaveLength(1);
  expect(await refreshToken()).toBe("r2");
});

/**
 * The shape in which the platform gives a reason. The code may be something other than a text,
 * since a gateway puts a number there.
 */
const refusal = (code: unknown) => ({ error: { code, message: "Вход завершён" } });

// After the answer come the outcome of the call, the refresh token left on the phone, and how
// often the session was reported lost. The token is given up only for a refusal that can be the
// platform's own: an empty 401, a code in words, or a JSON message. A page, a numeric code, a 503
// or a lost line leaves "r1" for a later try.
test.each([
  ["refused", async () => new Response("", { status: 401 }), "UNAUTHENTICATED", null, 1],
  [
    "refused with a reason",
    async () => Response.json(refusal("USER_INACTIVE"), { status: 403 }),
    "UNAUTHENTICATED",
    null,
    1,
  ],
  ["met by a hotspot", async () => new Response("<html>", { status: 403 }), "OfflineError", "r1", 0],
  [
    "refused in words of the platform's server",
    async () => Response.json({ message: "Unauthorized" }, { status: 401 }),
    "UNAUTHENTICATED",
    null,
    1,
  ],
  ["met by a filter", async () => new Response("<html>", { status: 401 }), "OfflineError", "r1", 0],
  ["met by a gateway", async () => Response.json(refusal(404), { status: 404 }), "OfflineError", "r1", 0],
  [
    "met by a server under repair",
    async () => Response.json({ status: "maintenance" }),
    "OfflineError",
    "r1",
    0,
  ],
  [
    "unanswered for a failing server",
    async () => new Response("", { status: 503 }),
    "SERVICE_UNAVAILABLE",
    "r1",
    0,
  ],
  ["lost on the way", broken, "OfflineError", "r1", 0],
])("a refresh that is %s", async (_case, refreshAnswer, failure, kept, lost) => {
  const sessionLost = vi.fn();
  api.setSessionLostHandler(sessionLost);
  server.expire();
  server.meddle["/auth/refresh"] = refreshAnswer;
  expect(await outcome(api.api("/one"))).toBe(failure);
  expect(await refreshToken()).toBe(kept);
  expect(sessionLost).toHaveBeenCalledTimes(lost);
});

test("a call waits for a dead refresh no longer than for an answer; the refresh goes on", async () => {
  server.expire();
  // Gets its real value once the refresh reaches the server; calling it then lets the held answer
  // go.
  let release = () => {};
  server.meddle["/auth/refresh"] = async (usual) => {
    await new Promise<void>((resolve) => {
      release = resolve;
    });
    return usual();
  };
  const call = outcome(api.api("/one"));
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await call).toBe("NoResponseError");
  release();
  // Moving the clock by nothing still lets waiting promises run, so the released refresh can store
  // "a2" before the next call.
  await vi.advanceTimersByTimeAsync(0);
  expect(await api.api("/two")).toMatchObject({ token: "Bearer a2" });
});

test("a refresh that ends after the next user signed in touches nothing of his", async () => {
  const sessionLost = vi.fn();
  api.setSessionLostHandler(sessionLost);
  for (const late of [
    async (usual: () => Response) => usual(),
    async () => new Response("", { status: 401 }),
  ]) {
    // The second round begins with Boris of the first one signed in; nothing is reset between the
    // two.
    server.expire();
    let release = () => {};
    server.meddle["/auth/refresh"] = async (usual) => {
      await new Promise<void>((resolve) => {
        release = resolve;
      });
      return late(usual);
    };
    const call = outcome(api.api("/one"));
    // Lets the call meet its 401 and start the refresh, which also sets `release`. Signing out
    // earlier would leave nothing to hold.
    await vi.advanceTimersByTimeAsync(0);
    const left = entry.logout();
    // The refresh is still held, so signing out can end only by the clock.
    await vi.advanceTimersByTimeAsync(30_000);
    await left;
    await entry.login("boris", "secret");
    const his = await refreshToken();
    release();
    // `renew` looks at the sign-in again after its wait. If that has changed by then, the call
    // ends as offline, otherwise as unanswered.
    expect(await call).toMatch(/OfflineError|NoResponseError/);
    expect(await refreshToken()).toBe(his);
  }
  expect(sessionLost).not.toHaveBeenCalled();
});

test("what was begun under an earlier sign-in neither goes out under the next one nor ends it", async () => {
  const sessionLost = vi.fn();
  api.setSessionLostHandler(sessionLost);
  // The same user signs in anew while a call of his is answered with a 401.
  server.meddle["/one"] = async (usual) => {
    // The user is the same, so the `user` option alone wouldn't stop the repeat. The number of the
    // sign-in does: `renew` compares it before it asks for a refresh.
    await entry.login("anna", "new password");
    server.expire();
    return usual();
  };
  expect(await outcome(api.api("/one", { user: "anna" }))).toBe("OfflineError");
  expect(server.calls).not.toContain("/auth/refresh");

  // Another user signs in while a call still waits for the token.
  const { forgetTokens, refresh, closeSignIn, saveRefreshToken } = await import("./tokens");
  await forgetTokens();
  // Leaves a refresh token that the server accepts, but no access token, so the next call has to
  // wait for a refresh.
  await saveRefreshToken(`r${server.issued}`);
  server.meddle["/auth/refresh"] = async (usual) => {
    closeSignIn();
    return usual();
  };
  // Started before the call, so that `send` finds it under way and waits. The sign-in is closed
  // during that wait, and the check after it keeps "/two" from going out.
  void refresh();
  expect(await outcome(api.api("/two"))).toBe("OfflineError");
  expect(server.calls).not.toContain("/two");
  expect(sessionLost).not.toHaveBeenCalled();
});

test.each<[string, unknown]>([
  ["nobody", null],
  ["a server under repair", { status: "maintenance" }],
  ["a code sent nowhere", { challenge: {} }],
  ["tokens of nobody", { accessToken: "a", refreshToken: "r", user: null }],
  ["tokens of a user without a role", { accessToken: "a", refreshToken: "r", user: { id: "anna" } }],
])("nobody gets in by an answer that shows %s", async (_case, answer) => {
  // Without this Anna's own tokens would still be there, and the checks for null below would fail
  // whatever the answer did.
  await entry.logout();
  server.meddle["/auth/login"] = async () => Response.json(answer);
  expect(await outcome(entry.login("anna", "secret"))).toBe("OfflineError");
  expect(await outcome(entry.isPasswordOf("anna", "secret"))).toBe("OfflineError");
  expect(await refreshToken()).toBeNull();
  expect((await import("./tokens")).accessToken()).toBeNull();
});

describe("an answer that shows no record", () => {
  const nothing = () => new Response(null, { status: 204 });
  const json = (body: unknown) => () => Response.json(body);
  const press = { method: "POST" };
  // `hasRecord` finds nothing in these. An `error` or a filled `errors` outweighs an id beside it,
  // and in the last one `items` is empty while `data` is no list.
  const ANSWERS: [string, () => Response][] = [
    ["204", nothing],
    ["null", json(null)],
    ["[]", json([])],
    ["a message", json({ status: "maintenance" })],
    ["a record beside an error", json({ id: "1", error: "Доступ закрыт" })],
    ["a list of errors", json({ errors: [{ id: "1", message: "Доступ закрыт" }] })],
    ["a wrapped message", json({ data: { message: "Ведутся работы" }, items: [] })],
  ];
  const gives = (path: string, answer: () => Response) => {
    server.meddle[path] = async () => answer();
  };
  // The call is started first and the clock moved after it. One second is more than the 500 ms for
  // which an empty list may wait for a record from another call.
  const tried = async (call: Promise<unknown>) => {
    const result = outcome(call);
    await vi.advanceTimersByTimeAsync(1000);
    return result;
  };

  test.each(ANSWERS)("counts only if the platform answers as well: %s", async (name, answer) => {
    gives("/any", answer);
    const calls = {
      read: () => api.api("/any"),
      work: () => api.workApi("/any", press),
      file: () => api.api("/any", { form: new FormData() }),
      press: () => api.api("/any", press),
    };
    for (const isPlatform of [false, true]) {
      // Without the platform the same stranger answers "/auth/me" as well, so nobody confirms the
      // user.
      gives("/auth/me", isPlatform ? json(profile("anna")) : answer);
      for (const [kind, call] of Object.entries(calls)) {
        // The record is read after a press.
        const isBelieved = isPlatform || (kind === "press" && ["204", "null"].includes(name));
        // The kind stands on both sides only so that a mismatch names the call it belongs to.
        expect([kind, await tried(call())]).toEqual([kind, isBelieved ? "ok" : "OfflineError"]);
      }
    }
  });

  test("is asked for again when the platform has come back only since", async () => {
    gives("/any", json(null));
    const calls = { read: () => api.api("/any"), work: () => api.workApi("/any", press) };
    for (const call of Object.values(calls)) {
      const results: string[] = [];
      // First nobody confirms the user, and the platform counts as away. Then it confirms him 100
      // ms after the call began, too late to vouch for an answer that came before. The third call
      // begins after the return and counts.
      for (const me of [json(null), json(profile("anna")), json(profile("anna"))]) {
        server.meddle["/auth/me"] = async () => {
          // The fake clock stands still by itself. Without this pause the return would bear the
          // same time as the start of the call, and the second try would pass.
          await new Promise((resolve) => setTimeout(resolve, 100));
          return me();
        };
        results.push(await tried(call()));
      }
      expect(results).toEqual(["OfflineError", "OfflineError", "ok"]);
    }
  });

  test("needs nobody's word beside a record that comes meanwhile, or while it changes nothing", async () => {
    gives("/section", json([]));
    gives("/card", json({ id: "r1" }));
    gives("/auth/me", json(profile("anna")));
    // `splice` empties the list as well, so a count covers only what was called since the last
    // one.
    const asked = () => server.calls.splice(0).filter((path) => path === "/auth/me").length;
    // Kept aside, because the replacement under the same path would otherwise call itself.
    const card = server.meddle["/card"]!;
    server.meddle["/card"] = async (usual) => {
      // Shorter than the 500 ms that the empty section waits, so the card's record arrives in time
      // to speak for it.
      await new Promise((resolve) => setTimeout(resolve, 100));
      return card(usual);
    };

    // The section answers first.
    await Promise.all([tried(api.api("/section")), api.api("/card")]);
    expect(asked()).toBe(0);
    // An empty list equal to the one already known changes nothing, so it passes unasked. Without
    // `known`, and with no other call under way, the platform is asked once.
    expect([await outcome(api.api("/section", { known: [] })), asked()]).toEqual(["ok", 0]);
    // Whoever answers now may not be the one who gave the card.
    expect([await outcome(api.api("/section")), asked()]).toEqual(["ok", 1]);
  });
});

// The last two columns are the outcomes with the platform confirming the user and with the same
// answer at "/auth/me" too. A refusal without a reason depends on that; a reason in the platform's
// words and the 429 stand either way.
test.each<[string, Response, string, string]>([
  ["a page", new Response("<html>", { status: 403 }), "VALIDATION_ERROR", "OfflineError"],
  ["nothing", new Response("", { status: 404 }), "VALIDATION_ERROR", "OfflineError"],
  ["the platform's reason", Response.json(refusal("FORBIDDEN"), { status: 403 }), "FORBIDDEN", "FORBIDDEN"],
  ["a page that is in a hurry", new Response("", { status: 429 }), "VALIDATION_ERROR", "VALIDATION_ERROR"],
])("a refusal by %s counts if the platform answers or has given it", async (_, answer, there, away) => {
  // The body of a response can be read only once, hence a fresh copy for a call.
  server.meddle["/one"] = async () => answer.clone();
  server.meddle["/auth/me"] = async () => Response.json(profile("anna"));
  expect(await outcome(api.api("/one", { method: "POST" }))).toBe(there);
  server.meddle["/auth/me"] = async () => answer.clone();
  expect(await outcome(api.api("/one", { method: "POST" }))).toBe(away);
});

const page = (status: number) => async () => new Response("<html>", { status });
const maintenance = async () => Response.json({ status: "maintenance" });
const blocked = async () => Response.json(refusal("COMPANY_BLOCKED"), { status: 403 });

// `later` lists what the second photo sends. After an answer from a stranger, or a refusal by the
// platform, it asks "/auth/me" first and stays on the phone if that fails. After a 502 or a lost
// line there was no such answer, and the photo itself is tried.
test.each<[string, photo: () => Promise<Response>, me: () => Promise<Response>, later: string[]]>([
  ["a filter's page", page(200), page(200), ["/auth/me"]],
  ["a filter's refusal", page(403), page(403), ["/auth/me"]],
  ["a filter's sign-in", page(401), page(401), ["/auth/me", "/auth/refresh"]],
  ["a gateway without its server", page(502), page(502), ["/photos"]],
  ["a server under repair", maintenance, maintenance, ["/auth/me"]],
  ["a page, and then no line", page(200), broken, ["/auth/me"]],
  ["a page, and then the platform", page(200), blocked, ["/auth/me"]],
  ["the platform", blocked, blocked, ["/auth/me"]],
  ["nobody", broken, broken, ["/photos"]],
])("a photo that was answered by %s: what the next one sends", async (_, photo, me, later) => {
  let photos = 0;
  const send = () => {
    // A new key makes it another photo; the same key would be a repeat of the first.
    photos += 1;
    const idempotencyKey = `photo ${photos}`;
    return outcome(api.workApi("/photos", { form: new FormData(), idempotencyKey, user: "anna" }));
  };
  server.meddle = { "/photos": photo, "/auth/me": me, "/auth/refresh": page(401) };
  await send();
  // Only the second photo is looked at: the first one merely teaches the client who is answering.
  server.calls = [];
  await send();
  expect(server.calls).toEqual(later);

  // Once the platform is back, the next one goes and counts.
  await vi.advanceTimersByTimeAsync(2000);
  // The whole table is replaced, so "/photos" gets the usual answer with an id again.
  server.meddle = { "/auth/me": async () => Response.json(profile("anna")) };
  expect([await send(), server.calls.at(-1)]).toEqual(["ok", "/photos"]);
  server.calls = [];
  // The photo before was answered with a record, so this one goes straight out without asking.
  expect([await send(), server.calls]).toEqual(["ok", ["/photos"]]);
});

test("a filter that wants a sign-in of its own at one address refuses what goes there, and ends none", async () => {
  const sessionLost = vi.fn();
  api.setSessionLostHandler(sessionLost);
  // The 401 leads to a successful refresh and a repeat, which gets the same page. As "/auth/me"
  // still knows the user, the client turns the 401 into a 403: work held for his next sign-in
  // would otherwise wait for something that has not ended.
  server.meddle["/one"] = async () => new Response("<html>", { status: 401 });
  server.meddle["/auth/me"] = async () => Response.json(profile("anna"));
  await expect(api.api("/one", { method: "POST" })).rejects.toMatchObject({ status: 403 });
  expect(sessionLost).not.toHaveBeenCalled();
});

test.each([
  ["refuses", 403],
  ["takes", 200],
])("what something on the way %s after its user has left still waits for him", async (_, status) => {
  // The user is gone by the time of the answer, so neither the refusal nor the empty success can
  // be checked with the platform. Both must leave the work in his queue.
  server.meddle["/one"] = async () => {
    await entry.logout();
    return Response.json(null, { status });
  };
  expect(await outcome(api.workApi("/one", { method: "POST", user: "anna" }))).toBe("OfflineError");
});

test("a version that is too old hears so, although the platform says nothing else to it", async () => {
  // There is neither an id nor a filled list in this answer, so by the usual rule it would need a
  // word from "/auth/me", which refuses here.
  server.meddle["/app/version"] = async () => Response.json({ minVersion: "2.0", latest: null });
  server.meddle["/auth/me"] = async () => Response.json(refusal("UPGRADE_REQUIRED"), { status: 426 });
  const { appVersionInfo } = await import("./appVersion");
  const reading = new QueryClient().fetchQuery(appVersionInfo());
  await vi.advanceTimersByTimeAsync(1000);
  expect(await reading).toEqual({ minVersion: "2.0", latest: null });
});

test("of two sign-ins at once the first one accepted stays", async () => {
  await entry.logout();
  server.meddle["/auth/login"] = async (usual) => {
    // The handler moves the clock itself, which leaves the demo sign-in time to be accepted first.
    await vi.advanceTimersByTimeAsync(5_000);
    return usual();
  };
  server.meddle["/auth/demo"] = async () =>
    Response.json({ accessToken: "demo", refreshToken: "of demo", user: profile("demo") });
  const slow = entry.login("anna", "secret");
  expect(await entry.loginDemo()).toMatchObject({ id: "demo" });
  // What counts is which was accepted first, not which was begun first. The slower login resolves
  // without a user instead of failing, and its tokens are dropped.
  expect(await slow).toEqual({ user: null });
  expect(await refreshToken()).toBe("of demo");
});

test("signing out during a refresh makes the server forget the token that the refresh brings", async () => {
  server.expire();
  const forgotten = vi.fn();
  server.meddle["/auth/refresh"] = async (usual) => {
    // The refresh ends 5 s after its start and signing out begins after 1 s, so the sign-out falls
    // within it.
    await new Promise((resolve) => setTimeout(resolve, 5_000));
    return usual();
  };
  server.meddle["/auth/logout"] = async (usual) => {
    // Reads what the phone has stored when the server hears of the sign-out. "r1" here would mean
    // that the new token "r2" was left alive on the server.
    forgotten(await refreshToken());
    return usual();
  };
  void outcome(api.api("/one"));
  await vi.advanceTimersByTimeAsync(1_000);
  const left = entry.logout();
  await vi.advanceTimersByTimeAsync(5_000);
  await left;
  expect(forgotten.mock.calls).toEqual([["r2"]]);
});

test("a phone that can't store a token stays signed in; a form waits for the token instead of going twice", async () => {
  const { forgetTokens, saveRefreshToken } = await import("./tokens");
  const secrets = await import("@/device/secrets");
  await forgetTokens();
  await saveRefreshToken("r1");
  vi.spyOn(secrets, "writeSecret").mockRejectedValue(new Error("Keystore"));
  // In the first round there is no access token, so the refresh goes before the photo. In the
  // second the client still trusts "a2", and only the 401 makes it refresh and send again. That
  // refresh needs "r2", which could not be written and is held in memory alone.
  for (let round = 0; round < 2; round += 1) {
    expect(await outcome(api.api("/photos", { form: new FormData() }))).toBe("ok");
    server.expire();
  }
  expect(server.calls).toEqual(["/auth/refresh", "/photos", "/photos", "/auth/refresh", "/photos"]);

  // The next start would show this profile over an older token, which may be another user's.
  const { saveSessionUser } = await import("./tokens");
  vi.mocked(secrets.writeSecret).mockRestore();
  const store = vi.spyOn(secrets, "writeSecret");
  // The store still has a token older than the one in use, so null is written in place of the
  // profile. The profile follows once a token has been stored.
  await saveSessionUser({ id: "anna" });
  expect(store).toHaveBeenLastCalledWith("kalvor.user", null);
  await saveRefreshToken("r9");
  expect(store).toHaveBeenLastCalledWith("kalvor.user", '{"id":"anna"}');
});

test("hundreds of photos without a network ask for the missing token once in a while", async () => {
  await (await import("./tokens")).forgetTokens();
  await (await import("./tokens")).saveRefreshToken("r1");
  const send = (photo: number) =>
    outcome(api.workApi("/photos", { form: new FormData(), idempotencyKey: `photo ${photo}` }));
  server.meddle["/auth/refresh"] = broken;
  // The clock doesn't move in this loop, so one failed refresh answers for all nine photos.
  for (let photo = 0; photo < 9; photo += 1) expect(await send(photo)).toBe("OfflineError");
  expect(server.calls).toEqual(["/auth/refresh"]);
  // As soon as anything was read they may go.
  delete server.meddle["/auth/refresh"];
  // A record read by any call ends the rest of the photos, without waiting for the clock.
  await api.api("/one");
  expect(await send(0)).toBe("ok");
});

test("hundreds of photos of a blocked company ask once in a while whether they may go", async () => {
  server.meddle = { "/photos": blocked, "/auth/me": blocked };
  for (let photo = 0; photo < 9; photo += 1) {
    const idempotencyKey = `photo ${photo}`;
    const sent = api.workApi("/photos", { form: new FormData(), idempotencyKey, user: "anna" });
    expect(await outcome(sent)).toBe("COMPANY_BLOCKED");
  }
  // The first photo goes out itself and the second asks "/auth/me" instead. The other seven send
  // nothing, yet fail with the same code, so the reason isn't lost.
  expect(server.calls).toEqual(["/photos", "/auth/me"]);
});

test("on a dead link signing in gives up, and a later answer signs nobody in", async () => {
  await entry.logout();
  let release = () => {};
  server.meddle["/auth/login"] = async (usual) => {
    await new Promise<void>((resolve) => {
      release = resolve;
    });
    return usual();
  };
  const call = outcome(entry.login("anna", "secret"));
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await call).toBe("NoResponseError");
  // The server now issues tokens to a login that has already failed; storing them would sign in a
  // user who was told otherwise.
  release();
  await vi.advanceTimersByTimeAsync(0);
  expect(await refreshToken()).toBeNull();
});

test("on a dead link signing out ends on the phone", async () => {
  // The server never answers, so the token must be removed from the phone without its word.
  server.meddle["/auth/logout"] = dead;
  const left = entry.logout();
  await vi.advanceTimersByTimeAsync(30_000);
  await left;
  expect(await refreshToken()).toBeNull();
});

test("a call made for a user goes out only while he is signed in, also when it is repeated", async () => {
  expect(await outcome(api.api("/one", { user: "boris" }))).toBe("OfflineError");
  // The user is compared before `fetch`, so nothing of Boris's goes out under Anna's token.
  expect(server.calls).toEqual([]);
  expect(await outcome(api.api("/one", { user: "anna" }))).toBe("ok");
});

test("answers that break off or come from somebody else count as no connection", async () => {
  // Status 200 isn't enough: a body that isn't JSON is somebody else's page.
  server.meddle["/one"] = async () => new Response("<html>Войдите в сеть отеля</html>");
  expect(await outcome(api.api("/one"))).toBe("OfflineError");
});

test("a long answer may take its time while it keeps coming, but not fall silent", async () => {
  // Gives one character per pause and closes after the last. "[1,2]" with pauses of 20 s takes
  // about 120 s in all and still passes, since the limit applies to the silence between pieces. A
  // pause of 40 s breaks it before the first character.
  const slowly = (text: string, pauseMs: number) =>
    new ReadableStream({
      async pull(stream) {
        await new Promise((resolve) => setTimeout(resolve, pauseMs));
        if (!text) return stream.close();
        stream.enqueue(new TextEncoder().encode(text[0]));
        text = text.slice(1);
      },
    });
  server.meddle["/one"] = async () => new Response(slowly("[1,2]", 20_000));
  server.meddle["/two"] = async () => new Response(slowly("[1,2]", 40_000));
  const answers = [api.api("/one"), outcome(api.api("/two"))];
  await vi.advanceTimersByTimeAsync(200_000);
  expect(await Promise.all(answers)).toEqual([[1, 2], "NoResponseError"]);
});

test("work to which the server says nothing has arrived, however it says so; a reading has not", async () => {
  // An empty body and a 204 are the same silence: for a POST it counts as taken as long as
  // "/auth/me" knows the user.
  for (const silence of [new Response(""), new Response(null, { status: 204 })]) {
    server.meddle["/one"] = async () => silence;
    server.meddle["/auth/me"] = async () => Response.json(profile("anna"));
    expect(await outcome(api.workApi("/one", { method: "POST" }))).toBe("ok");
  }
  server.meddle["/one"] = async () => new Response("");
  // A reading has to bring something, so the same silence fails although the platform is there.
  expect(await outcome(api.workApi("/one"))).toBe("OfflineError");
  server.meddle["/auth/me"] = maintenance;
  expect(await outcome(api.workApi("/one", { method: "POST" }))).toBe("OfflineError");
});

test("a page in the place of what decides about work decides nothing", async () => {
  server.meddle["/one"] = page(404);
  server.meddle["/auth/me"] = async () => Response.json(profile("anna"));
  // A plain `api` call would pass this 404 on, since the platform confirms the user. `workApi`
  // doesn't, because the queue might drop its work over it; only a 404 with the platform's code
  // may decide.
  expect(await outcome(api.workApi("/one"))).toBe("OfflineError");
  server.meddle["/one"] = async () => Response.json(refusal("NOT_FOUND"), { status: 404 });
  expect(await outcome(api.workApi("/one"))).toBe("NOT_FOUND");
});

test("query values: empty ones drop out, lists repeat their name", async () => {
  const asked = vi.fn(async (_url: string) => Response.json([]));
  vi.stubGlobal("fetch", asked);
  // The stub answers `[]` to whatever is asked, "/auth/me" included, so the call itself fails.
  // `outcome` swallows that, as only the first address matters.
  await outcome(
    api.api("/requests", {
      query: { search: "", page: 0, status: ["CLOSED", "CANCELLED"], exchange: null },
    }),
  );
  // Zero is a value and stays; only an empty text, null and undefined drop out.
  expect(asked.mock.calls[0]?.[0]).toMatch(/\?page=0&status=CLOSED&status=CANCELLED$/);
});
