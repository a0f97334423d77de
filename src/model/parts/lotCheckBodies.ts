/*
 * Describes the bodies by which consent is given for a factory, a check is opened and a check is
 * acted on, together with the answers that list checks and consents. The stock move's id ties the
 * two sides of sharing: the answer lists it for each installation, and the consent body names it
 * with one factory.
 */
import { z } from "zod";
import { uuid } from "../server/fields";
import { STOCK_LOT_CHECKS } from "./stockCodes";
import { stockReason } from "./stockFields";

// A factory follows where its lots were built in, and asks owners to look at them.

export const installationConsentSchema = z.object({
  /** The issue that built the lot in. */
  stockMoveId: uuid,
  factoryId: uuid,
  granted: z.boolean(),
});
export type InstallationConsent = z.input<typeof installationConsentSchema>;

export const openStockLotCheckSchema = z.object({ instructions: stockReason });

/**
 * Completing a check needs both a verdict and a note. Asking for a replacement is a separate
 * action that carries nothing else.
 */
export const stockLotCheckActionSchema = z.discriminatedUnion("action", [
  z.object({
    action: z.literal("COMPLETE"),
    status: z.enum(["OK", "NEEDS_REPLACEMENT"]),
    note: stockReason,
  }),
  z.object({ action: z.literal("CREATE_REPLACEMENT") }),
]);
export type StockLotCheckAction = z.input<typeof stockLotCheckActionSchema>;

/**
 * Not exported: within this module it serves to derive the type below.
 */
const stockLotCheckDtoSchema = z.object({
  id: uuid,
  part: z.string(),
  /** The lot's. */
  code: z.string(),
  factoryName: z.string(),
  instructions: z.string(),
  status: z.enum(STOCK_LOT_CHECKS),
  resultNote: z.string().nullable(),
  replacementRequestId: uuid.nullable(),
});
export type StockLotCheck = z.infer<typeof stockLotCheckDtoSchema>;

/**
 * Consent is held per factory, so one installation can be open to some of its factories and closed
 * to others.
 */
const installedLotAccessSchema = z.object({
  stockMoveId: uuid,
  article: z.string(),
  name: z.string(),
  code: z.string(),
  factories: z.array(z.object({ id: uuid, name: z.string(), granted: z.boolean() })),
});
export type InstalledLotAccess = z.infer<typeof installedLotAccessSchema>;

const lotSharingDtoSchema = z.object({ installations: z.array(installedLotAccessSchema) });
export type LotSharingAnswer = z.infer<typeof lotSharingDtoSchema>;
