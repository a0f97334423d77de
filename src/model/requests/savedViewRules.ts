import { z } from "zod";
import { idSchema } from "../server/bodyFields";
import { day } from "../server/fields";
import { DEFAULT_TIME_ZONE, fromZonedInput } from "../time/timeZones";
import { listRequestsSchema } from "./requestQueries";
import { REQUEST_VIEW_NAME_MAX } from "./savedViews";

const { sort, order } = listRequestsSchema.shape;

/** What a saved view may ask of the request list. */
export const requestViewFilterSchema = listRequestsSchema
  .omit({ page: true, pageSize: true })
  .extend({ sort: sort.unwrap().optional(), order: order.unwrap().optional() });

/** The days of a view become instants only when it is opened, in the company's zone of that time. */
export const REQUEST_VIEW_QUERY_KEYS: readonly string[] = [
  ...Object.keys(requestViewFilterSchema.shape),
  "from",
  "to",
];

const pairsOf = (query: string) =>
  [...new URLSearchParams(query)].filter(([key, value]) => REQUEST_VIEW_QUERY_KEYS.includes(key) && value);

/** The filters for the request list that a view stands for, or what is wrong with them. */
export function requestViewFilters(query: string, timeZone: string = DEFAULT_TIME_ZONE) {
  const pairs = pairsOf(query);
  const { from, to, ...filters }: Record<string, unknown> = Object.fromEntries(pairs);
  const statuses = pairs.filter(([key]) => key === "status").map(([, value]) => value);
  if (statuses.length > 0) filters.status = statuses;
  if (isDay(from)) filters.dateFrom = fromZonedInput(`${from}T00:00`, timeZone);
  if (isDay(to)) filters.dateTo = fromZonedInput(`${to}T23:59`, timeZone)?.replace(/00\.000Z$/, "59.999Z");
  return requestViewFilterSchema.safeParse(filters);
}

const isDay = (value: unknown) => day.safeParse(value).success;

/** One written form for the same filters. */
function canonical(query: string): string {
  const pairs = pairsOf(query).sort(([a, x], [b, y]) => a.localeCompare(b) || x.localeCompare(y));
  return new URLSearchParams(pairs).toString();
}

export const savedRequestViewInput = z.object({
  name: z.string().trim().min(1).max(REQUEST_VIEW_NAME_MAX),
  query: z
    .string()
    .max(2000)
    .transform(canonical)
    .refine((query) => query !== "" && requestViewFilters(query).success, "Проверьте фильтры подборки"),
});

/** Stores a view, or pins one that is stored. */
export const saveRequestViewCommand = z.union([
  savedRequestViewInput,
  z.object({ viewId: idSchema, isDefault: z.boolean() }),
]);
