import { z } from "zod";
import { checkedInstant, day, unique, uuid } from "../server/fields";
import { CAMPAIGN_OUTCOMES } from "./campaigns";

const serial = z
  .string()
  .trim()
  .regex(/^\d{1,24}$/);
const isSerial = (text: string | undefined) => serial.safeParse(text).success;

interface Machines {
  model?: string;
  serialFrom?: string;
  serialTo?: string;
}

/** Without a range the model tells the machines. The numbers are too long for floating point. */
function namesMachines({ model, serialFrom, serialTo }: Machines): boolean {
  if (serialFrom === undefined && serialTo === undefined) return !!model;
  return isSerial(serialFrom) && isSerial(serialTo) && BigInt(serialFrom ?? "") <= BigInt(serialTo ?? "");
}

/** A new bulletin. */
export const serviceCampaignSchema = z
  .strictObject({
    title: z.string().trim().min(3).max(160),
    brand: z.string().trim().min(2).max(100),
    model: z.string().trim().min(1).max(100).optional(),
    serialFrom: serial.optional(),
    serialTo: serial.optional(),
    instructions: z.string().trim().min(10).max(2500),
    dueOn: day.optional(),
  })
  .refine(namesMachines, "Укажите модель или полный числовой диапазон заводских номеров");
export type ServiceCampaignInput = z.input<typeof serviceCampaignSchema>;

/** What the check of one machine has shown. */
export const serviceCampaignResultSchema = z.strictObject({
  outcome: z.enum(CAMPAIGN_OUTCOMES),
  note: z.string().trim().max(500).optional(),
  /** A value with its unit. */
  measurement: z.string().trim().max(160).optional(),
  /** Made on the phone: the same one sent again is the same result. */
  submissionId: uuid.optional(),
  /** The stored result that its author saw, or "NEW" when there was none. */
  expectedRevision: z.union([z.literal("NEW"), checkedInstant]).optional(),
});
export type ServiceCampaignResult = z.input<typeof serviceCampaignResultSchema>;

/** The repair of a machine that needs one: a request of it, or a new draft for a site. */
export const campaignRepairSchema = z.discriminatedUnion("action", [
  z.strictObject({ action: z.literal("LINK"), requestId: uuid }),
  z.strictObject({ action: z.literal("CREATE"), siteId: uuid }),
]);
export type CampaignRepairInput = z.input<typeof campaignRepairSchema>;

/** Who inspects these machines, and by when. */
export const campaignInspectionPlanSchema = z
  .strictObject({
    equipmentIds: unique(uuid, 100, (id) => id, "Машина повторяется").min(1),
    assigneeId: uuid.optional(),
    dueOn: day.optional(),
  })
  .refine(({ assigneeId, dueOn }) => !!assigneeId || !!dueOn, "Укажите ответственного или новый срок");
export type CampaignInspectionPlan = z.input<typeof campaignInspectionPlanSchema>;
