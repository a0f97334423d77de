/*
 * Walks through signing in as a client sees it: tokens that run out, devices, a forced change of
 * password, the read-only demo accounts and the company's time zone. demo.signIn goes all the way
 * to a caller with tokens, while send and as take the steps apart: one posts without a session,
 * the other makes a caller from the tokens of an answer.
 */
import { expect, test } from "vitest";
import { DEMO_READ_ONLY_MESSAGE } from "@/platform/account/demoAccounts";
import { freshDemo } from "../freshDemo";
import { LOGIN_CODE, PASSWORD } from "./users";

const demo = freshDemo();
const ORLOV = "engineer@service.example.com";

test("a refresh token serves once, an access token until it expires", async () => {
  const call = await demo.signIn(ORLOV);
  demo.expireTokens();
  expect((await call("/auth/me")).code).toBe("UNAUTHENTICATED");
  // The refresh token still works after the access token has expired; using it once spends it, so
  // the second refresh below is refused.
  const { refreshToken } = call;
  const renewed = await demo.send("/auth/refresh", { body: { refreshToken } });
  expect((await demo.as(renewed.content)("/auth/me")).status).toBe(200);
  expect((await demo.send("/auth/refresh", { body: { refreshToken } })).code).toBe("UNAUTHENTICATED");
});

test("a confirmed device is known, and another one can be signed out", async () => {
  const { content } = await demo.send("/auth/login", { body: { email: ORLOV, password: PASSWORD } });
  const confirmation = { challengeId: content.challenge.id, code: LOGIN_CODE };
  const { deviceToken } = (await demo.send("/auth/login/verify", { body: confirmation })).content;
  // With the device token the password is enough: the answer already holds the tokens, and no code
  // has to be confirmed.
  const again = await demo.send("/auth/login", { body: { email: ORLOV, password: PASSWORD, deviceToken } });
  const call = demo.as(again.content);
  const devices = (await call("/auth/sessions")).content as { id: string; current: boolean }[];
  expect(devices.map(({ current }) => current)).toEqual([true, false, false]);
  await call(`/auth/sessions/${devices[1]!.id}`, { method: "DELETE" });
  // There were two other sessions and one has just been deleted, so one is left to end.
  expect((await call("/auth/sessions/end-others", { body: {} })).content).toEqual({ ended: 1 });
});

test("a temporary password opens nothing but its change", async () => {
  const call = await demo.signIn("new@service.example.com");
  expect((await call("/requests")).code).toBe("PASSWORD_CHANGE_REQUIRED");
  const change = { currentPassword: PASSWORD, newPassword: "novyi-parol-1" };
  expect((await call("/auth/change-password", { body: change })).status).toBe(204);
  const changed = await demo.signIn("new@service.example.com", change.newPassword);
  expect((await changed("/requests")).status).toBe(200);
});

test.each(["ENGINEER", "OPERATOR"])("the demo %s looks and changes nothing", async (mode) => {
  const call = demo.as((await demo.send("/auth/demo", { body: { mode, source: "/app" } })).content);
  const [request] = (await call("/requests")).content.items;
  expect((await call(`/requests/${request.id}`)).status).toBe(200);
  // The same request has just been read with success, so the refusal is about the change and not
  // about seeing the request.
  const refused = await call(`/requests/${request.id}/accept`, { method: "POST" });
  expect(refused.content.error.message).toBe(DEMO_READ_ONLY_MESSAGE);
});

test("a time zone that an administrator saves is there at the next start", async () => {
  const call = await demo.signIn("admin@service.example.com");
  await call("/company", { method: "PATCH", body: { timeZone: "Asia/Omsk" } });
  expect((await call("/auth/me")).content.companyTimeZone).toBe("Asia/Omsk");
});
