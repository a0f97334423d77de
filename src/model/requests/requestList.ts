import { z } from "zod";
import { instant, userRefSchema, uuid } from "../server/fields";
import { PRIORITIES, REQUEST_STATUSES, REQUEST_TYPES } from "./requestCodes";
import { REQUEST_WAITING_KINDS, REQUEST_WAITING_SIDES } from "./requestWaiting";

/** Whose answer a request waits for. */
export const requestWaitingSchema = z.strictObject({
  kind: z.enum(REQUEST_WAITING_KINDS),
  side: z.enum(REQUEST_WAITING_SIDES),
  /** The answer is due by then. */
  dueAt: instant.nullable(),
});
export type RequestWaiting = z.infer<typeof requestWaitingSchema>;

/** A request as lists show it. */
export const requestListItemSchema = z.strictObject({
  id: uuid,
  number: z.string(),
  title: z.string(),
  status: z.enum(REQUEST_STATUSES),
  statusLabel: z.string(),
  type: z.enum(REQUEST_TYPES),
  priority: z.enum(PRIORITIES),
  equipment: z.strictObject({
    id: uuid,
    inventoryNumber: z.string(),
    model: z.string(),
    kind: z.string(),
  }),
  site: z.strictObject({ id: uuid, name: z.string() }),
  client: z.strictObject({ id: uuid, name: z.string() }).nullable(),
  assignedTo: userRefSchema.nullable(),
  /** The company that does the work when it is not the user's own. */
  contractorName: z.string().nullable(),
  onExchange: z.boolean(),
  /** The request waits on the exchange for offers. */
  exchangeWaiting: z.strictObject({ publishedAt: instant, offersUntil: instant }).optional(),
  waiting: requestWaitingSchema.optional(),
  /** The number of the act by which a search found the request. */
  matchedAct: z.string().optional(),
  plannedAt: instant.nullable(),
  createdAt: instant,
  assignedAt: instant.nullable(),
  assigneeSeenAt: instant.nullable(),
  completedAt: instant.nullable(),
  photoCount: z.int().nonnegative(),
  videoCount: z.int().nonnegative(),
  isOverdue: z.boolean(),
  awaitingPrepayment: z.boolean(),
});
export type RequestListItem = z.infer<typeof requestListItemSchema>;

export const requestListPageSchema = z.strictObject({
  items: z.array(requestListItemSchema),
  total: z.int().nonnegative(),
  /** The server stopped counting, so there may be more than `total`. */
  totalCapped: z.boolean(),
  page: z.int().positive(),
  pageSize: z.int().positive(),
});
export type RequestListPage = z.infer<typeof requestListPageSchema>;
