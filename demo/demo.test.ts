import { beforeEach, expect, test, vi } from "vitest";
import type { z } from "zod";
import { DEMO_READ_ONLY_MESSAGE } from "@/model/account/demoAccounts";
import { requestDetailSchema } from "@/model/requests/requestDetail";
import { type RequestListPage, requestListPageSchema } from "@/model/requests/requestList";
import { ARRIVAL_SIDES } from "@/model/requests/requestPhotos";
import { createDemo } from "./demo";
import { COMPANIES } from "./sample/companies";
import { LOGIN_CODE, PASSWORD, people } from "./sample/people";

let demo = createDemo();
beforeEach(() => {
  demo = createDemo();
});

interface Call {
  method?: string;
  body?: unknown;
  headers?: Record<string, string>;
}

/** Gives the status and the answer, or the error's code in its place. */
async function send(path: string, { method, body, headers }: Call = {}) {
  const isForm = body instanceof FormData;
  const answer = await demo.fetch(
    new Request(`http://localhost:3001/api/v1${path}`, {
      method: method ?? (body === undefined ? "GET" : "POST"),
      headers: { ...headers, ...(body !== undefined && !isForm && { "Content-Type": "application/json" }) },
      body: isForm ? body : JSON.stringify(body),
    }),
  );
  const text = await answer.text();
  const content = text && JSON.parse(text);
  return { status: answer.status, content, code: content?.error?.code as string | undefined };
}

async function signIn(email: string, password = PASSWORD) {
  const { content } = await send("/auth/login", { body: { email, password } });
  const confirmation = { challengeId: content.challenge.id, code: LOGIN_CODE };
  const { content: tokens } = await send("/auth/login/verify", { body: confirmation });
  return as(tokens);
}

function as({ accessToken, refreshToken }: { accessToken: string; refreshToken: string }) {
  const Authorization = `Bearer ${accessToken}`;
  const call = (path: string, { headers, ...more }: Call = {}) =>
    send(path, { ...more, headers: { Authorization, ...headers } });
  return Object.assign(call, { refreshToken });
}

const ORLOV = "engineer@service.example.com";
const DISPATCHER = "dispatcher@service.example.com";

async function requestOf(call: Awaited<ReturnType<typeof signIn>>, status: string) {
  const { content } = await call(`/requests?status=${status}`);
  return (content as RequestListPage).items[0]!;
}

function photo(kind = "WORK", more: Record<string, string> = {}): FormData {
  const form = new FormData();
  form.append("file", new File(["jpeg"], "photo.jpg", { type: "image/jpeg" }));
  for (const [name, value] of Object.entries({ takenAt: new Date().toISOString(), kind, ...more })) {
    form.append(name, value);
  }
  return form;
}

test.each(people().filter(({ demo, mustChangePassword }) => !demo && !mustChangePassword))(
  "$email reads what the home and the cards show",
  async ({ email, id, company }) => {
    const call = await signIn(email);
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

function fits<S extends z.ZodType>(schema: S, value: unknown): z.output<S> {
  const { error, data } = schema.safeParse(value);
  expect(error?.issues).toBeUndefined();
  return data as z.output<S>;
}

test("a refresh token serves once, an access token until it expires", async () => {
  const call = await signIn(ORLOV);
  demo.expireTokens();
  expect((await call("/auth/me")).code).toBe("UNAUTHENTICATED");
  const { refreshToken } = call;
  const renewed = await send("/auth/refresh", { body: { refreshToken } });
  expect((await as(renewed.content)("/auth/me")).status).toBe(200);
  expect((await send("/auth/refresh", { body: { refreshToken } })).code).toBe("UNAUTHENTICATED");
});

test("a confirmed device is known, and another one can be signed out", async () => {
  const { content } = await send("/auth/login", { body: { email: ORLOV, password: PASSWORD } });
  const confirmation = { challengeId: content.challenge.id, code: LOGIN_CODE };
  const { deviceToken } = (await send("/auth/login/verify", { body: confirmation })).content;
  const again = await send("/auth/login", { body: { email: ORLOV, password: PASSWORD, deviceToken } });
  const call = as(again.content);
  const devices = (await call("/auth/sessions")).content as { id: string; current: boolean }[];
  expect(devices.map(({ current }) => current)).toEqual([true, false, false]);
  await call(`/auth/sessions/${devices[1]!.id}`, { method: "DELETE" });
  expect((await call("/auth/sessions/end-others", { body: {} })).content).toEqual({ ended: 1 });
});

test("a temporary password opens nothing but its change", async () => {
  const call = await signIn("new@service.example.com");
  expect((await call("/requests")).code).toBe("PASSWORD_CHANGE_REQUIRED");
  const change = { currentPassword: PASSWORD, newPassword: "novyi-parol-1" };
  expect((await call("/auth/change-password", { body: change })).status).toBe(204);
  const changed = await signIn("new@service.example.com", change.newPassword);
  expect((await changed("/requests")).status).toBe(200);
});

test.each(["ENGINEER", "OPERATOR"])("the demo %s looks and changes nothing", async (mode) => {
  const call = as((await send("/auth/demo", { body: { mode, source: "/app" } })).content);
  const [request] = (await call("/requests")).content.items;
  expect((await call(`/requests/${request.id}`)).status).toBe(200);
  const refused = await call(`/requests/${request.id}/accept`, { method: "POST" });
  expect(refused.content.error.message).toBe(DEMO_READ_ONLY_MESSAGE);
});

test("a request goes from the engineer's phone to the act", async () => {
  const orlov = await signIn(ORLOV);
  const dispatcher = await signIn(DISPATCHER);
  const { id } = await requestOf(orlov, "ASSIGNED");
  const path = `/requests/${id}`;
  const report = { engineerReport: "Заменил уплотнения штока, течи нет.", engineerHours: 2 };

  await orlov(`${path}/accept`, { method: "POST" });
  await orlov(`${path}/arrive`, { method: "POST" });
  const early = await orlov(`${path}/complete`, { body: report });
  expect(early.content.error.details.failed).toHaveLength(2);
  for (const side of ARRIVAL_SIDES) await orlov(`${path}/photos`, { body: photo(side) });
  const parts = [{ name: "Манжета", quantity: 2 }];
  const done = await orlov(`${path}/complete`, { body: { ...report, parts } });
  fits(requestDetailSchema, done.content);

  const { availableTransitions } = (await dispatcher(path)).content;
  expect(availableTransitions).toEqual(["CLOSE", "RETURN"]);
  await dispatcher(`${path}/close`, { body: {} });
  expect(fits(requestDetailSchema, (await dispatcher(path)).content)).toMatchObject({ status: "CLOSED" });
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
  const call = await signIn(ORLOV);
  const { id } = await requestOf(call, "ON_OBJECT");
  const headers = { "Idempotency-Key": "local-1-abcdef" };
  const first = await call(`/requests/${id}/photos`, { body: photo("WORK", { light: "1" }), headers });
  const again = await call(`/requests/${id}/photos`, { body: photo(), headers });
  expect(again.content).toEqual(first.content);
  const full = new FormData();
  full.append("file", new File(["full size"], "photo.jpg", { type: "image/jpeg" }));
  await call(`/requests/${id}/photos/${first.content.id}`, { method: "PUT", body: full });
  const { photos } = (await call(`/requests/${id}`)).content;
  expect(photos).toMatchObject([{ light: false, sizeBytes: 9 }]);
  expect(demo.log().filter(({ what }) => what.includes("photos"))).toHaveLength(2);
});

test("an addition is made once and signed once", async () => {
  const call = await signIn(ORLOV);
  const { id } = await requestOf(call, "ON_OBJECT");
  const signedAt = new Date().toISOString();
  const answer = {
    agree: true,
    signerName: "Лобанов Пётр",
    signerPosition: "Мастер",
    path: "M1 1 L2 2",
    signedAt,
  };
  const lines = [{ kind: "WORK", name: "Промывка радиатора", hours: 1, rate: null }];
  const addition = { key: "d0000000-1-abcdef", reason: "Забит радиатор", lines, clientCreatedAt: signedAt };
  await call(`/requests/${id}/additions`, { body: addition });
  const made = await call(`/requests/${id}/additions`, { body: addition });
  expect((await call(`/additions/${made.content.id}/sign`, { body: answer })).status).toBe(200);
  expect((await call(`/additions/${made.content.id}/sign`, { body: answer })).code).toBe(
    "INVALID_TRANSITION",
  );
  const { additions } = fits(requestDetailSchema, (await call(`/requests/${id}`)).content);
  expect(additions.map(({ status }) => status)).toEqual(["PENDING", "APPROVED"]);
});

test("steps are refused for the platform's reasons", async () => {
  const orlov = await signIn(ORLOV);
  const dispatcher = await signIn(DISPATCHER);
  const { id } = await requestOf(orlov, "ASSIGNED");
  const path = `/requests/${id}`;
  const refusal = async (call: typeof orlov, step: string, body?: unknown, ifMatch = "") =>
    (await call(`${path}/${step}`, { method: "POST", body, headers: { "If-Match": ifMatch } })).code;

  expect(await refusal(orlov, "arrive")).toBe("INVALID_TRANSITION");
  expect(await refusal(orlov, "accept", undefined, "2020-01-01T00:00:00.000Z")).toBe("STALE_VERSION");
  expect(await refusal(orlov, "decline", { declineReason: "Не могу" })).toBe("VALIDATION_ERROR");
  expect(await refusal(dispatcher, "accept")).toBe("FORBIDDEN");
  expect((await dispatcher("/nowhere")).code).toBe("NOT_FOUND");

  const zuev = (await dispatcher("/users?role=ENGINEER")).content.find(
    (user: { email: string }) => user.email === "engineer2@service.example.com",
  );
  await dispatcher(`${path}/assign`, { body: { engineerId: zuev.id } });
  expect((await orlov(path)).code).toBe("NOT_FOUND");
  expect(await refusal(orlov, "accept")).toBe("NOT_ASSIGNEE");
});

test("a completion made against an older report meets the present one", async () => {
  const call = await signIn(ORLOV);
  const { id } = await requestOf(call, "ON_OBJECT");
  const reportBasis = { engineerReport: null, engineerHours: null, equipmentHoursAtWork: null };
  const report = { engineerReport: "Заменил уплотнения штока, течи нет.", engineerHours: 2, reportBasis };
  demo.fault({ path: "/requests/*/complete", stale: true });
  const { content } = await call(`/requests/${id}/complete`, { body: report });
  expect(content.error).toMatchObject({
    code: "STALE_VERSION",
    details: { currentReport: { engineerHours: null } },
  });
});

test("faults come as ordered and as often as ordered", async () => {
  const call = await signIn(ORLOV);
  const { id } = await requestOf(call, "ASSIGNED");
  const accept = () => call(`/requests/${id}/accept`, { method: "POST" });
  demo.fault({ method: "POST", path: "/requests/*/accept", status: 503, times: 2 });
  demo.fault({ path: `/requests/${id}/accept`, lostRequest: true });
  demo.fault({ path: `/requests/${id}/accept`, lostAnswer: true });
  expect([(await accept()).status, (await accept()).status]).toEqual([503, 503]);
  await expect(accept()).rejects.toThrow("fetch failed");
  await expect(accept()).rejects.toThrow("fetch failed");
  expect((await accept()).code).toBe("INVALID_TRANSITION");

  vi.useFakeTimers();
  demo.fault({ path: "/auth/me", delayMs: 40_000 });
  const slow = call("/auth/me");
  await vi.advanceTimersByTimeAsync(40_000);
  expect((await slow).status).toBe(200);
  vi.useRealTimers();
});
