import type { SessionUser } from "@/model/account/sessionUser";

const WHEN_PRESENT = [
  "companyId",
  "companyTimeZone",
  "companyIsDemo",
  "hasIncomingClaims",
  "fleetBranchName",
  "fleetMechanics",
  "manufacturerBrands",
  "demo",
] as const;

/** The part of a user that is saved, so that the app opens at once and without a network. */
export function profileForDisk(user: SessionUser): SessionUser {
  const { id, email, fullName, role, companyMode, mustChangePassword } = user;
  const profile: SessionUser = { id, email, fullName, role, companyMode, mustChangePassword };
  for (const field of WHEN_PRESENT)
    if (user[field] !== undefined) Object.assign(profile, { [field]: user[field] });
  if (user.fleetCoverEndsAt && user.fleetCoverBranchName) {
    profile.fleetHomeBranchName = user.fleetHomeBranchName ?? null;
    profile.fleetCoverBranchName = user.fleetCoverBranchName;
    profile.fleetCoverEndsAt = user.fleetCoverEndsAt;
  }
  return profile;
}

/** The saved profile, or null when it is not fit to be shown. */
export function cachedProfile(value: unknown): SessionUser | null {
  if (typeof value !== "object" || value === null) return null;
  const { id, role, companyMode, fullName, email, mustChangePassword } = value as Record<string, unknown>;
  const named = [id, role, companyMode].every((text) => typeof text === "string" && text !== "");
  if (!named || typeof fullName !== "string") return null;
  return profileForDisk({
    ...(value as SessionUser),
    email: typeof email === "string" ? email : "",
    mustChangePassword: mustChangePassword === true,
  });
}

type StartPlan = { kind: "wait" } | { kind: "show"; user: SessionUser };

export function startPlan(hasRefreshToken: boolean, saved: unknown): StartPlan {
  const user = hasRefreshToken ? cachedProfile(saved) : null;
  return user ? { kind: "show", user } : { kind: "wait" };
}

export function afterRestore(result: "ok" | "none" | "offline"): "load-profile" | "keep" | "sign-out" {
  if (result === "ok") return "load-profile";
  return result === "offline" ? "keep" : "sign-out";
}

export function afterProfileError(status: number | undefined): "sign-out" | "keep" {
  return status === 401 ? "sign-out" : "keep";
}

/** Whether open screens belong to another account now. */
export function accountChanged(previous: SessionUser, next: SessionUser): boolean {
  return (
    previous.id !== next.id ||
    previous.role !== next.role ||
    previous.companyMode !== next.companyMode ||
    (previous.fleetBranchName ?? null) !== (next.fleetBranchName ?? null) ||
    Boolean(previous.companyId && next.companyId && previous.companyId !== next.companyId)
  );
}
