import { z } from "zod";
import { checkedInstant, uuid } from "../server/fields";
import { warrantyVisitSerialKey } from "../warranty/machineKeys";
import { REPLACED_UNITS_MAX } from "./unitChecks";

const unitName = z.string().trim().min(2).max(200);
const serialNumber = z.string().trim().max(100);

/** The other work order of a unit that moved from one machine to another. */
const unitTransferMarkSchema = z.strictObject({
  number: z.string().min(1).max(80),
  /** The fleet branch that the mark belongs to. */
  branch: z.string().nullable(),
  at: checkedInstant,
});
export type UnitTransferMark = z.infer<typeof unitTransferMarkSchema>;

export const replacedUnitSchema = z.strictObject({
  removed: unitName,
  removedSerial: serialNumber.default(""),
  installed: unitName,
  installedSerial: serialNumber.default(""),
  /** A photo of the request that shows the nameplate. */
  photoId: uuid.nullable().default(null),
  /** The installed unit had been removed under that work order. */
  transferFrom: unitTransferMarkSchema.optional(),
  /** The removed unit was installed under that work order. */
  transferTo: unitTransferMarkSchema.optional(),
});
export type ReplacedUnit = z.infer<typeof replacedUnitSchema>;

/** A request's replaced units, saved as a whole. */
export const replacedUnitsSchema = z.strictObject({
  items: z.array(replacedUnitSchema).max(REPLACED_UNITS_MAX),
});

/** Links the installation of a unit to the work order under which it had been removed. */
export const unitTransferSchema = z.strictObject({
  /** The unit's place in the request's list. */
  index: z
    .int()
    .min(0)
    .max(REPLACED_UNITS_MAX - 1),
  sourceNumber: z.string().trim().min(1).max(80),
  /** Of the request. */
  version: checkedInstant,
});

/** Queries carry the key of the typed serial number, so its bound holds for the key. */
function serialKey(min: number) {
  return serialNumber.transform(warrantyVisitSerialKey).pipe(z.string().min(min));
}

/** Searches replaced units across machines. */
export const replacementSearchQuery = z.object({
  serial: serialKey(2),
  /** Only removals; without it, the whole history. */
  kind: z.literal("REMOVED").optional(),
});

/** Asks what is known of a unit that a request replaces: earlier removals, or where else it is installed. */
export const unitInstallationQuery = z.object({
  serial: serialKey(1),
  kind: z.enum(["REMOVED", "INSTALLATION"]).optional(),
});

/** A copy of the unit with the transfer marks that a viewer of this branch may see. */
export function visibleUnitTransfers(unit: ReplacedUnit, branch?: string | null, hide = false): ReplacedUnit {
  const visible = (mark: UnitTransferMark) =>
    !hide && (!branch || mark.branch?.toLowerCase() === branch.toLowerCase());
  const { transferFrom, transferTo, ...rest } = unit;
  return {
    ...rest,
    ...(transferFrom && visible(transferFrom) && { transferFrom }),
    ...(transferTo && visible(transferTo) && { transferTo }),
  };
}
