import { z } from "zod";
import { partsTodaySchema } from "../parts/partsToday";
import { intakeDtoSchema } from "../requests/intakes";
import { requestListPageSchema } from "../requests/requestList";
import { absenceDtoSchema, absentEngineerDtoSchema } from "./absences";

/** A dispatcher's day in one record. The app asks for the same blocks one by one. */
export const todaySchema = z.strictObject({
  /** Assigned requests whose engineer has not opened them. */
  unseen: requestListPageSchema,
  overdue: requestListPageSchema,
  dueToday: requestListPageSchema,
  /** Completed by the engineer and waiting for acceptance. */
  done: requestListPageSchema,
  drafts: requestListPageSchema,
  intakes: z.array(intakeDtoSchema).nullable(),
  parts: partsTodaySchema.nullable(),
  absent: z.array(absentEngineerDtoSchema).nullable(),
  /** Absences waiting for confirmation. */
  absenceRequests: z.array(absenceDtoSchema).nullable(),
  maintenanceDue: z.array(z.looseObject({})).nullable(),
  dataGaps: z.strictObject({ missing: z.int().nonnegative(), total: z.int().nonnegative() }).nullable(),
});
export type TodayBoard = z.infer<typeof todaySchema>;
