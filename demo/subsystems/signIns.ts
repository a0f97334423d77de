/*
 * Keeps the sign-ins of the demo world in memory and answers the calls that open, renew, list and
 * end them. A password login leads either straight to a sign-in or to a challenge that needs a
 * code first; both ways end in one helper, which puts an entry in the shared list and issues a
 * pair of tokens. signedIn then follows an access token to its entry and on to the user, and
 * leaves both in the request context for the handlers. An access token names its entry only by id,
 * so taking the entry off the list cuts off its tokens at once.
 */
import { randomUUID } from "node:crypto";
import { type Context, Hono, type MiddlewareHandler } from "hono";
import { z } from "zod";
import {
  changePasswordSchema,
  loginResendSchema,
  loginSchema,
  loginVerifySchema,
  refreshSchema,
  registerOrganizationSchema,
} from "@/model/account/accountBodies";
import type { SessionUser } from "@/model/account/sessionUser";
import type { Role } from "@/model/company/companies";
import { AppError } from "@/model/server/errors";
import { DEMO_APP_USERS, DEMO_READ_ONLY_MESSAGE } from "@/platform/account/demoAccounts";
import { bodyOf, type Env, notFound } from "../http";
import { subsystem } from "../subsystem";
import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import { coverOf } from "./fleetCovers";
import { LOGIN_CODE, type Person } from "./users";

const COMPANY_KEYS = Object.keys(COMPANIES) as CompanyKey[];
const DAY = 24 * 60 * 60 * 1000;
/**
 * 15 * 60,000 is 900,000 ms, so an access token works for 15 minutes; after that the client has to
 * trade in its refresh token.
 */
const ACCESS_TOKEN_LIFE_MS = 15 * 60_000;

/** One place where a user is signed in. */
export interface SignIn {
  id: string;
  userId: string;
  device: string;
  startedAt: string;
  lastSeenAt: string;
  /** Good for one refresh, which replaces it. */
  refreshToken: string;
}

/** Where people of a role are signed in already when the server starts. */
const OTHER_DEVICES: { readonly [R in Role]?: readonly string[] } = {
  DISPATCHER: ["Chrome · Windows", "Планшет диспетчерской", "Firefox · Linux", "Телефон Android"],
  ENGINEER: ["Старый телефон Android"],
  ADMIN: ["Телефон Android"],
};

/**
 * Demo users, and roles without an entry above, get an empty list. Each further device is older:
 * the first (index 0) began 18 days ago and was seen yesterday, the fourth (index 3) began 45 days
 * ago and was seen 4 days ago.
 */
function otherSignIns({ id: userId, role, demo }: Person): SignIn[] {
  const devices = demo ? [] : (OTHER_DEVICES[role] ?? []);
  return devices.map((device, index) => ({
    id: randomUUID(),
    userId,
    device,
    startedAt: new Date(Date.now() - (index + 2) * 9 * DAY).toISOString(),
    lastSeenAt: new Date(Date.now() - (index + 1) * DAY).toISOString(),
    refreshToken: randomUUID(),
  }));
}

/**
 * The list starts with the sampled devices, the maps and the set start empty. Everything here
 * points to users and sign-ins by id, not by reference.
 */
const sample = ({ users }: World) => ({
  list: users.flatMap(otherSignIns),
  accessTokens: new Map<string, { signInId: string; until: number }>(),
  challenges: new Map<string, { userId: string }>(),
  /** What a device was told to remember, and for whom. */
  deviceTokens: new Map<string, string>(),
  /** Who has just registered: his first sign-in asks for no code. */
  registered: new Set<string>(),
});

const unauthenticated = () => new AppError("UNAUTHENTICATED", "Войдите в систему");

/** The calls that need no access token: they get one, or give it up. */
export function openRoutes(world: World): Hono<Env> {
  const routes = new Hono<Env>();

  // Files a new access token with its expiry and writes a new refresh token onto the entry itself.
  // It must therefore get the very object that stands in the list: with a copy, a later refresh
  // would look for a token that the list does not hold.
  const tokensOf = (signIn: SignIn) => {
    const accessToken = randomUUID();
    world.signIns.accessTokens.set(accessToken, {
      signInId: signIn.id,
      until: Date.now() + ACCESS_TOKEN_LIFE_MS,
    });
    // Overwriting spends the former refresh token, so a second refresh with it is refused. Access
    // tokens issued before for this entry still run until their own expiry.
    signIn.refreshToken = randomUUID();
    return { accessToken, refreshToken: signIn.refreshToken };
  };

  // The common end of every successful way in. A deviceToken is passed only after a code was
  // verified; otherwise it is undefined and JSON leaves the key out.
  const signIn = (c: Context<Env>, user: Person, deviceToken?: string) => {
    const now = new Date().toISOString();
    const entry = { id: randomUUID(), userId: user.id, device: deviceOf(c), startedAt: now, lastSeenAt: now };
    const started: SignIn = { ...entry, refreshToken: "" };
    // Put in front, so the newest sign-in comes first in the list that /auth/sessions returns.
    world.signIns.list.unshift(started);
    // No access token has named the user on this call, so he is put into the context here.
    c.set("user", user);
    return c.json({ ...tokensOf(started), user: sessionUser(world, user), deviceToken });
  };

  // Stores only whom the challenge is for, since the expected code is the constant LOGIN_CODE. The
  // entry stays until verify or resend deletes it.
  const challenge = (c: Context<Env>, user: Person) => {
    const id = randomUUID();
    world.signIns.challenges.set(id, { userId: user.id });
    return c.json({ challenge: { id, email: user.email } });
  };

  // An unknown challenge id gives an undefined userId, which matches nobody, so a spent challenge
  // and a missing user get the same error. This only looks the challenge up; the callers delete
  // it.
  const challenged = (challengeId: string) => {
    const userId = world.signIns.challenges.get(challengeId)?.userId;
    const user = world.users.find(({ id }) => id === userId);
    if (!user) throw new AppError("INVALID_CREDENTIALS", "Код устарел, войдите с паролем ещё раз");
    return user;
  };

  routes.post("/login", async (c) => {
    const { email, password, deviceToken } = await bodyOf(c, loginSchema);
    // Only the typed address is put in lower case, so a stored address must be in lower case to be
    // found.
    const user = world.users.find((known) => known.email === email.toLowerCase());
    // For an unknown address the left side is undefined and differs from any typed password. Both
    // mistakes thus get one answer, and below this line the user is known to exist.
    if (user?.password !== password) throw new AppError("INVALID_CREDENTIALS", "Неверная почта или пароль");
    // Checked after the password, so only somebody who knows it learns that the account is
    // blocked.
    if (user.isBlocked)
      throw new AppError("USER_INACTIVE", "Доступ заблокирован. Обратитесь к администратору");
    // Set.delete returns true only if the id was there, so asking also uses up the exemption: the
    // first login after registering skips the code, the second needs it unless the device token
    // belongs to this user.
    const known =
      world.signIns.registered.delete(user.id) ||
      (deviceToken !== undefined && world.signIns.deviceTokens.get(deviceToken) === user.id);
    return known ? signIn(c, user) : challenge(c, user);
  });

  // There is one company of each mode: a new one starts with its machines and requests.
  routes.post("/register", async (c) => {
    const { mode, email, fullName, phone, password } = await bodyOf(c, registerOrganizationSchema);
    if (world.users.some((known) => known.email === email)) {
      throw new AppError("DUPLICATE", "Такая почта уже зарегистрирована — войдите с ней");
    }
    // The assertion holds only while COMPANIES has a company for each mode that the schema
    // accepts.
    const company = COMPANY_KEYS.find((key) => COMPANIES[key].mode === mode)!;
    const role = mode === "SOLO_ENGINEER" ? "OWNER" : "ADMIN";
    const user = { id: randomUUID(), email, fullName, phone: phone ?? "", role, company, password } as const;
    world.users.push({ ...user, mustChangePassword: false, demo: false });
    world.signIns.registered.add(user.id);
    // Registering gives out no tokens; the client has to call /login with the new password next.
    return c.body(null, 204);
  });

  routes.post("/login/verify", async (c) => {
    const { challengeId, code } = await bodyOf(c, loginVerifySchema);
    const user = challenged(challengeId);
    if (code !== LOGIN_CODE) throw new AppError("INVALID_CREDENTIALS", "Неверный код");
    // Deleted only once the code is right: a typing mistake leaves the challenge open for another
    // try, while a used one cannot sign in twice.
    world.signIns.challenges.delete(challengeId);
    const deviceToken = randomUUID();
    // Sent along with a later /login, this token takes the place of the code, but only for the
    // same user.
    world.signIns.deviceTokens.set(deviceToken, user.id);
    return signIn(c, user, deviceToken);
  });

  // Swaps the challenge for a new one with another id. The old id stops working, so the client
  // must go on with the id from this answer.
  routes.post("/login/resend", async (c) => {
    const { challengeId } = await bodyOf(c, loginResendSchema);
    const user = challenged(challengeId);
    world.signIns.challenges.delete(challengeId);
    return challenge(c, user);
  });

  // Signs in without a password or code. The mode only picks an address from DEMO_APP_USERS, and a
  // user with that address has to be in the world.
  routes.post("/demo", async (c) => {
    const { mode } = await bodyOf(c, z.object({ mode: z.enum(["ENGINEER", "OPERATOR"]) }));
    return signIn(c, world.users.find(({ email }) => email === DEMO_APP_USERS[mode].email)!);
  });

  routes.post("/refresh", async (c) => {
    const { refreshToken } = await bodyOf(c, refreshSchema);
    // Each entry holds a single current refresh token, so a match names exactly the sign-in to
    // renew. That entry keeps its id and start time; only its tokens change.
    const renewed = world.signIns.list.find((known) => known.refreshToken === refreshToken);
    if (!renewed) throw unauthenticated();
    c.set("user", world.users.find(({ id }) => id === renewed.userId)!);
    return c.json(tokensOf(renewed));
  });

  // Goes by the refresh token, so an expired access token does not keep anybody from leaving. An
  // unknown token also gets 204, which makes a repeated logout harmless.
  routes.post("/logout", async (c) => {
    const { refreshToken } = await bodyOf(c, refreshSchema);
    const ended = world.signIns.list.find((known) => known.refreshToken === refreshToken);
    if (ended) {
      c.set("user", world.users.find(({ id }) => id === ended.userId)!);
      endSignIns(world, (known) => known === ended);
    }
    return c.body(null, 204);
  });

  return routes;
}

/** Lets only signed-in users on, and demo users only to look. */
export function signedIn(world: World): MiddlewareHandler<Env> {
  return async (c, next) => {
    const access = world.signIns.accessTokens.get(
      c.req.header("Authorization")?.replace("Bearer ", "") ?? "",
    );
    // A miss at any step, from the header to the user, becomes undefined and is carried on to the
    // one check below, so the client cannot tell which step failed.
    const signIn = world.signIns.list.find(({ id }) => id === access?.signInId);
    const user = world.users.find(({ id }) => id === signIn?.userId);
    if (!access || access.until <= Date.now() || !signIn || !user) throw unauthenticated();
    // Set before the two refusals below, so a refused call also counts as a sign of life.
    signIn.lastSeenAt = new Date().toISOString();
    c.set("user", user);
    c.set("signIn", signIn);
    // Every method but GET counts as a change, whatever the route does.
    if (user.demo && c.req.method !== "GET") throw new AppError("FORBIDDEN", DEMO_READ_ONLY_MESSAGE);
    // A user with a temporary password reaches only the auth routes. The exception is needed
    // because the password is changed there; without it he could never get past this check.
    if (user.mustChangePassword && !c.req.path.startsWith("/api/v1/auth/")) {
      throw new AppError("PASSWORD_CHANGE_REQUIRED", "Смените временный пароль");
    }
    await next();
  };
}

/** The signed-in user's own account. */
export const signIns = subsystem(sample, (routes, world) => {
  routes.get("/auth/me", (c) => c.json(sessionUser(world, c.var.user)));

  routes.post("/auth/change-password", async (c) => {
    const { currentPassword, newPassword } = await bodyOf(c, changePasswordSchema);
    const { user } = c.var;
    if (currentPassword !== user.password) {
      throw new AppError("INVALID_CREDENTIALS", "Текущий пароль указан неверно");
    }
    // Changes the very object in world.users that signedIn found, so the next login already
    // compares with the new password.
    Object.assign(user, { password: newPassword, mustChangePassword: false });
    // Whoever knew the old password is out everywhere, also here: the app signs in anew.
    endSignIns(world, ({ userId }) => userId === user.id);
    return c.body(null, 204);
  });

  routes.post("/auth/web-link", (c) => c.json({ token: randomUUID() }));

  // Picks the fields by hand so that refresh tokens stay out of the answer. The entry through
  // which this call came is marked as current.
  routes.get("/auth/sessions", (c) => {
    const own = world.signIns.list.filter(({ userId }) => userId === c.var.user.id);
    return c.json(
      own.map(({ id, device, startedAt, lastSeenAt }) => {
        return { id, device, current: id === c.var.signIn.id, startedAt, lastSeenAt };
      }),
    );
  });

  routes.delete("/auth/sessions/:id", (c) => {
    // The user id is part of the test, so somebody else's sign-in counts as not found, just like
    // one that has already ended.
    const ended = endSignIns(world, ({ id, userId }) => id === c.req.param("id") && userId === c.var.user.id);
    if (ended === 0) throw notFound("Этот вход уже завершён");
    return c.body(null, 204);
  });

  routes.post("/auth/sessions/end-others", (c) => {
    const { user, signIn } = c.var;
    const ended = endSignIns(world, ({ id, userId }) => userId === user.id && id !== signIn.id);
    return c.json({ ended });
  });
});

/**
 * Removes the matching sign-ins and returns how many there were: with 4 in the list and 3 matches
 * it returns 3. The list is replaced by a new array, so other code must read world.signIns.list
 * afresh and not hold on to it. Access tokens stay in their map but no longer lead to an entry.
 */
export function endSignIns(world: World, which: (signIn: SignIn) => boolean): number {
  const { signIns } = world;
  const before = signIns.list.length;
  signIns.list = signIns.list.filter((signIn) => !which(signIn));
  return before - signIns.list.length;
}

/**
 * Copies the fields one by one, which keeps the password out of the answer. Where a mode does not
 * match, the spread of false adds nothing, so fleet and manufacturer fields are absent and not
 * null.
 */
function sessionUser(world: World, user: Person): SessionUser {
  const { id, email, fullName, role, company, mustChangePassword, demo, platformAdmin } = user;
  const { id: companyId, mode } = COMPANIES[company];
  return {
    id,
    email,
    fullName,
    role,
    companyMode: mode,
    mustChangePassword,
    companyId,
    companyTimeZone: world.companies[company].timeZone,
    companyIsDemo: demo,
    platformAdmin,
    hasIncomingClaims: mode === "FACTORY",
    ...(mode === "FLEET_OWNER" && { ...branchesOf(world, user), fleetMechanics: true }),
    ...(mode === "FACTORY" && { manufacturerBrands: ["Горан"] }),
    demo,
  };
}

/** The branch in which a fleet's user works now, and his own one while he covers another. */
function branchesOf(world: World, user: Person): Partial<SessionUser> {
  const cover = coverOf(world, user);
  const own = user.branchName ?? null;
  // Without a cover the home and cover fields are left out altogether. With one, fleetBranchName
  // is the covered branch and his own moves to fleetHomeBranchName.
  if (!cover) return { fleetBranchName: own };
  const { branchName, endsAt } = cover;
  return {
    fleetBranchName: branchName,
    fleetHomeBranchName: own,
    fleetCoverBranchName: branchName,
    fleetCoverEndsAt: endsAt,
  };
}

/**
 * Takes the first of the two names that the header contains. An agent that names neither, or a
 * call without the header, is shown as the Android phone.
 */
function deviceOf(c: Context): string {
  const agent = c.req.header("User-Agent") ?? "";
  const browser = ["Firefox", "Chrome"].find((name) => agent.includes(name));
  return browser ? `${browser} · браузер` : "Телефон Android";
}
