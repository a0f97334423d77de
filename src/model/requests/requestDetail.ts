import { z } from "zod";
import { customerRatingDtoSchema } from "../exchange/customerRating";
import {
  listingSummarySchema,
  requestAgreementSchema,
  requestContractorInfoSchema,
  requestSourceInfoSchema,
} from "../exchange/exchangeDeals";
import { PART_SOURCES } from "../parts/partSources";
import { partsWaitDtoSchema } from "../parts/partsWait";
import { instant, money, userRefSchema, uuid, vatRate } from "../server/fields";
import { requestTemplateSnapshotSchema } from "../templates/templates";
import { offerScopeSchema } from "./actParts";
import { additionDtoSchema, additionTermsDtoSchema } from "./additions";
import { archiveFileDtoSchema } from "./archiveFiles";
import { claimDtoSchema } from "./claims";
import { FAILURE_CAUSES } from "./failures";
import { replacedUnitsSchema } from "./replacedUnits";
import { PRIORITIES, REQUEST_STATUSES, REQUEST_TYPES } from "./requestCodes";
import { PHOTO_KINDS } from "./requestPhotos";
import { customerSignatureDtoSchema } from "./signatures";
import { TRANSITION_CODES } from "./transitions";

const requestPartSchema = z.strictObject({
  id: uuid,
  name: z.string(),
  article: z.string().nullable(),
  quantity: z.number(),
  unit: z.string(),
  unitPrice: money.nullable(),
  source: z.enum(PART_SOURCES).nullable(),
  warehouseId: uuid.nullable(),
  warehouseName: z.string().nullable(),
  partId: uuid.nullable(),
  lotId: uuid.optional(),
  unitCost: money.nullable(),
  suggestedPrice: money.nullable(),
  /** A part from a warehouse without this date still has to be collected there. */
  issuedAt: instant.nullable(),
});
export type RequestPart = z.infer<typeof requestPartSchema>;

const requestPhotoSchema = z.strictObject({
  id: uuid,
  url: z.string(),
  caption: z.string().nullable(),
  takenAt: instant,
  sizeBytes: z.int(),
  kind: z.enum(PHOTO_KINDS),
  /** The server holds a reduced copy that came over a slow link; the full-size file follows. */
  light: z.boolean(),
});
export type RequestPhoto = z.infer<typeof requestPhotoSchema>;

const requestHistoryEntrySchema = z.strictObject({
  id: uuid,
  fromStatus: z.enum(REQUEST_STATUSES).nullable(),
  toStatus: z.enum(REQUEST_STATUSES),
  kind: z.enum(["TRANSITION", "EDIT"]),
  actor: userRefSchema,
  comment: z.string().nullable(),
  createdAt: instant,
});
export type RequestHistoryEntry = z.infer<typeof requestHistoryEntrySchema>;

/** The earlier closed request that this one repeats. */
export const repeatOfDtoSchema = z.strictObject({
  id: uuid,
  number: z.string(),
  closedAt: instant,
  engineer: z.string().nullable(),
});
export type RepeatOf = z.infer<typeof repeatOfDtoSchema>;

/** A work type frozen on the request. Without `version` it counts as version 1. */
export const requestWorkTypeDtoSchema = requestTemplateSnapshotSchema
  .partial({ version: true, parts: true, controlSteps: true })
  .extend({
    /** A newer published version that the request may switch to. */
    latest: requestTemplateSnapshotSchema.optional(),
    /** A version on trial before it is published. */
    pilot: z
      .object({
        version: z.int(),
        state: z.enum(["AVAILABLE", "BLOCKED", "RUNNING", "READY", "CANCELLED"]),
        canManage: z.boolean().optional(),
      })
      .optional(),
  });
export type RequestWorkType = z.infer<typeof requestWorkTypeDtoSchema>;

const diagnosticsSchema = z.object({
  failedUnit: z.string().nullable(),
  symptom: z.string().nullable(),
  code: z.string().nullable(),
  canEdit: z.boolean(),
  canConfirm: z.boolean().optional(),
  resolution: z
    .object({ checks: z.string(), cause: z.string(), solution: z.string(), confirmedAt: z.string() })
    .optional(),
});

const equipmentSchema = z.strictObject({
  id: uuid,
  inventoryNumber: z.string(),
  manufacturer: z.string(),
  model: z.string(),
  kind: z.string(),
  year: z.int().nullable(),
  engineHours: z.number(),
  serviceIntervalHours: z.number().nullable(),
  lastServiceHours: z.number().nullable(),
});

const siteSchema = z.strictObject({
  id: uuid,
  name: z.string(),
  address: z.string().nullable(),
  /** For a site that admits only with a pass: how many days ahead it is ordered, and from whom. */
  pass: z.strictObject({ leadDays: z.int(), contact: z.string().nullable() }).nullable(),
});

const clientSchema = z.strictObject({
  id: uuid,
  name: z.string(),
  contactName: z.string().nullable(),
  phone: z.string().nullable(),
  address: z.string().nullable(),
});

const colleague = { id: uuid, fullName: z.string(), phone: z.string().nullable() };

/** A request as its card reads it. */
export const requestDetailSchema = z.strictObject({
  id: uuid,
  number: z.string(),
  title: z.string(),
  status: z.enum(REQUEST_STATUSES),
  statusLabel: z.string(),
  type: z.enum(REQUEST_TYPES),
  priority: z.enum(PRIORITIES),
  /** The company that does the work when it is not the user's own. */
  contractorName: z.string().nullable(),
  onExchange: z.boolean(),
  plannedAt: instant.nullable(),
  createdAt: instant,
  isOverdue: z.boolean(),
  awaitingPrepayment: z.boolean(),
  fromJournal: z.boolean(),
  description: z.string(),
  diagnostics: diagnosticsSchema.optional(),
  equipment: equipmentSchema,
  site: siteSchema,
  /** When the pass request for this job was produced. */
  passIssuedAt: instant.nullable(),
  passReceived: z
    .strictObject({
      number: z.string(),
      validUntil: z.string(),
      /** Another request under which the pass was issued. */
      requestNumber: z.string().nullable(),
    })
    .nullable(),
  partsWait: partsWaitDtoSchema.nullable(),
  customerRating: customerRatingDtoSchema.nullable(),
  repeatOf: repeatOfDtoSchema.nullable(),
  workTypes: z.array(requestWorkTypeDtoSchema),
  /** None when the machine is the company's own. */
  client: clientSchema.nullable(),
  createdBy: userRefSchema,
  assignedTo: z.strictObject({ ...colleague, isActive: z.boolean() }).nullable(),
  assignedAt: instant.nullable(),
  assigneeSeenAt: instant.nullable(),
  acceptedAt: instant.nullable(),
  arrivedAt: instant.nullable(),
  completedAt: instant.nullable(),
  closedAt: instant.nullable(),
  cancelledAt: instant.nullable(),
  cancelReason: z.string().nullable(),
  returnReason: z.string().nullable(),
  engineerReport: z.string().nullable(),
  engineerHours: z.number().nullable(),
  /** The engineer's results were corrected afterwards. */
  corrected: z.strictObject({ at: instant, by: z.string() }).nullable(),
  equipmentHoursAtWork: z.number().nullable(),
  claim: claimDtoSchema.nullable(),
  failure: z.strictObject({ unit: z.string(), cause: z.enum(FAILURE_CAUSES).nullable() }).nullable(),
  customerSignature: customerSignatureDtoSchema.nullable(),
  /** Planned for the work; after completion, the parts used. */
  parts: z.array(requestPartSchema),
  laborRate: money.nullable(),
  vatRate: vatRate.nullable(),
  photos: z.array(requestPhotoSchema),
  /** As the customer stated them when the request was made. */
  reportedEngineHours: z.number().nullable(),
  plannedHours: z.number().nullable(),
  /** Permits that the site and the work types ask for, beside the request's own. */
  inheritedPermits: z.array(z.string()).optional(),
  requiredPermits: z.array(z.string()).optional(),
  contactName: z.string().nullable(),
  contactPhone: z.string().nullable(),
  agreement: requestAgreementSchema.nullable(),
  additions: z.array(additionDtoSchema),
  repairMedia: z.array(archiveFileDtoSchema),
  additionTerms: additionTermsDtoSchema.nullable(),
  /** Handed in by a contractor outside the platform, like the price after it. */
  externalAct: z.strictObject({ name: z.string(), mime: z.string() }).nullable(),
  externalPrice: money.nullable(),
  assignedBy: z.strictObject(colleague).nullable(),
  /** The assignee declined the job. */
  declined: z.strictObject({ by: userRefSchema, reason: z.string(), at: instant }).nullable(),
  history: z.array(requestHistoryEntrySchema),
  act: z.strictObject({ id: uuid, number: z.string(), createdAt: instant }).nullable(),
  /** The steps that this user may take now. */
  availableTransitions: z.array(z.enum(TRANSITION_CODES)),
  editable: z.boolean(),
  listing: listingSummarySchema.nullable(),
  /** What the awarded exchange offer covers. */
  exchangeScope: offerScopeSchema.optional(),
  /** The request's parts that the exchange price includes. */
  includedActParts: z.array(uuid).optional(),
  replacedUnits: replacedUnitsSchema.shape.items.optional(),
  /** On the customer's request: the exchange contractor and its work. */
  contractor: requestContractorInfoSchema.nullable(),
  /** On the contractor's request: the customer's side. */
  source: requestSourceInfoSchema.nullable(),
  /** The record's version. */
  updatedAt: instant,
});
export type RequestDetail = z.infer<typeof requestDetailSchema>;
