import { z } from "zod";
import { instant, uuid } from "../server/fields";
import { ABSENCE_KINDS } from "./absenceKinds";

/** A day of the planning records; only its form is checked. */
export const planningDay = z.string().regex(/^\d{4}-\d{2}-\d{2}$/, "день YYYY-MM-DD");

export const absenceDtoSchema = z.strictObject({
  id: uuid,
  userId: uuid,
  fullName: z.string(),
  kind: z.enum(ABSENCE_KINDS),
  startsOn: planningDay,
  /** The last day of absence. */
  endsOn: planningDay,
  comment: z.string().nullable(),
  createdBy: z.string(),
  createdAt: instant,
  confirmedAt: instant.nullable(),
  confirmedBy: z.string().nullable(),
});
export type Absence = z.infer<typeof absenceDtoSchema>;

/** An absent engineer whose requests should go to others. */
export const absentEngineerDtoSchema = z.strictObject({
  absenceId: uuid,
  userId: uuid,
  fullName: z.string(),
  kind: z.enum(ABSENCE_KINDS),
  startsOn: planningDay,
  endsOn: planningDay,
  /** The absence in words. */
  label: z.string(),
  requests: z.array(
    z.strictObject({
      id: uuid,
      number: z.string(),
      title: z.string(),
      status: z.enum(["ASSIGNED", "IN_PROGRESS"]),
      plannedAt: instant.nullable(),
      equipment: z.strictObject({ inventoryNumber: z.string(), model: z.string() }),
    }),
  ),
});
export type AbsentEngineer = z.infer<typeof absentEngineerDtoSchema>;
