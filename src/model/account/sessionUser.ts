import type { CompanyMode, Role } from "../company/companies";

/** The signed-in user, as the server describes him to the app. */
export interface SessionUser {
  id: string;
  email: string;
  fullName: string;
  role: Role;
  companyMode: CompanyMode;
  /** An administrator issued the password: the app leads only to changing it. */
  mustChangePassword: boolean;
  companyId?: string;
  companyTimeZone?: string;
  companyIsDemo?: boolean;
  hasIncomingClaims?: boolean;
  /** The branch in which the user works now; none: bound to no branch. */
  fleetBranchName?: string | null;
  /** The user's own branch while he covers another. */
  fleetHomeBranchName?: string | null;
  fleetCoverBranchName?: string;
  fleetCoverEndsAt?: string;
  fleetMechanics?: boolean;
  manufacturerBrands?: string[];
  demo?: boolean;
  /** Never saved on the phone. */
  platformAdmin?: boolean;
}
