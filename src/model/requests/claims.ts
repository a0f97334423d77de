import { z } from "zod";
import { clearableText } from "../server/bodyFields";
import { CLAIM_VERDICTS, FAILURE_CAUSES } from "./failures";

const NO_UNIT = "Укажите отказавший узел";
const failedUnit = z.string(NO_UNIT).trim().min(1, NO_UNIT).max(200);

const marking = clearableText(100).nullable();

/** Failure data as the engineer's completion of a warranty request sends them. */
export const failureClaimSchema = z.object({
  failedUnit,
  failureCause: z.enum(FAILURE_CAUSES, "Укажите причину отказа"),
  failedPartSerial: marking.default(null),
  failedPartBatch: marking.default(null),
  failedPartNumber: marking.optional(),
});
export type FailureClaim = z.infer<typeof failureClaimSchema>;

/** A change of a request's claim data: what is absent stays as it was. */
export const claimUpdateSchema = z.object({
  failedUnit: failedUnit.optional(),
  failureCause: z.enum(FAILURE_CAUSES).optional(),
  failedPartSerial: marking.optional(),
  failedPartBatch: marking.optional(),
  failedPartNumber: marking.optional(),
  claimVerdict: z.enum(CLAIM_VERDICTS).nullish(),
  claimComment: clearableText(2000).nullish(),
});

/** Failure and claim data of a warranty request. */
export const claimDtoSchema = z.strictObject({
  failedUnit: z.string().nullable(),
  failureCause: z.enum(FAILURE_CAUSES).nullable(),
  failedPartSerial: z.string().nullable(),
  failedPartBatch: z.string().nullable(),
  failedPartNumber: z.string().nullable(),
  /** None while there is no decision. */
  verdict: z.enum(CLAIM_VERDICTS).nullable(),
  comment: z.string().nullable(),
});
export type RequestClaim = z.infer<typeof claimDtoSchema>;
