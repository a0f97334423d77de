import { z } from "zod";
import { instant, uuid } from "../server/fields";
import { type CodeOf, codes } from "../text/codes";

/** A part of the company's catalog. */
export const catalogPartDtoSchema = z.strictObject({
  id: uuid,
  article: z.string(),
  name: z.string(),
  maker: z.string().nullable(),
  unit: z.string(),
  /** Articles of parts that can take its place. */
  analogs: z.array(z.string()),
  minQuantity: z.number().nullable(),
  isActive: z.boolean(),
  /** Not reserved for requests; below 0 after a wrong booking, null where no warehouse has it. */
  available: z.number().nullable(),
});
export type CatalogPart = z.infer<typeof catalogPartDtoSchema>;

const refillStatuses = codes({ PENDING: "Ждёт диспетчера", DONE: "Пополнено", REJECTED: "Отклонено" });
export const STOCK_REFILL_STATUSES = refillStatuses.codes;
export const STOCK_REFILL_STATUS_LABELS = refillStatuses.labels;

const warehouse = z.strictObject({ id: uuid, name: z.string() });
const part = z.strictObject({ id: uuid, name: z.string(), article: z.string(), unit: z.string() });

/** An engineer's request to fill up his van. */
export const stockRefillDtoSchema = z.strictObject({
  id: uuid,
  status: z.enum(STOCK_REFILL_STATUSES),
  warehouse,
  requestedBy: z.strictObject({ fullName: z.string() }),
  createdAt: instant,
  note: z.string().nullable(),
  /** Why the dispatcher rejected it. */
  comment: z.string().nullable(),
  lines: z.array(z.strictObject({ part, quantity: z.number(), sent: z.number().optional() })),
});
export type StockRefill = z.infer<typeof stockRefillDtoSchema>;

const lots = z
  .array(z.strictObject({ id: uuid, code: z.string(), quantity: z.number(), blocked: z.boolean() }))
  .optional();

const warehouseKinds = codes({ CENTRAL: "Склад", VEHICLE: "Склад в машине" });
export const WAREHOUSE_KINDS = warehouseKinds.codes;
export const WAREHOUSE_KIND_LABELS = warehouseKinds.labels;
export type WarehouseKind = CodeOf<typeof WAREHOUSE_KINDS>;

export const warehouseDtoSchema = warehouse.extend({
  kind: z.enum(WAREHOUSE_KINDS),
  isActive: z.boolean(),
  /** How many parts it has. */
  positions: z.number(),
});
export type Warehouse = z.infer<typeof warehouseDtoSchema>;

/** What one warehouse has of one part. */
export const stockRowDtoSchema = z.strictObject({
  part: part.extend({ minQuantity: z.number().nullable() }),
  warehouse: warehouse.extend({ kind: z.enum(WAREHOUSE_KINDS) }),
  quantity: z.number(),
  /** Not reserved for requests; may be below 0. */
  available: z.number(),
  /** Booked below zero, so it needs a count. */
  negative: z.boolean(),
  lots,
});
export type StockRow = z.infer<typeof stockRowDtoSchema>;

const vehicleStockRowSchema = z.strictObject({
  warehouse,
  part,
  available: z.number(),
  /** Held for requests. */
  reserved: z.number(),
  lots,
});
export type VehicleStockRow = z.infer<typeof vehicleStockRowSchema>;

/** What the signed-in user has in his vans. */
export const vehicleStockDtoSchema = z.strictObject({
  warehouses: z.array(warehouse),
  rows: z.array(vehicleStockRowSchema),
  refills: z.array(stockRefillDtoSchema),
});
export type VehicleStock = z.infer<typeof vehicleStockDtoSchema>;
