import { z } from "zod";
import { instant, uuid } from "../server/fields";

/** Parts of a factory's lot in a machine of another company, whose owner lets the factory know. */
const sharedLotInstallationSchema = z.strictObject({
  /** The issue of the part into the owner's request. */
  stockMoveId: uuid,
  /** The machine's number and model. */
  equipmentLabel: z.string(),
  article: z.string(),
  name: z.string(),
  unit: z.string(),
  quantity: z.number(),
  issuedAt: instant,
  /** Nothing until the factory asks the owner to look at the machine. */
  checkStatus: z.enum(["PENDING", "OK", "NEEDS_REPLACEMENT"]).nullish(),
});
export type SharedLotInstallation = z.infer<typeof sharedLotInstallationSchema>;
