import type { Role } from "@/model/company/companies";

export interface PassVehicle {
  make: string;
  model: string;
  color: string;
  plate: string;
}

/** One of the company's people, as those see him who order passes. */
export interface PassPerson {
  userId: string;
  fullName: string;
  role: Role;
  /** His passport is known. */
  filled: boolean;
  vehicle: PassVehicle | null;
}

/** What everybody may know of a user's pass data. */
export interface PassSummary {
  filled: boolean;
  passportMasked: string | null;
  vehicle: PassVehicle | null;
  /** An administrator marked the consent, not the user himself. */
  consentByAdmin: boolean;
  consentAt: string;
}

export interface Passport {
  series: string;
  number: string;
  issuedBy: string;
  /** YYYY-MM-DD. */
  issuedAt: string | null;
  divisionCode: string;
}

/** The whole. It is asked for only when shown, and kept nowhere but on the screen. */
export interface PassData {
  birthDate: string | null;
  passport: Passport | null;
  vehicle: PassVehicle | null;
}
