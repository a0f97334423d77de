/*
 * Defines the count sheet as it is read, the body that starts a count and the edits that move it
 * on. The line rules are shared: a saved or submitted sheet passes the same checks for repeated
 * codes and total, while a recount replaces the list with one code and quantity. Each edit carries
 * a version next to its action.
 */
import { z } from "zod";
import type { Role } from "../company/companies";
import { idSchema } from "../server/bodyFields";
import { instant, uuid } from "../server/fields";
import { codes } from "../text/codes";

// A count of one part in one warehouse, cell by cell, on a sheet that a manager approves.

const statuses = codes({
  DRAFT: "Пересчёт",
  SUBMITTED: "На проверке",
  APPROVED: "Подтверждено",
  CANCELLED: "Отменено",
});
export const STOCK_CELL_COUNT_LABELS = statuses.labels;

export const STOCK_CELL_LIMIT = 200;
export const STOCK_CELL_CODE_MAX = 80;
/**
 * Bounds a single line as well as the sum of a sheet.
 */
const QUANTITY_MAX = 1_000_000;

/** Added as whole hundredths: 0.1 and 0.2 are 0.3. */
export function stockCellTotal(lines: readonly { quantity: number }[]): number {
  // Rounding each product matters: 0.29 * 100 is 28.999999999999996 in doubles and has to count as
  // 29. No lines give 0.
  return lines.reduce((sum, { quantity }) => sum + Math.round(quantity * 100), 0) / 100;
}

export const canReviewStockCellCount = (role: Role): boolean =>
  role === "ADMIN" || role === "OWNER" || role === "MANAGER";

const code = z.string().trim().min(1).max(STOCK_CELL_CODE_MAX);
/**
 * Zero is allowed, so a cell can be recorded as empty.
 */
const quantity = z.number().min(0).max(QUANTITY_MAX).multipleOf(0.01);

const stockCellLine = z.object({ code, quantity });
export type StockCellLine = z.infer<typeof stockCellLine>;

/**
 * Codes reach the first check already trimmed and are compared without case, so "a1" and " A1 "
 * are a repeat. The second looks at the sum: two lines of 600 000 pass singly but fail together.
 * An empty list passes.
 */
export const stockCellLines = z
  .array(stockCellLine)
  .max(STOCK_CELL_LIMIT)
  .refine(
    (lines) => new Set(lines.map((line) => line.code.toLowerCase())).size === lines.length,
    "Код ячейки повторяется",
  )
  .refine((lines) => stockCellTotal(lines) <= QUANTITY_MAX, "Итоговое количество больше допустимого");

/** Cells that a manager sent back to be counted again. */
export const stockCellRecounts = z.array(
  z.object({
    reason: z.string(),
    returnedAt: instant,
    cells: z.array(
      z.object({
        code: z.string(),
        /** As it was before. */
        quantity: z.number(),
        corrected: quantity.nullable(),
      }),
    ),
  }),
);

/**
 * Reads lines without the limits on length, repeats and total that edits must meet.
 */
const stockCellCountSchema = z.object({
  id: uuid,
  status: z.enum(statuses.codes),
  version: z.int().positive(),
  part: z.object({ article: z.string(), name: z.string(), unit: z.string() }),
  warehouse: z.object({ name: z.string() }),
  /** Null when the whole position is counted. */
  lot: z.object({ code: z.string() }).nullable(),
  /** What the books say. */
  expected: z.number(),
  lines: z.array(stockCellLine),
  /** The oldest first. */
  recounts: stockCellRecounts.optional(),
});
export type StockCellCount = z.infer<typeof stockCellCountSchema>;

export const stockCellCountStart = z.object({
  warehouseId: idSchema,
  partId: idSchema,
  lotId: idSchema.optional(),
});
export type StockCellCountStart = z.input<typeof stockCellCountStart>;

const version = z.int().positive();

/**
 * The action picks the shape. SAVE takes an unfinished sheet, even an empty one; SUBMIT keeps the
 * same line checks, adds at least one line and accepts allCellsCounted only as true. RETURN must
 * name a reason and at least one cell.
 */
export const stockCellCountEdit = z.discriminatedUnion("action", [
  z.object({ action: z.literal("SAVE"), version, lines: stockCellLines }),
  z.object({
    action: z.literal("SUBMIT"),
    version,
    lines: stockCellLines.min(1),
    allCellsCounted: z.literal(true),
  }),
  z.object({ action: z.literal("APPROVE"), version }),
  z.object({ action: z.literal("CANCEL"), version }),
  z.object({
    action: z.literal("RETURN"),
    version,
    reason: z.string().trim().min(1).max(1000),
    codes: z.array(code).min(1).max(STOCK_CELL_LIMIT),
  }),
  z.object({ action: z.literal("RECOUNT"), version, code, quantity }),
]);
export type StockCellCountEdit = z.input<typeof stockCellCountEdit>;
