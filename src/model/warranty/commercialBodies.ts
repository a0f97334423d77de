import { z } from "zod";
import { FAILURE_CAUSES } from "../requests/failures";
// Sets the language of the messages.
import "../server/bodyFields";
import { instantWithOffset, unique, uuid } from "../server/fields";
import { CLAIM_LIMITS } from "./claimCodes";
import { COMMERCIAL_ACT_STATES, COMMERCIAL_WARRANTY_MAX_ROWS } from "./commercialWarranty";

// The warranty part of a commercial repair: what the service and the factory send, and what the server keeps.

const { MAX_PHOTOS, DESCRIPTION_MIN, DESCRIPTION_MAX } = CLAIM_LIMITS;

const CHOOSE_PHOTOS = "Выберите фото из заявки";
const ONE_ROW = "Каждую строку можно выбрать один раз";
const ONE_PHOTO = "Каждое фото можно выбрать один раз";
const HOURS = "Укажите моточасы целым числом от 0 до 1 000 000";

const rowId = z.string().min(1).max(80);
/** Issued with the rows that a form is built from; goes back unchanged. */
const version = z.string().regex(/^[0-9a-f]{64}$/, "Обновите данные заявки");
const uploadKey = z.string().regex(/^[A-Za-z0-9_-]{8,100}$/);
const note = z
  .string()
  .trim()
  .min(3, "Комментарий — не меньше 3 знаков")
  .max(1500, "Комментарий — не больше 1500 знаков");
const description = z
  .string()
  .trim()
  .min(DESCRIPTION_MIN, `Опишите дефект и работы — не меньше ${DESCRIPTION_MIN} знаков`)
  .max(DESCRIPTION_MAX, `Описание — не больше ${DESCRIPTION_MAX} знаков`);

const own = (id: string) => id;
const rowIds = unique(rowId, COMMERCIAL_WARRANTY_MAX_ROWS, own, ONE_ROW).min(1, "Выберите работы из заявки");
const photoIds = unique(uuid, MAX_PHOTOS, own, ONE_PHOTO);

const rowSchema = z.object({
  id: rowId,
  kind: z.enum(["WORK", "PART"]),
  title: z.string().min(1),
  quantity: z.number().nullable(),
  unit: z.string().nullable(),
  act: z.enum(COMMERCIAL_ACT_STATES),
});
/** A work or a part of a commercial request. */
export type CommercialWarrantyRow = z.infer<typeof rowSchema>;

const rows = z.array(rowSchema).min(1).max(COMMERCIAL_WARRANTY_MAX_ROWS);
const rowRevisions = z.record(rowId, z.string());

/** What the engineer marks at the site. */
export const commercialWarrantyMarkInputSchema = z
  .strictObject({
    version,
    rowIds,
    photoIds,
    /** Photos by what they are or were uploaded under, also while they wait for that. */
    photoUploadKeys: unique(uploadKey, MAX_PHOTOS, own, ONE_PHOTO).optional(),
    submissionId: uploadKey.optional(),
    description,
  })
  .refine(
    ({ photoIds, photoUploadKeys = [] }) => {
      const count = photoIds.length + photoUploadKeys.length;
      return count >= 1 && count <= MAX_PHOTOS;
    },
    { path: ["photoIds"], error: CHOOSE_PHOTOS },
  );
export type CommercialWarrantyMark = z.infer<typeof commercialWarrantyMarkInputSchema>;

/** The last mark of a request. */
export const commercialWarrantyMarkSchema = z.object({
  photoIds: z.array(uuid),
  description: z.string(),
  /** As they were when they were marked. */
  rows,
  by: z.string(),
  at: instantWithOffset,
  submissionId: z.string().optional(),
  submissionHash: z.string().optional(),
});
export type CommercialWarrantyMarkRecord = z.infer<typeof commercialWarrantyMarkSchema>;

const failure = {
  failedUnit: z
    .string()
    .trim()
    .min(2, "Отказавший узел — не меньше 2 знаков")
    .max(200, "Отказавший узел — не больше 200 знаков"),
  failureCause: z.enum(FAILURE_CAUSES, "Укажите причину"),
  engineHours: z.int(HOURS).min(0, HOURS).max(1_000_000, HOURS),
};

/** The draft of the claim that a dispatcher makes of it. */
export const commercialWarrantyInputSchema = z.strictObject({
  sourceVersion: version,
  claimVersion: instantWithOffset.nullable(),
  rowIds,
  photoIds: photoIds.min(1, CHOOSE_PHOTOS),
  description,
  ...failure,
});
export type CommercialWarrantyInput = z.infer<typeof commercialWarrantyInputSchema>;

/** The rows as the claim holds them, whatever becomes of the request. */
export const commercialWarrantySnapshotSchema = z.object({
  sourceVersion: version,
  ...failure,
  requestNumber: z.string(),
  actNumber: z.string().nullable(),
  actRevision: z.string().nullish(),
  rowRevisions: rowRevisions.optional(),
  lineDecisionsEnabled: z.boolean().optional(),
  completedAt: instantWithOffset,
  rows,
});
export type CommercialWarrantySnapshot = z.infer<typeof commercialWarrantySnapshotSchema>;

/** The service has set the act against the sent claim. */
export const commercialActReviewInputSchema = z.object({
  version,
  note: z.string().trim().max(1500, "Комментарий — не больше 1500 знаков").default(""),
});
export type CommercialActReviewInput = z.input<typeof commercialActReviewInputSchema>;

export const commercialActReviewSchema = z.object({
  by: z.string(),
  at: instantWithOffset,
  note: z.string(),
  actNumber: z.string().nullable(),
  actRevision: z.string().nullable(),
  rows: z.array(rowSchema),
  rowRevisions,
});
export type CommercialActReview = z.infer<typeof commercialActReviewSchema>;

const match = <A extends string>(action: A) =>
  z.object({
    action: z.literal(action),
    /** None before the first step. */
    version: uuid.nullable(),
    note,
    assigneeId: uuid,
    photoId: uuid.nullable(),
  });

/** A step in finding out which machine of the factory it is. */
export const commercialMatchReviewInputSchema = z.discriminatedUnion("action", [
  match("ASSIGN"),
  match("ASK_FACTORY"),
  z.object({ action: z.literal("ANSWER_FACTORY"), version: uuid, note }),
]);
export type CommercialMatchReviewInput = z.infer<typeof commercialMatchReviewInputSchema>;

export const commercialMatchReviewSchema = z.object({
  version: uuid,
  status: z.enum(["IN_REVIEW", "AWAITING_FACTORY", "FACTORY_REPLIED"]),
  assignee: z.object({ id: uuid, name: z.string() }),
  /** Of the machine's plate. */
  photoId: uuid.nullable(),
  /** What is to be verified. */
  note: z.string(),
  answer: z.string().nullable(),
  factoryId: uuid.nullable(),
  /** As on the request's machine. */
  manufacturer: z.string(),
  serialNumber: z.string().nullable(),
});
export type CommercialMatchReview = z.infer<typeof commercialMatchReviewSchema>;

const rowDecision = z.object({ rowId, decision: z.enum(["ACCEPTED", "REJECTED", "INFO_REQUESTED"]), note });

/** What the factory decides on the rows of a claim. */
export const commercialRowDecisionInputSchema = z.object({
  version: instantWithOffset,
  rows: unique(
    rowDecision,
    COMMERCIAL_WARRANTY_MAX_ROWS,
    (row) => row.rowId,
    "У каждой позиции должно быть одно решение",
  ).min(1),
});
export type CommercialRowDecisionInput = z.infer<typeof commercialRowDecisionInputSchema>;
