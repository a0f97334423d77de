import { createContext, type ReactNode, useContext, useSyncExternalStore } from "react";
import { can, type Permission } from "@/model/account/rights";
import type { SessionService, SessionState } from "./sessionService";

type Session = SessionState &
  Pick<
    SessionService,
    "signIn" | "verifyCode" | "resendCode" | "signInDemo" | "signOut" | "reloadBranch" | "changeTimeZone"
  >;

const SessionContext = createContext<Session | null>(null);

interface Props {
  service: SessionService;
  children: ReactNode;
}

export function SessionProvider({ service, children }: Props) {
  // Read here once: hundreds of elements on a screen ask for the user.
  const state = useSyncExternalStore(service.subscribe, service.current, service.current);
  const { signIn, verifyCode, resendCode, signInDemo, signOut, reloadBranch, changeTimeZone } = service;
  const ways = { signIn, verifyCode, resendCode, signInDemo, signOut, reloadBranch, changeTimeZone };
  const session = { ...state, ...ways };
  return <SessionContext value={session}>{children}</SessionContext>;
}

/** The signed-in user, and every way in and out. */
export function useSession(): Session {
  const session = useContext(SessionContext);
  if (!session) throw new Error("useSession вызван вне SessionProvider");
  return session;
}

/** Tells what the signed-in user may be offered. */
export function useCan(): (permission: Permission) => boolean {
  const { user } = useSession();
  return (permission) => user !== null && can(user.role, permission, user.companyMode);
}
