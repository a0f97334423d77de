import type { QueryClient } from "@tanstack/react-query";
import type { SessionUser } from "@/model/account/sessionUser";
import { setDisplayTimeZone } from "@/model/time/timeZones";
import { api, setSessionLostHandler } from "./api";
import { at } from "./at";
import { OfflineError } from "./errors";
import { inTime } from "./http";
import { startNotificationChecks, stopNotificationChecks } from "./notifyCheck";
import { clearOfflineCache, restoreOfflineCopy } from "./offlineCopy";
import { registerForPush, unregisterFromPush } from "./push";
import {
  accountChanged,
  afterProfileError,
  afterRestore,
  cachedProfile,
  profileForDisk,
  profileOf,
  startPlan,
} from "./sessionRules";
import {
  type DemoMode,
  dropPendingSignIns,
  type LoginChallenge,
  login,
  loginDemo,
  logout,
  resendLoginCode,
  restoreSession,
  verifyLogin,
} from "./signIn";
import {
  currentSignIn,
  forgetTokens,
  readRefreshToken,
  readSessionUser,
  saveSessionUser,
  setTokenOwner,
} from "./tokens";

export interface SessionState {
  user: SessionUser | null;
  /** Whose sign-in the server ended last: the e-mail to sign in with again, if it is his own. */
  ended: { email: string } | null;
  /** False until the start has decided whether somebody is signed in. */
  ready: boolean;
  /** Grows when the account or its branch has changed under open screens. */
  accountEpoch: number;
  /** Grows when the company's time zone has changed under open screens. */
  timeZoneEpoch: number;
}

const LONGEST_TIMER_MS = 2_147_483_647;
/** A copy that takes longer to read comes after the first screen. */
const COPY_MS = 1000;

/** An answer that shows no user is not the platform's. */
async function loadProfile(): Promise<SessionUser> {
  const user = profileOf(await api(at("auth", "me")));
  if (!user) throw new OfflineError();
  return user;
}

/** Holds the signed-in user for as long as the app runs, and every way in and out. */
export class SessionService {
  private state: SessionState = { user: null, ended: null, ready: false, accountEpoch: 0, timeZoneEpoch: 0 };
  private readonly listeners = new Set<() => void>();
  private stopped = true;
  /** A background restore runs. Every other way in or out clears it, which makes that restore stale. */
  private restoring = false;
  /** What to tell if the server ends this sign-in. */
  private ending: SessionState["ended"] = null;
  private coverTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly queries: QueryClient) {}

  readonly current = (): SessionState => this.state;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Comes when the phone has told who was signed in last, if anybody. The server may still have to be asked. */
  recalled = Promise.resolve();

  /** Restores the last sign-in, unless that is under way. Gives the function that ends the service. */
  start(): () => void {
    if (this.stopped) {
      this.stopped = false;
      setSessionLostHandler(this.lose);
      this.recalled = this.recall();
    }
    return () => {
      this.stopped = true;
      clearTimeout(this.coverTimer);
      setSessionLostHandler(null);
    };
  }

  readonly signIn = async (email: string, password: string): Promise<LoginChallenge | null> => {
    const answer = await login(email, password);
    if ("challenge" in answer) return answer.challenge;
    await this.enter(answer.user);
    return null;
  };

  readonly verifyCode = async (challengeId: string, code: string): Promise<void> => {
    await this.enter(await verifyLogin(challengeId, code));
  };

  readonly resendCode = resendLoginCode;

  readonly signInDemo = async (mode: DemoMode = "ENGINEER"): Promise<void> => {
    const account = await loginDemo(mode);
    await this.enter(account && { ...account, mustChangePassword: false, demo: true });
  };

  /** Work that waits on the phone stays there for this user's next sign-in. */
  readonly signOut = async (): Promise<void> => {
    this.restoring = false;
    this.ending = null;
    await unregisterFromPush();
    await stopNotificationChecks().catch(() => {});
    await logout();
    await this.leave();
  };

  /** The server has ended the sign-in. */
  private readonly lose = (): void => {
    this.restoring = false;
    // Also when the server has refused the profile, and not the token.
    void forgetTokens().catch(() => {});
    stopServices();
    void this.leave();
  };

  /** Without a user the screens close, and the phone's next one finds nothing of this one's. */
  private async leave(): Promise<void> {
    this.publish(null, { ready: true, ended: this.ending });
    this.queries.clear();
    await clearOfflineCache();
  }

  /** Takes over a change of the user's fleet branch, unless the new profile is not wanted. */
  readonly reloadBranch = async (isWanted = (_: SessionUser) => true): Promise<void> => {
    const signIn = currentSignIn();
    const user = await loadProfile();
    const isHis = () => signIn === currentSignIn() && !!this.state.user;
    if (isHis() && isWanted(user)) await this.changeBranch(() => (isHis() ? user : null));
  };

  /** Takes over the company's new time zone. */
  readonly changeTimeZone = (companyTimeZone: string): void => {
    const { user } = this.state;
    if (user) this.publish({ ...user, companyTimeZone });
  };

  private set(change: Partial<SessionState>): void {
    this.state = { ...this.state, ...change };
    for (const listener of this.listeners) listener();
  }

  private show(user: SessionUser | null, more: Partial<SessionState> = {}): void {
    setDisplayTimeZone(user?.companyTimeZone);
    setTokenOwner(user?.id ?? null);
    if (user) this.ending = endingOf(user);
    const { user: last, timeZoneEpoch } = this.state;
    const moved = last?.id === user?.id && last?.companyTimeZone !== user?.companyTimeZone;
    this.set({ ...more, user, timeZoneEpoch: timeZoneEpoch + (moved ? 1 : 0) });
    this.armCoverTimer();
  }

  private publish(user: SessionUser | null, more?: Partial<SessionState>): void {
    this.show(user, more);
    saveSessionUser(user && profileForDisk(user)).catch(() => {});
  }

  private async recall(): Promise<void> {
    const [token, saved] = await Promise.all([
      readRefreshToken().catch(() => null),
      readSessionUser().catch(() => null),
    ]);
    if (this.stopped) return;
    // A profile without a token: the server has ended the sign-in while no screen was there to say so.
    const wasSignedIn = token !== null || saved !== null;
    if (wasSignedIn) this.ending = endingOf(cachedProfile(saved));
    const plan = startPlan(token !== null, saved);
    if (plan.kind === "wait") {
      void this.restoreFirst(wasSignedIn);
      return;
    }
    this.restoring = true;
    const signIn = currentSignIn();
    const stale = () => this.stopped || !this.restoring || signIn !== currentSignIn();
    const restored = restoreSession();
    // His lists come with him, so that the first screen is drawn once, and whole.
    await inTime(COPY_MS, restoreOfflineCopy(this.queries, plan.user.id)).catch(() => {});
    if (stale()) return;
    this.show(plan.user, { ready: true });
    void this.restoreBehind(plan.user, restored, stale);
  }

  /** Nothing can be shown yet: the server decides who is signed in. */
  private async restoreFirst(wasSignedIn: boolean): Promise<void> {
    const signIn = currentSignIn();
    const result = await restoreSession();
    const user = result === "ok" ? await loadProfile().catch(() => null) : null;
    // Whoever signed in meanwhile stays.
    if (this.stopped || signIn !== currentSignIn()) return;
    if (result === "none" && wasSignedIn) this.lose();
    if (result === "ok") this.publish(user);
    if (result === "ok" && user) startServices(user);
    if (result === "offline") this.show(cachedProfile(await readSessionUser().catch(() => null)));
    this.set({ ready: true });
  }

  private async restoreBehind(
    saved: SessionUser,
    restored: ReturnType<typeof restoreSession>,
    stale: () => boolean,
  ): Promise<void> {
    const next = afterRestore(await restored);
    if (stale()) return;
    if (next === "sign-out") return this.lose();
    if (next === "load-profile") {
      try {
        const user = await loadProfile();
        if (stale()) return;
        // The branch may have been reloaded meanwhile.
        const changed = accountChanged(this.state.user ?? saved, user);
        if (changed) {
          this.queries.clear();
          await clearOfflineCache();
          if (stale()) return;
        }
        this.publish(user, { accountEpoch: this.state.accountEpoch + (changed ? 1 : 0) });
        startServices(user);
      } catch (failure) {
        if (stale()) return;
        if (afterProfileError(failure) === "sign-out") return this.lose();
      }
    }
    this.restoring = false;
  }

  /** Completes a sign-in that the server has accepted. */
  private async enter(account: SessionUser | null): Promise<void> {
    if (!account) return;
    const signIn = currentSignIn();
    this.restoring = false;
    // The server may have ended the last user's sign-in while the app was closed.
    if (this.state.user?.id !== account.id) stopServices();
    this.queries.clear();
    await clearOfflineCache();
    const { id, email, fullName, role, companyMode, mustChangePassword, demo } = account;
    const basics = { id, email, fullName, role, companyMode, mustChangePassword, ...(demo && { demo }) };
    const profile = await loadProfile().catch(() => null);
    // Somebody else has signed in meanwhile, and the tokens are his.
    if (signIn !== currentSignIn()) return;
    dropPendingSignIns();
    const user = { ...basics, ...profile };
    this.publish(user, { ready: true });
    startServices(user);
  }

  private async changeBranch(next: () => SessionUser | null): Promise<void> {
    await this.queries.cancelQueries();
    await clearOfflineCache();
    const user = next();
    if (!user) return;
    this.publish(user, { accountEpoch: this.state.accountEpoch + 1 });
    await this.queries.resetQueries();
  }

  /** A cover of another branch ends on the phone at its end time, with or without a network. */
  private armCoverTimer(): void {
    clearTimeout(this.coverTimer);
    const { user } = this.state;
    if (!user?.fleetCoverEndsAt || !user.fleetCoverBranchName) return;
    if (user.fleetCoverBranchName !== user.fleetBranchName) return;
    const ends = Date.parse(user.fleetCoverEndsAt);
    if (Number.isNaN(ends)) return;
    const delay = Math.min(Math.max(ends - Date.now(), 0), LONGEST_TIMER_MS);
    this.coverTimer = setTimeout(() => {
      if (ends > Date.now()) this.reloadBranch().catch(() => {});
      else this.changeBranch(() => (this.state.user === user ? withoutCover(user) : null));
    }, delay);
  }
}

/** Lets news reach the phone from now on, unless its user only looks around. */
function startServices(user: SessionUser): void {
  if (user.demo) return;
  registerForPush().catch(() => {});
  startNotificationChecks().catch(() => {});
}

/** The phone's next user must find no news of the last one, nor get any later. */
function stopServices(): void {
  void unregisterFromPush(false);
  void stopNotificationChecks().catch(() => {});
}

/** A visitor of the demo has no password for its account. */
const endingOf = (user: SessionUser | null) => ({
  email: user && !user.demo && !user.companyIsDemo ? user.email : "",
});

function withoutCover(user: SessionUser): SessionUser {
  const { fleetHomeBranchName, fleetCoverBranchName: _, fleetCoverEndsAt: __, ...rest } = user;
  return { ...rest, fleetBranchName: fleetHomeBranchName ?? null };
}
