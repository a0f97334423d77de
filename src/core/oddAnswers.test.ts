/*
 * Spoils one field at a time in the answers that a start needs and checks that the user stays
 * signed in, the version is still readable and other notifications still appear. `fetch` looks
 * into `answers` at each call, so a test can swap an answer after the start. `started` loads the
 * modules afresh; whatever has to share their state is therefore imported after it, inside the
 * test.
 */
import { QueryClient } from "@tanstack/react-query";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type Fields, spoiltCopies, WAYS } from "@/testing/spoilt";

// The calls that every start hangs on, whatever one field of their answers holds. `e2e/oddAnswers.test.ts` looks at the
// lists on the screen.

const USER = {
  id: "1",
  email: "anna@example.ru",
  fullName: "Анна Белова",
  role: "FLEET_DISPATCHER",
  companyMode: "FLEET_OWNER",
  mustChangePassword: true,
  companyId: "2",
  companyTimeZone: "Asia/Omsk",
  companyIsDemo: true,
  hasIncomingClaims: true,
  fleetBranchName: "Юг",
  fleetHomeBranchName: "Север",
  fleetCoverBranchName: "Юг",
  fleetCoverEndsAt: "2026-12-24T10:00:00Z",
  fleetMechanics: true,
  manufacturerBrands: ["ЭГ"],
  platformAdmin: true,
};
const NOTIFICATION = {
  id: "n",
  code: "N1",
  title: "Новая заявка",
  body: "Течёт гидроцилиндр",
  createdAt: "2026-12-22T10:00:00Z",
  readAt: null,
  requestId: "7",
  digestDeferred: false,
};
const RELEASE = {
  version: "1.2.0",
  url: "https://kalvor.example.com/kalvor.apk",
  notes: "Быстрее",
  publishedAt: "2026-12-01T10:00:00Z",
  sizeBytes: 5,
  certSha256: "ab",
};

const ANSWERS: Record<string, Fields> = {
  "/auth/refresh": { accessToken: "a2", refreshToken: "r2" },
  "/auth/me": USER,
  "/app/version": { minVersion: "1.0", latest: RELEASE },
  "/notifications": { items: [], unreadCount: 1 },
};
let answers: Record<string, Fields>;

beforeEach(() => {
  // Months count from 0 here, so 11 is December.
  vi.useFakeTimers({ now: Date.UTC(2026, 11, 23) });
  vi.stubGlobal("fetch", async (url: string) => {
    const answer = answers[new URL(url).pathname.replace("/api/v1", "")];
    // A path without an entry gets an empty 204, so calls that a test does not care about succeed.
    return answer ? Response.json(answer) : new Response(null, { status: 204 });
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Starts the app as far as it runs without screens. */
async function started(odd: Record<string, Fields>) {
  answers = { ...ANSWERS, ...odd };
  // Without this the next start would find what the earlier one kept in its modules.
  vi.resetModules();
  const { readSecret, writeSecret } = await import("@/device/secrets");
  await writeSecret("kalvor.refresh", "r1");
  // The stored name is shorter than the one the server sends, so a test can tell which of the two
  // the user got.
  await writeSecret("kalvor.user", JSON.stringify({ ...USER, fullName: "Анна" }));
  const { SessionService } = await import("./sessionService");
  const queries = new QueryClient();
  const session = new SessionService(queries);
  session.start();
  // Moving by nothing still runs what is due now and lets the waiting promises go on.
  await vi.advanceTimersByTimeAsync(0);
  return { queries, user: session.current().user, token: await readSecret("kalvor.refresh") };
}

/** What stands in place of a field that every user has. */
const LEFT_OUT: Fields = {
  email: "",
  fullName: "Анна",
  mustChangePassword: false,
  fleetBranchName: null,
  fleetHomeBranchName: null,
};

test.each(Object.entries(WAYS))("a start keeps its user with any field %s", async (_, spoil) => {
  for (const path of ["/auth/refresh", "/auth/me"])
    for (const answer of spoiltCopies(ANSWERS[path]!, spoil)) {
      const { user, token } = await started({ [path]: answer });
      // A refresh with either field spoilt must leave the stored `r1` in place. Where `/auth/me`
      // is spoilt, the refresh before it went well, so `r2` has to be there.
      expect([user?.id, token]).toEqual(["1", path === "/auth/me" ? "r2" : "r1"]);
      // What can't be read is left out: no screen has to doubt the rest.
      for (const [field, value] of Object.entries(user ?? {}))
        expect([USER[field as keyof typeof USER], LEFT_OUT[field]]).toContainEqual(value);
    }
});

test.each(Object.entries(WAYS))("a version with any field %s stops nobody", async (_, spoil) => {
  const { queries } = await started({});
  const { appVersionInfo } = await import("./appVersion");
  for (const answer of spoiltCopies(ANSWERS["/app/version"]!, spoil)) {
    answers["/app/version"] = answer;
    // With no fresh time each spoilt answer is really asked for, and without retries a refused one
    // ends at once, as null.
    const reading = queries.fetchQuery({ ...appVersionInfo(), staleTime: 0, retry: false }).catch(() => null);
    await vi.advanceTimersByTimeAsync(1);
    const info = await reading;
    // Going through JSON drops the fields that are null or undefined, so those of `RELEASE` show
    // through. A field may be missing that way, but one with a wrong value overwrites the right
    // one and fails the comparison.
    const latest = info?.latest && { ...RELEASE, ...JSON.parse(JSON.stringify(info.latest, dropNull)) };
    expect([info?.minVersion ?? "1.0", latest ?? RELEASE]).toEqual(["1.0", RELEASE]);
  }
});
const dropNull = (_: string, value: unknown) => value ?? undefined;

test.each(Object.entries(WAYS))("a notification with any field %s holds up no other", async (_, spoil) => {
  await started({});
  const { phone } = await import("@/device/notifications.memory");
  const { checkNotifications } = await import("./notifyCheck");
  // The list may also hold null in place of a whole notification.
  const odd = [...spoiltCopies(NOTIFICATION, spoil), null];
  for (const [turn, item] of odd.entries()) {
    phone.shown = [];
    // Each turn is a minute later than the last: the first good item comes one minute from now,
    // the second two. With equal times the second would not be later than the stored `since` and
    // would stay away.
    const createdAt = new Date(Date.now() + (turn + 1) * 60_000).toISOString();
    const good = { ...NOTIFICATION, id: `${turn}`, createdAt, title: "Следующая" };
    answers["/notifications"] = { items: [item, good], unreadCount: 1 };
    await checkNotifications();
    expect(phone.shown.map(({ title }) => title)).toContain("Следующая");
    // Being shown is not enough for a spoilt item: it must not reach the phone without a title or
    // a body.
    expect(phone.shown.flatMap(({ title, body }) => [typeof title, typeof body])).not.toContain("undefined");
  }
});
