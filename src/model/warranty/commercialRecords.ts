import type { ClaimStatus } from "./claimCodes";
import type { ManufacturerClaim } from "./claimRecords";
import type {
  CommercialActReview,
  CommercialMatchReview,
  CommercialWarrantyMarkRecord,
  CommercialWarrantyRow,
  CommercialWarrantySnapshot,
} from "./commercialBodies";
import type { CommercialMatchIssue, CommercialRowChange } from "./commercialWarranty";

// The warranty part of a commercial repair as the server answers it.

/** What the engineer at the site can mark. */
export interface CommercialWarrantyFieldData {
  /** Of the rows. */
  version: string;
  rows: CommercialWarrantyRow[];
  photos: {
    id: string;
    /** The queued photo that it was on the phone. */
    uploadKey?: string | null;
  }[];
  mark: CommercialWarrantyMarkRecord | null;
}

/** What is to be compared since the act of a sent claim's request has changed. */
export interface CommercialActReconciliation {
  version: string;
  actChanged: boolean;
  /** The act's number at the last comparison, or else when the claim was sent. */
  before: string | null;
  current: string | null;
  rows: { id: string; title: string; change: CommercialRowChange }[];
}

/** What a dispatcher makes a claim of, and how far the claim is. */
export interface CommercialWarrantyData {
  /** Of the rows. */
  sourceVersion: string;
  /** Of the draft. */
  claimVersion: string | null;
  rows: CommercialWarrantyRow[];
  photos: { id: string }[];
  mark: CommercialWarrantyMarkRecord | null;
  /** Why nobody can get the claim. */
  issue: CommercialMatchIssue | null;
  maker: { name: string } | null;
  actNumber: string | null;
  engineHours: number | null;
  claim: ManufacturerClaim | null;
  reconciliation: CommercialActReconciliation | null;
  actReview: CommercialActReview | null;
}

/** A request whose machine the platform can't find at a factory. */
export interface CommercialAttentionItem {
  requestId: string;
  number: string;
  issue: CommercialMatchIssue;
  manufacturer: string;
  serialNumber: string | null;
  equipmentId: string;
  review: CommercialMatchReview | null;
}

export interface CommercialMatchData {
  review: CommercialMatchReview | null;
  /** Who can be made responsible. */
  staff: { id: string; name: string }[];
  /** Of the request. */
  photoIds: string[];
  canAskFactory: boolean;
}

/** What a service asks a factory about a machine. */
export interface FactoryMatchReviewItem {
  requestId: string;
  version: string;
  number: string;
  manufacturer: string;
  serialNumber: string | null;
  note: string;
  hasPhoto: boolean;
  answer: string | null;
}

/** A claim that a service has made of a commercial repair, on the factory's card of the machine. */
export interface EquipmentCommercialClaim {
  id: string;
  number: string;
  status: ClaimStatus;
  work: CommercialWarrantySnapshot;
}
