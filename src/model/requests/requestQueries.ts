/*
 * Describes the queries for request lists, the warranty registry and photo files. Page numbers and
 * sizes arrive as text and go through `fromText` before their range is checked; absent ones take
 * their defaults. Keys that a schema does not name are dropped without an error.
 */
import { z } from "zod";
import { EXCHANGE_FILTERS } from "../exchange/exchange";
import { fromText, idSchema, instantSchema } from "../server/bodyFields";
import { LIMITS } from "../server/limits";
import { PRIORITIES, REQUEST_STATUSES, REQUEST_TYPES } from "./requestCodes";

const status = z.enum(REQUEST_STATUSES);

/**
 * After parsing, `status` is a list or absent, so "ASSIGNED" becomes ["ASSIGNED"]. `search` is
 * trimmed before its length is checked, and one made of spaces stays as an empty text.
 */
export const listRequestsSchema = z.object({
  /** A query gives one status as a text and several as a list. */
  status: z
    .union([status, z.array(status)])
    .transform((given) => [given].flat())
    .optional(),
  assignedToId: idSchema.optional(),
  clientId: idSchema.optional(),
  equipmentId: idSchema.optional(),
  siteId: idSchema.optional(),
  type: z.enum(REQUEST_TYPES).optional(),
  priority: z.enum(PRIORITIES).optional(),
  search: z.string().trim().max(200).optional(),
  dateFrom: instantSchema.optional(),
  dateTo: instantSchema.optional(),
  exchange: z.enum(EXCHANGE_FILTERS).optional(),
  unseen: z.literal("1").optional(),
  plannedFrom: instantSchema.optional(),
  plannedTo: instantSchema.optional(),
  overdue: z.literal("1").optional(),
  page: fromText(z.int().min(1)).default(1),
  pageSize: fromText(z.int().min(1).max(LIMITS.MAX_PAGE_SIZE)).default(LIMITS.DEFAULT_PAGE_SIZE),
  sort: z.enum(["createdAt", "plannedAt", "priority", "number"]).default("createdAt"),
  order: z.enum(["asc", "desc"]).default("desc"),
});
export type ListRequestsQuery = z.infer<typeof listRequestsSchema>;

/**
 * Both ends are required here, unlike in the list query, but their order is not compared.
 */
export const todayQuerySchema = z.object({ plannedFrom: instantSchema, plannedTo: instantSchema });

export const dashboardQuerySchema = z.object({ dateFrom: instantSchema, dateTo: instantSchema });

/**
 * A blank `branchName` is refused, since trimming leaves it under one character, while a blank
 * `search` passes.
 */
export const repairWarrantyRegistrySchema = z.object({
  branchName: z.string().trim().min(1).max(120).optional(),
  search: z.string().trim().max(200).optional(),
  days: fromText(z.int().min(1).max(365)).default(30),
  page: fromText(z.int().min(1).max(100)).default(1),
});

/** Without a size the file comes in full. */
export const photoSizeSchema = z.object({ size: z.literal("thumb").optional() });
