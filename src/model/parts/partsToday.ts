import { z } from "zod";
import { instant, uuid } from "../server/fields";
import { PART_ORDER_IN_TRANSIT } from "./quoteCodes";

const requestBriefSchema = z.strictObject({
  id: uuid,
  number: z.string(),
  equipment: z.strictObject({ inventoryNumber: z.string(), model: z.string() }),
});

/** The day's parts work. The totals count everything, the lists hold the first of it. */
export const partsTodaySchema = z.strictObject({
  needsTotal: z.int().nonnegative(),
  /** Engineers' part needs waiting for a decision. */
  needs: z.array(
    z.strictObject({
      id: uuid,
      request: requestBriefSchema,
      engineer: z.string(),
      /** The needed parts in one line. */
      lines: z.string(),
      createdAt: instant,
    }),
  ),
  ordersTotal: z.int().nonnegative(),
  /** How many of the orders are past their due time. */
  overdue: z.int().nonnegative(),
  orders: z.array(
    z.strictObject({
      id: uuid,
      quote: z.strictObject({ id: uuid, number: z.string() }),
      request: requestBriefSchema.nullable(),
      supplier: z.string(),
      status: z.enum(PART_ORDER_IN_TRANSIT),
      orderedAt: instant,
      dueAt: instant,
      overdue: z.boolean(),
    }),
  ),
});
export type PartsToday = z.infer<typeof partsTodaySchema>;
