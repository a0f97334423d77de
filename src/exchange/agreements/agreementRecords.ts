import { z } from "zod";
import { AGREEMENT_DEADLINE_STATE_CODES, AGREEMENT_DEADLINES } from "@/model/exchange/agreements";
import { instant, uuid } from "@/model/server/fields";

const roubles = z.number();

/** How much of an agreement's limit is used. */
const budgetSchema = z.object({
  /** With VAT; null when none is set. */
  limit: roubles.nullable(),
  accepted: roubles,
  /** Agreed in requests that are still open. */
  openCommitted: roubles,
  /** Negative above the limit, null without one. */
  remaining: roubles.nullable(),
  /** Open requests that have no sum yet. */
  openUnpriced: z.int(),
});
export type AgreementBudget = z.infer<typeof budgetSchema>;

const common = { id: uuid, number: z.string().nullable(), budget: budgetSchema.nullable() };

/** As its customer reads it. */
export const agreementDtoSchema = z.object({
  ...common,
  /** The contractor's. */
  name: z.string(),
  /** Null for one outside the platform. */
  contractor: z.object({ id: uuid, name: z.string() }).nullable(),
  isActive: z.boolean(),
  /** Past its term. */
  expired: z.boolean(),
  /** Per hour. */
  laborRate: roubles.nullable(),
  /** Within which the contractor is to come. */
  responseHours: z.number().nullable(),
});
export type Agreement = z.infer<typeof agreementDtoSchema>;

/** As its contractor reads it. */
export const contractorAgreementSchema = z.object({ ...common, customer: z.object({ name: z.string() }) });
export type ContractorAgreement = z.infer<typeof contractorAgreementSchema>;

const deadlineCheckSchema = z.object({
  kind: z.enum(AGREEMENT_DEADLINES),
  dueAt: instant,
  state: z.enum(AGREEMENT_DEADLINE_STATE_CODES),
  doneAt: instant.nullable(),
});
export type AgreementDeadlineCheck = z.infer<typeof deadlineCheckSchema>;

/** The requests under one agreement, with their deadlines. */
export const deadlineGroupSchema = z.object({
  agreementId: uuid,
  /** Its name. */
  contractor: z.string(),
  number: z.string().nullable(),
  /** From the arrival to the finished repair. */
  repairHours: z.number().nullable(),
  overdue: z.int(),
  soon: z.int(),
  late: z.int(),
  requests: z.array(
    z.object({ id: uuid, number: z.string(), title: z.string(), checks: z.array(deadlineCheckSchema) }),
  ),
});
export type AgreementDeadlineGroup = z.infer<typeof deadlineGroupSchema>;
