import { z } from "zod";
import { day, uuid } from "../server/fields";

const ownStock = { warehouse: z.string(), partId: uuid, quantity: z.number() };

const supplyOptionSchema = z.discriminatedUnion("kind", [
  /** Already ordered. */
  z.object({
    kind: z.literal("ORDER"),
    number: z.string(),
    on: day,
    quoteId: uuid,
    quantity: z.number(),
    /** Arrives before the repair. */
    inTime: z.boolean(),
  }),
  z.object({ kind: z.literal("STOCK"), warehouseId: uuid, ...ownStock }),
  /** Another part that fits the machine. */
  z.object({ kind: z.literal("ANALOG"), article: z.string(), ...ownStock }),
]);
export type SupplyOption = z.infer<typeof supplyOptionSchema>;

const forecastRepairSchema = z.object({
  id: uuid,
  number: z.string(),
  title: z.string(),
  on: day,
  shortage: z.number(),
  /** The machine's. */
  model: z.string(),
  options: z.array(supplyOptionSchema).optional(),
});
export type ForecastRepair = z.infer<typeof forecastRepairSchema>;

const issueQueueSchema = z.object({
  /** Planned parts that wait for stock; the id is that of the request's line. */
  rows: z.array(
    z.object({
      id: uuid,
      requestId: uuid,
      number: z.string(),
      title: z.string(),
      on: day,
      quantity: z.number(),
    }),
  ),
  /** What can be reserved for them. */
  sources: z.array(
    z.object({
      warehouseId: uuid,
      lotId: uuid.nullable(),
      warehouse: z.string(),
      lot: z.string().nullable(),
      quantity: z.number(),
    }),
  ),
});
export type IssueQueue = z.infer<typeof issueQueueSchema>;

/** A part that planned repairs will lack. */
const forecastItemSchema = z.object({
  key: z.string(),
  partId: uuid.nullable(),
  article: z.string(),
  name: z.string(),
  unit: z.string(),
  shortage: z.number(),
  neededOn: day,
  free: z.number(),
  queue: issueQueueSchema.nullish(),
  repairs: z.array(forecastRepairSchema),
});
export type ForecastItem = z.infer<typeof forecastItemSchema>;

export const stockForecastDtoSchema = z.object({ items: z.array(forecastItemSchema) });
export type StockForecastAnswer = z.infer<typeof stockForecastDtoSchema>;
