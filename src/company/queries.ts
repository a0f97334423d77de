import { at } from "@/core/at";
import { read } from "@/core/read";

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
