import type { Absence } from "@/model/staff/absences";

/** A permit that the request asks for, checked against an engineer's own on the planned date. */
export interface PermitCheck {
  title: string;
  state: "VALID" | "MISSING" | "EXPIRED";
}

/** An engineer as the server weighs him for one request. */
export interface ScoredEngineer {
  userId: string;
  fullName: string;
  score: number;
  reasons: string[];
  /** Attested on the machine's brand, or with the brand in his profile. */
  knowsBrand: boolean;
  attested: boolean;
  /** Requests closed on this brand within a year, and in all. */
  closedOnBrand: number;
  closedTotal: number;
  openNow: number;
  experienceYears: number | null;
  warnings: string[];
  absence: (Pick<Absence, "kind" | "endsOn"> & { label: string }) | null;
}

export interface AssignSuggestion extends ScoredEngineer {
  permitChecks: PermitCheck[];
}
