import type { SessionUser } from "@/model/account/sessionUser";
import { ApiError } from "./errors";

type Optional = {
  [Field in keyof SessionUser]-?: undefined extends SessionUser[Field] ? Field : never;
}[keyof SessionUser];

const isText = (value: unknown) => typeof value === "string";
const isTextOrNone = (value: unknown) => value === null || isText(value);
const isFlag = (value: unknown) => typeof value === "boolean";

const CAN_BE_READ: Record<Optional, (value: unknown) => boolean> = {
  companyId: isText,
  companyTimeZone: isText,
  companyIsDemo: isFlag,
  hasIncomingClaims: isFlag,
  fleetBranchName: isTextOrNone,
  fleetHomeBranchName: isTextOrNone,
  fleetCoverBranchName: isText,
  fleetCoverEndsAt: isText,
  fleetMechanics: isFlag,
  manufacturerBrands: (value) => Array.isArray(value) && value.every(isText),
  demo: isFlag,
  platformAdmin: isFlag,
};

/** The user whom an answer or a saved text describes, without the fields that can't be read; null when it shows none. */
export function profileOf(value: unknown): SessionUser | null {
  if (typeof value !== "object" || value === null) return null;
  const { id, role, companyMode, fullName, email, mustChangePassword } = value as SessionUser;
  if (![id, role, companyMode].every((text) => isText(text) && text) || !isText(fullName)) return null;
  const readable = Object.entries(CAN_BE_READ).flatMap(([field, canBeRead]) => {
    const given = (value as Record<string, unknown>)[field];
    return canBeRead(given) ? [[field, given]] : [];
  });
  return {
    id,
    email: isText(email) ? email : "",
    fullName,
    role,
    companyMode,
    mustChangePassword: mustChangePassword === true,
    ...Object.fromEntries(readable),
  };
}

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
  const user = profileOf(value);
  return user && profileForDisk(user);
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

/** Only the platform's own word ends a sign-in that it has just renewed. */
export function afterProfileError(failure: unknown): "sign-out" | "keep" {
  return failure instanceof ApiError && failure.code === "UNAUTHENTICATED" ? "sign-out" : "keep";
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
