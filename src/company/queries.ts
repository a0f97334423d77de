import { at } from "@/core/at";
import { read } from "@/core/read";
import type { CompanySettings } from "@/model/company/companyBodies";

/** A place where the user's account is signed in. */
export interface SignedInDevice {
  id: string;
  device: string;
  /** The one in the user's hand. */
  current: boolean;
  startedAt: string;
  lastSeenAt: string;
}

export const signedInDevices = () => read<SignedInDevice[]>(["auth", "sessions"], at("auth", "sessions"));

export const companySettings = () =>
  read<CompanySettings>(["company", "settings"], at("company"), { staleTime: 5 * 60_000 });
