import { at } from "@/core/at";
import { read } from "@/core/read";
import type { CompanySettings } from "@/model/company/companyBodies";
import type { CompanyProfile } from "./contractor/contractorRules";
import type { OnboardingCounts } from "./onboarding/onboardingSteps";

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

export const companyProfile = () => read<CompanyProfile>(["company", "profile"], at("company", "profile"));

/** What the company has set up so far. */
export const companyOnboarding = () =>
  read<OnboardingCounts>(["company", "onboarding"], at("company", "onboarding"));
