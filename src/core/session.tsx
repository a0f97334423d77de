import { useQueryClient } from "@tanstack/react-query";
import { createContext, type ReactNode, useContext, useEffect, useState, useSyncExternalStore } from "react";
import { can, type Permission } from "@/model/account/rights";
import { SessionService } from "./sessionService";

const SessionContext = createContext<SessionService | null>(null);

export function SessionProvider({ children }: { children: ReactNode }) {
  const queries = useQueryClient();
  const [service] = useState(() => new SessionService(queries));
  useEffect(() => service.start(), [service]);
  return <SessionContext value={service}>{children}</SessionContext>;
}

/** The signed-in user, and every way in and out. */
export function useSession() {
  const service = useContext(SessionContext);
  if (!service) throw new Error("useSession вызван вне SessionProvider");
  const state = useSyncExternalStore(service.subscribe, service.current, service.current);
  const { signIn, verifyCode, resendCode, signInDemo, signOut, reloadBranch } = service;
  return { ...state, signIn, verifyCode, resendCode, signInDemo, signOut, reloadBranch };
}

/** Tells what the signed-in user may be offered. */
export function useCan(): (permission: Permission) => boolean {
  const { user } = useSession();
  return (permission) => user !== null && can(user.role, permission, user.companyMode);
}
