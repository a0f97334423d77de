/*
 * Checks and normalises what is sent about a claim: the draft, the answer to it, the reply to a
 * question, the grounds for ending it and the queries of its lists. Fields are trimmed and
 * converted from form text first; rules that span several fields then read the converted values.
 * The two answer schemas share their decision, compensations and part flag, so a change to one of
 * these affects both the letter and the platform answer.
 */
import { z } from "zod";
import { clearable, emailText, fromJson, fromText } from "../server/bodyFields";
import { instantWithOffset, uuid } from "../server/fields";
import {
  CLAIM_DEMANDS,
  CLAIM_FILTERS,
  CLAIM_INFO_ITEMS,
  CLAIM_LIMITS,
  CLAIM_REPLY_FIELDS,
  COMPENSATION_KINDS,
} from "./claimCodes";
import { letterDay, marking, NO_NUMBER, named, positive } from "./claimFields";
import { claimInfoRequestText } from "./claimRules";

// The steps of a claim to a machine's maker, as they are sent, and the queries of its lists.

const { DESCRIPTION_MIN, DESCRIPTION_MAX, MAX_PHOTOS } = CLAIM_LIMITS;
/**
 * Caps both the sum demanded in a draft and the amount of a single compensation.
 */
const MAX_ROUBLES = 99_999_999;
const TOO_SHORT = "Не меньше 10 знаков";

/** What an accepted claim grants. */
export const compensationSchema = z
  .object({
    kind: z.enum(COMPENSATION_KINDS, "Укажите вид компенсации"),
    description: named(200, "Что компенсируют"),
    hours: positive(10_000, NO_NUMBER),
    rate: positive(1_000_000, NO_NUMBER),
    amount: positive(MAX_ROUBLES, NO_NUMBER),
    quantity: fromText(z.number().positive(NO_NUMBER).max(1_000_000).multipleOf(0.01)).nullish(),
  })
  .superRefine(({ kind, hours, rate, amount }, context) => {
    const refuse = (field: string, message: string) =>
      context.addIssue({ code: "custom", path: [field], message });
    // An omitted figure has already become null through its default, so comparing with null covers
    // both cases. A PART needs no figures at all.
    if (kind === "MONEY" && amount === null) refuse("amount", "Укажите сумму");
    // The message goes to the hours even when only the rate is missing: hours 2 without a rate is
    // refused under "hours".
    if (kind === "LABOR" && (hours === null || rate === null)) refuse("hours", "Укажите часы и ставку");
  });
/**
 * The parsed form, despite the name: hours, rate and amount are present as a number or null, while
 * quantity may be missing.
 */
export type CompensationInput = z.output<typeof compensationSchema>;

/**
 * Takes an array or, from a form, its JSON text. A missing list becomes empty, so the rules below
 * can read its length without a check.
 */
const compensations = z.preprocess(fromJson, z.array(compensationSchema).max(10).default([]));

/** Ticked or not, in a form or in JSON. */
const flag = z
  .unknown()
  .optional()
  .transform((value) => value === true || value === "true");

const engineHours = z.int().min(0).max(1_000_000);

/**
 * Optional details that are left out come through as null, not undefined. The demand is limited to
 * CLAIM_DEMANDS, which lacks ASSESSMENT, so a filer can't send that one.
 */
export const claimDraftSchema = z.object({
  manufacturerName: named(200, "Укажите производителя"),
  manufacturerEmail: clearable(emailText("Неверный e-mail").pipe(z.string().max(200))).default(null),
  ownerName: named(200, "Укажите владельца техники"),
  description: z
    .string()
    .trim()
    .min(DESCRIPTION_MIN, `Опишите отказ — не меньше ${DESCRIPTION_MIN} знаков`)
    .max(DESCRIPTION_MAX, `Не больше ${DESCRIPTION_MAX} знаков`),
  demand: z.enum(CLAIM_DEMANDS, "Укажите требование"),
  demandAmount: positive(MAX_ROUBLES, "Сумма больше нуля"),
  /** Photos of the request. */
  photoIds: z.array(uuid).max(MAX_PHOTOS, `Не больше ${MAX_PHOTOS} фото`),
  equipmentSerial: marking(100),
  commissionedAt: letterDay.nullable().default(null),
  failedPartNumber: marking(100),
  failedPartBatch: marking(100),
  engineHours: engineHours.nullable().default(null),
});
/**
 * The shape before parsing, in which fields with a default may be left out.
 */
export type ClaimDraftInput = z.input<typeof claimDraftSchema>;

const decision = z.enum(["ACCEPTED", "REJECTED", "INFO_REQUESTED"], "Укажите ответ производителя");

/** The letter of a maker outside the platform, entered by the filer. */
export const claimAnswerSchema = z
  .object({
    decision,
    text: z.string().trim().min(10, TOO_SHORT).max(3000),
    compensations,
    partRequested: flag,
    letterDate: letterDay,
  })
  .refine(({ decision, compensations }) => decision !== "ACCEPTED" || compensations.length > 0, {
    path: ["compensations"],
    message: "Принятая рекламация — укажите компенсацию",
  });

/** The answer of a recipient on the platform. */
export const claimDecideSchema = z
  .object({
    decision,
    text: z.string().trim().max(3000),
    compensations,
    partRequested: flag,
    /** Tells whether the case is under warranty, and grants nothing. */
    assessmentOnly: z.boolean().optional(),
    requestedItems: z.array(z.enum(CLAIM_INFO_ITEMS)).max(5).optional(),
    /** The line of a commercial repair that he asks about. */
    commercialRowId: z.string().min(1).max(80).optional(),
  })
  .superRefine((body, context) => {
    const { decision, text, compensations, assessmentOnly, requestedItems, commercialRowId } = body;
    const refuse = (field: string, message: string) =>
      context.addIssue({ code: "custom", path: [field], message });
    const asks = decision === "INFO_REQUESTED";
    if (commercialRowId !== undefined && !asks)
      refuse("commercialRowId", "Строку можно указать в запросе данных");
    // This flag turns the rule on compensations round: an assessment must be ACCEPTED with an
    // empty list, while any other acceptance needs at least one entry.
    if (assessmentOnly) {
      if (decision !== "ACCEPTED" || compensations.length > 0)
        refuse("assessmentOnly", "Оценка выезда не включает компенсацию");
    } else if (decision === "ACCEPTED" && compensations.length === 0) {
      refuse("compensations", "Принятая рекламация — укажите компенсацию");
    }
    // The limits apply to the text built from the requested items and the note together, so a
    // chosen item can make up for an empty note. For other decisions the items are replaced by an
    // empty list and can't lengthen a short text.
    const { length } = claimInfoRequestText(asks ? requestedItems : [], text);
    if (length < 10 || length > 3000)
      refuse("text", "Укажите от 10 до 3000 знаков или выберите нужные данные");
  });

/** What an answer to a question can put right. */
export const claimReplyFields = z.object({
  serialNumber: named(100).optional(),
  engineHours: engineHours.optional(),
});

/**
 * Turns "0042" into 42 and hands anything else on unchanged, so that the number schema refuses it.
 * An empty text has no digits and therefore doesn't become 0.
 */
const digits = (value: unknown) =>
  typeof value === "string" && /^\d+$/.test(value.trim()) ? Number(value) : value;

/**
 * The text defaults to empty, so a reply may consist of a corrected field alone.
 */
export const claimReplySchema = z.object({
  text: z.string().trim().max(3000).default(""),
  /** The event that asked. */
  questionId: uuid.optional(),
  serialNumber: claimReplyFields.shape.serialNumber,
  engineHours: z.preprocess(digits, claimReplyFields.shape.engineHours),
});

/** What an answer added to the claim. */
export const claimMaterialsSchema = z.object({
  files: z.array(z.string()),
  fields: z.array(
    z.object({ key: z.enum(CLAIM_REPLY_FIELDS), before: z.string().nullable(), after: z.string() }),
  ),
});

/**
 * Counted after trimming, so blanks can't make up the ten characters.
 */
const reason = z.string().trim().min(10, TOO_SHORT).max(1000);

export const claimWithdrawSchema = z.object({ reason });

export const rejectApplicationSchema = z.object({ reason });

/**
 * A search of one letter, or an empty one, is refused rather than ignored. The limit arrives as
 * query text and is converted before its range is checked.
 */
const listed = {
  search: z.string().trim().min(2).max(100).optional(),
  limit: fromText(z.int().min(1).max(200)).optional(),
};

export const ownerClaimsQuerySchema = z.object({
  ...listed,
  status: z.enum(CLAIM_FILTERS).default("OPEN"),
});

/**
 * Narrower than the owner's filters: OVERDUE, FULFILMENT and FULFILMENT_OVERDUE are refused here.
 */
export const incomingClaimsQuerySchema = z.object({
  ...listed,
  status: z.enum(["OPEN", "DECIDED", "ALL", "RETURN"]).default("OPEN"),
  expertise: z.enum(["ALL", "MINE"]).optional(),
});

export const claimsSummaryQuerySchema = z.object({ dateFrom: instantWithOffset, dateTo: instantWithOffset });
