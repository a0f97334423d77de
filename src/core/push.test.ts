/*
 * Drives registration, token renewal and sign-out through an in-memory phone and push module, and
 * checks both the state that the app reports and the requests sent. The fetch stub logs a request
 * as one short line, method first. The code under test keeps its state between tests, so a
 * sign-out before each one resets it; that needs the module fitted first, or it would return
 * early.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { phone } from "@/device/notifications.memory";
import { fitted } from "@/device/rustorePush.memory";
import { registerForPush, rustorePushState, unregisterFromPush, watchRustorePush } from "./push";

let calls: string[];
let renew: (renewed: { token: string }) => void;
const module = {
  isConfigured: () => true,
  isAvailable: async () => true,
  getToken: async () => "t1",
  deleteToken: async () => {},
  shownIds: () => [],
  clearShown: () => {},
  addListener: (event: string, callback: (renewed: { token: string }) => void) => {
    if (event === "onNewToken") renew = callback;
    return { remove() {} };
  },
};

beforeEach(async () => {
  vi.stubGlobal("fetch", async (url: string, { method, body }: RequestInit) => {
    calls.push(`${method} ${url.replace(/^.*\/push-token/, "")} ${body ?? ""}`.trim());
    return new Response(null, { status: 204 });
  });
  Object.assign(phone, { allowed: true, isReal: true, asked: 0 });
  fitted.module = module;
  await unregisterFromPush();
  // The sign-out above logs a DELETE of its own, so the log is emptied after it.
  calls = [];
});
// The first sign-out in beforeEach logs a request before the list is set there.
calls = [];

const registered = (token: string) => `POST  {"provider":"RUSTORE","token":"${token}"}`;

test("the phone's token is registered, renewed, and removed at the sign-out", async () => {
  watchRustorePush(() => {});
  // No token is accepted yet, so this renewal sends nothing; nor does t1 below, which equals the
  // accepted one.
  renew({ token: "t0" });
  await registerForPush();
  expect(rustorePushState()).toBe("connected");
  renew({ token: "t1" });
  renew({ token: "t2" });
  await vi.waitFor(() => expect(calls).toEqual([registered("t1"), registered("t2")]));
  // The request is logged before its answer makes t2 the accepted token; without this turn the
  // DELETE could still name t1.
  await new Promise((resolve) => setTimeout(resolve));
  await unregisterFromPush();
  expect(calls.at(-1)).toBe("DELETE ?token=t2");
  expect(rustorePushState()).toBe("off");
});

test.each([
  ["without the push module", null, "off"],
  ["in a build without the service", { isConfigured: () => false }, "off"],
  ["without RuStore", { isAvailable: async () => false }, "unavailable"],
  ["without a token", { getToken: () => Promise.reject(new Error()) }, "unavailable"],
])("%s nothing is registered", async (_, change, state) => {
  fitted.module = change && { ...module, ...change };
  await registerForPush();
  expect([rustorePushState(), calls]).toEqual([state, []]);
});

test.each([{ isReal: false }, { allowed: false }])("with %o nothing is registered", async (change) => {
  Object.assign(phone, change);
  await registerForPush();
  expect([rustorePushState(), calls]).toEqual(["off", []]);
});

test("a sign-out overtakes a registration, whatever it waits for", async () => {
  const waiting: ((token: string) => void)[] = [];
  fitted.module = { ...module, getToken: () => new Promise((resolve) => void waiting.push(resolve)) };
  const early = registerForPush();
  await unregisterFromPush();
  await early;
  const late = registerForPush();
  // A single waiting call proves that the early registration, overtaken by the first sign-out,
  // never came to ask for a token.
  await vi.waitFor(() => expect(waiting).toHaveLength(1));
  await unregisterFromPush();
  // The token arrives in an older round, so sendToken gives false before it would POST.
  waiting[0]?.("late");
  await late;
  expect([rustorePushState(), calls]).toEqual(["off", ["DELETE", "DELETE"]]);
});
