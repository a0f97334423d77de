import { z } from "zod";
import { fleetRepairWarrantySchema } from "../fleet/repairWarranty";
import { instant, uuid } from "../server/fields";
import { storedRepairCheckSchema } from "./repairChecks";

const requestRefSchema = z.strictObject({ id: uuid, number: z.string() });

/** A breakdown message that a customer or an operator sent through a public form. */
export const intakeDtoSchema = z.strictObject({
  id: uuid,
  createdAt: instant,
  name: z.string(),
  phone: z.string(),
  /** Where the machine stands, in the sender's words. */
  location: z.string().nullable(),
  description: z.string(),
  equipment: z
    .strictObject({
      id: uuid,
      inventoryNumber: z.string(),
      manufacturer: z.string(),
      model: z.string(),
      clientId: uuid.nullable(),
    })
    .nullable(),
  photos: z.array(z.strictObject({ id: uuid, url: z.string() })),
  status: z.enum(["NEW", "CONVERTED", "DISMISSED"]),
  /** Made from the message. */
  request: requestRefSchema.nullable(),
  /** The earlier repair of the machine that the message may repeat. */
  previousRepair: requestRefSchema.nullish(),
  /** Answers of the check after that repair, and its warranty. */
  repairCheckAnswers: storedRepairCheckSchema.optional(),
  repairWarranty: fleetRepairWarrantySchema.optional(),
  /** The user may attach the message to an existing request. */
  canAttach: z.boolean().optional(),
  /** The request that the message most likely belongs to. */
  possibleMatch: z.strictObject({ id: uuid, number: z.string(), title: z.string() }).optional(),
  dismissReason: z.string().nullable(),
  /** Issued to the sender for this message. */
  statusToken: z.string().nullable(),
  /** The machine's downtime counts from this message. */
  machineDown: z.boolean(),
});
export type Intake = z.infer<typeof intakeDtoSchema>;

/** What the public form accepts: photos per message, and messages from one address within an hour. */
export const INTAKE_LIMITS = { MAX_PHOTOS: 3, PER_IP_HOUR: 5 } as const;
