import type { z } from "zod";
import type { FailureCause } from "../requests/failures";
import type { claimMaterialsSchema } from "./claimBodies";
import type {
  ClaimDemand,
  ClaimEventKind,
  ClaimStatus,
  CompensationKind,
  ExpertiseState,
  ReturnStage,
} from "./claimCodes";
import type { CommercialWarrantySnapshot } from "./commercialBodies";
import type { CommercialRowDecision } from "./commercialWarranty";
import type { claimPromiseHistorySchema, compensationShipmentsSchema } from "./compensationBodies";
import type { claimShipmentInspectionSchema } from "./unitBodies";

// A claim to the maker of a machine, as the server keeps it and both sides read it. Days are YYYY-MM-DD, sums roubles.

export interface ClaimFields {
  equipment: {
    manufacturer: string;
    model: string;
    kind: string;
    inventoryNumber: string;
    serialNumber: string | null;
    commissionedAt: string | null;
    warrantyUntil: string | null;
  };
  failedAt: string;
  engineHours: number | null;
  failedUnit: string | null;
  failedPartNumber: string | null;
  failedPartSerial: string | null;
  failedPartBatch: string | null;
  failureCause: FailureCause | null;
}

export interface ClaimEvent {
  id: string;
  kind: ClaimEventKind;
  text: string | null;
  createdAt: string;
  document: { name: string; mime: string } | null;
  /** The line of a commercial repair that it is about. */
  commercialRowId?: string;
  /** What an answer added and put right. */
  materials?: z.infer<typeof claimMaterialsSchema>;
}

/** How far a unit is that the recipient sends back. */
export interface ReturnProgress {
  stage: ReturnStage;
  dueOn: string | null;
  overdue: boolean;
  reminded: boolean;
}

export type ShipmentInspection = z.infer<typeof claimShipmentInspectionSchema>;

/** The failed unit on its way to the recipient. */
export interface ClaimShipment {
  carrier: string;
  waybill: string | null;
  trackNumber: string | null;
  shippedAt: string;
  receivedAt: string | null;
  receivedNote: string | null;
  /** Goes back with each step of its review. */
  version: string;
  photoIds: string[];
  /** Set when it was sent from the replaced units of the request. */
  removedUnit: { name: string; serial: string | null } | null;
  /** Who can be given the examination. */
  experts?: { id: string; name: string }[];
  inspection: (ShipmentInspection & { photoIds?: string[] }) | null;
  /** From the decision to send it back on. */
  returnProgress: ReturnProgress | null;
}

/** What has come of a compensation, in its own unit. */
export interface CompensationFulfilment {
  /** None while the recipient decides on it. */
  agreed: number | null;
  received: number;
  remaining: number | null;
  dueOn: string | null;
  overdue: boolean;
  complete: boolean;
  canEscalate: boolean;
  escalatedAt: string | null;
  promises?: z.infer<typeof claimPromiseHistorySchema>;
  records: { id: string; on: string; quantity: number; reference: string | null }[];
}

export type CompensationShipment = z.infer<typeof compensationShipmentsSchema>[number];

export interface ClaimCompensation {
  id: string;
  kind: CompensationKind;
  description: string;
  hours: number | null;
  rate: number | null;
  amount: number | null;
  quantity: number | null;
  /** Where a part was taken into stock. */
  received: { warehouse: { id: string; name: string }; part: { article: string; unit: string } } | null;
  /** None when nobody follows it up. */
  fulfilment: CompensationFulfilment | null;
  shipments?: CompensationShipment[];
}

/** What a claim's history needs of the rows of a commercial repair. */
export interface ClaimWork {
  rows: { id: string; title: string }[];
}

/** To whom a claim goes; one outside the platform gets a letter. */
export interface ClaimRecipient {
  name: string;
  email: string | null;
  inKalvor: boolean;
}

export interface ManufacturerClaim {
  id: string;
  number: string;
  requestId: string;
  status: ClaimStatus;
  demand: ClaimDemand;
  demandAmount: number | null;
  /** The recipient only says whether the case is under warranty. */
  assessment: boolean;
  description: string;
  manufacturer: ClaimRecipient;
  /** Of the machine. */
  ownerName: string;
  /** Who files it. */
  owner: { companyName: string };
  sentAt: string | null;
  /** While an answer is due. */
  deadlineAt: string | null;
  overdue: boolean;
  /** What keeps a draft from being sent. */
  issues: string[];
  /** The oldest first. */
  events: ClaimEvent[];
  compensations: ClaimCompensation[];
  compensationTotal: number;
  shipment: ClaimShipment | null;
  /** Told to the recipient while he has the unit to examine. */
  expertiseState?: ExpertiseState | null;
  partRequested: boolean;
  photoIds: string[];
  /** Of the page on which a maker outside the platform can answer. */
  inviteToken: string | null;
  /** The lines of a commercial repair that it is about. */
  commercialWork: CommercialWarrantySnapshot | null;
  commercialDecisions?: CommercialRowDecision[];
  /** Of the decisions: goes back with new ones. */
  commercialDecisionVersion?: string;
  fields: ClaimFields;
}

/** Where the claim of a machine's owner would go. */
export interface ClaimRouting {
  status: "READY" | "MULTIPLE_DEALERS" | "NO_RECIPIENT" | (string & {});
  recipientName: string;
}

/** What a new claim starts from. */
export interface ClaimPrefill {
  brand: string;
  manufacturer: ClaimRecipient | null;
  ownerName: string;
  description: string;
  demandAmount: number | null;
  /** Of the request. */
  photos: { id: string }[];
  fields: Pick<ClaimFields, "engineHours" | "failedPartNumber" | "failedPartBatch"> & {
    equipment: Pick<ClaimFields["equipment"], "serialNumber" | "commissionedAt">;
  };
}

/** The claim of a request. */
export interface RequestManufacturerClaim {
  /** The request can't be closed before the maker has decided. */
  required: boolean;
  claim: ManufacturerClaim | null;
  routing: ClaimRouting | null;
  prefill: ClaimPrefill;
}

/** The claim as its recipient on the platform sees it. */
export interface ClaimPreview {
  claim: ManufacturerClaim;
  recipientName: string;
  /** What he would miss. */
  issues: string[];
  /** Photos that he can't open. */
  missingPhotos: number;
}

/** What a claim tells its recipient. */
export type ClaimDetails = Pick<
  ManufacturerClaim,
  "ownerName" | "owner" | "fields" | "demand" | "demandAmount" | "description"
>;

/** The claim of a machine's owner, before it is sent. */
export interface FleetClaimPreview {
  recipientName: string;
  details: ClaimDetails;
  photoIds: string[];
  priorRepairDocument: string | null;
}

export interface ClaimCompensationTotal {
  kind: CompensationKind;
  agreed: number;
  received: number;
  overdue: number;
  /** Compensations without a quantity. */
  unknown?: number;
  overdueUnknown?: number;
  inTransit?: number;
  disputed?: number;
  confirmed?: number;
}

export interface ClaimCompensationRow {
  id: string;
  requestId: string;
  claimNumber: string;
  description: string;
  kind: CompensationKind;
  remaining: number | null;
  dueOn: string | null;
  overdue: boolean;
}

export interface ClaimCompensationSummary {
  /** A maker has more rows than the answer holds. */
  truncated: boolean;
  manufacturers: {
    id: string;
    name: string;
    totals: ClaimCompensationTotal[];
    rows: ClaimCompensationRow[];
  }[];
}
