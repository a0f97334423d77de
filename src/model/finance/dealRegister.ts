/*
 * Defines the request shapes of a deal register and of the handoff of its documents to accounting.
 * The register query fixes month, branch and page, and the archive query extends it with a scope
 * and request ids. Handoff and review bodies carry month and branch too, but name documents by
 * request, key and content version, so a mark refers to one exact content.
 */
import { z } from "zod";
import { instant, uuid } from "../server/fields";
import { type CodeOf, codes } from "../text/codes";
import { monthForm } from "./repairCosts";

const handoffs = codes({
  PENDING: "Ждёт передачи",
  HANDED: "Передано",
  CHANGED: "Нужно передать заново",
  ACCEPTED: "Принято бухгалтерией",
  RETURNED: "Возвращено бухгалтерией",
});
/** How far a document has gone towards the company's accounting. */
export const DOCUMENT_HANDOFF_LABELS = handoffs.labels;
export type DocumentHandoffState = CodeOf<typeof handoffs.codes>;

/**
 * Null counts as nothing to hand over; HANDED and ACCEPTED also give false, so a returned or
 * changed document is the one that comes round again.
 */
export const needsDocumentHandoff = (state: DocumentHandoffState | null): boolean =>
  state === "PENDING" || state === "CHANGED" || state === "RETURNED";

const branch = z.string().trim().min(1).max(200).optional();

export const dealRegisterQuerySchema = z.object({
  month: monthForm,
  branch,
  page: z.coerce.number().int().min(1).max(10_000).default(1),
});
export type DealRegisterQuery = z.input<typeof dealRegisterQuerySchema>;

/** One archive takes so many requests. */
export const ARCHIVE_REQUESTS_MAX = 20;
/** One mark takes so many documents. */
export const HANDOFF_DOCUMENTS_MAX = 60;

/**
 * The ids arrive as one comma-separated string. Twenty UUIDs of 36 characters with 19 commas take
 * 739, which fits the limit of 740. Duplicates are dropped before the count is checked, so naming
 * a request twice uses one place.
 */
export const dealRegisterArchiveSchema = dealRegisterQuerySchema.extend({
  scope: z.enum(["ALL", "UPDATES"]).default("ALL"),
  ids: z
    .string()
    .min(1)
    .max(740)
    .transform((text) => [...new Set(text.split(","))])
    .pipe(z.array(uuid).min(1).max(ARCHIVE_REQUESTS_MAX)),
});
export type DealRegisterArchiveQuery = z.input<typeof dealRegisterArchiveSchema>;

const documentSchema = z.strictObject({
  requestId: uuid,
  key: z.string().min(1).max(60),
  /** Of the content that is handed over. */
  version: z.string().regex(/^[0-9a-f]{64}$/),
});

export const documentHandoffSchema = z.strictObject({
  month: monthForm,
  branch,
  documents: z.array(documentSchema).min(1).max(HANDOFF_DOCUMENTS_MAX),
});
export type DocumentHandoffInput = z.input<typeof documentHandoffSchema>;

/**
 * Accepting works for 1 to 60 documents without a note. Returning needs exactly one document and a
 * note, and because the note is trimmed first, blanks alone don't count as a reason.
 */
export const documentReviewSchema = z
  .strictObject({
    month: monthForm,
    branch,
    decision: z.enum(["ACCEPTED", "RETURNED"]),
    note: z.string().trim().max(1000).optional(),
    documents: z
      .array(documentSchema.extend({ handedAt: instant }))
      .min(1)
      .max(HANDOFF_DOCUMENTS_MAX),
  })
  .refine(({ decision, documents, note }) => decision === "ACCEPTED" || (documents.length === 1 && !!note), {
    path: ["note"],
    message: "Выберите один документ и укажите причину возврата",
  });
export type DocumentReviewInput = z.input<typeof documentReviewSchema>;
