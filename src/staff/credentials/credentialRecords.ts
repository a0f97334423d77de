import type { CredentialKind, CredentialStatus } from "@/model/staff/credentials";

/** A proof of competence: a company's status at a maker, or an engineer's attestation or permit. */
export interface Credential {
  id: string;
  kind: CredentialKind;
  /** The engineer who holds it; nothing for a company's status. */
  userId: string | null;
  brand: string | null;
  title: string | null;
  number: string | null;
  /** YYYY-MM-DD; nothing without a term. */
  validUntil: string | null;
  status: CredentialStatus;
  expired: boolean;
  rejectReason: string | null;
  renewalOfId: string | null;
  /** The renewal that was sent for this one. */
  renewalId: string | null;
  replacedAt: string | null;
  document: { name: string; mime: string } | null;
}

export interface EngineerProfile {
  user: { fullName: string };
  profile: { experienceSince: number | null; brands: string[]; workKinds: string[] };
  stats: {
    closedTotal: number;
    closedYear: number;
    arrivalHours: number | null;
    returnRate: number | null;
    topBrands: { brand: string; count: number }[];
  };
  credentials: Credential[];
}
