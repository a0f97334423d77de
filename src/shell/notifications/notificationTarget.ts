/*
 * Turns the untyped data of a notification into an app path, or null when nothing in it leads
 * anywhere. fieldsOf first keeps the known fields that hold a non-empty text, and
 * notificationTarget then goes through its conditions from the top, so their order decides when
 * several ids come together. The table of plain paths is asked last, by the code alone.
 */
import { SHIFT_DIGEST_CODE } from "@/model/notifications/notifications";
import { requestPath } from "@/model/requests/requestLinks";

const FIELDS = [
  "code",
  "id",
  "partQuoteId",
  "fleetHandoverId",
  "requestId",
  "acceptanceRow",
  "listingId",
] as const;
type Fields = Partial<Record<(typeof FIELDS)[number], string>>;

/** Where a code leads that names no record. */
const PATHS: [path: string, ...codes: string[]][] = [
  ["/incoming-claims/stats", "N159"],
  ["/incoming-claims", "N40", "N45"],
  ["/my-feedback", "N29"],
  ["/intakes", "N34"],
  ["/engineer-profile", "N36", "N37"],
  ["/fleet-costs", "N38"],
  ["/equipment", "N64"],
  ["/(tabs)", "N172", "N176"],
  ["/stock", "N46", "N47", "N48", "N173", "N174", "N175"],
  ["/part-quotes", "N52", "N53", "N97", "N100"],
  ["/part-quotes/suppliers", "N144", "N146"],
  ["/parts-market", "N50", "N51", "N54", "N55", "N56", "N104", "N143"],
  ["/operator/shift-end", "N133"],
  ["/shifts", "N132", "N134"],
  ["/(tabs)/clients", "N137"],
  ["/my-work", "N85"],
  ["/today", "N106", "N107"],
  ["/profile", "N108"],
  ["/dashboard", "N30", "N32", "N39", "N102", "N109"],
];

/**
 * The screen that a notification leads to, whatever brought it: a tap, a link or the digest of a shift. The data may
 * come from outside the app, so each id is one encoded segment of the path.
 */
export function notificationTarget(data: unknown): string | null {
  // A missing code becomes "", which no row of PATHS lists, so the ids alone may still lead
  // somewhere.
  const { code = "", id, partQuoteId, fleetHandoverId, requestId, acceptanceRow, listingId } = fieldsOf(data);
  const is = (...codes: string[]) => codes.includes(code);
  if (is(SHIFT_DIGEST_CODE)) return `/notification-digest${id ? `?id=${encode(id)}` : ""}`;
  // The quote wins over the ids below: partQuoteId "5" gives /parts-market/5 with N161 and
  // /part-quotes/5 with N52.
  if (partQuoteId) {
    return `/${is("N161", "N165", "N182") ? "parts-market" : "part-quotes"}/${encode(partQuoteId)}`;
  }
  if (is("N150", "N152") && fleetHandoverId) return `/fleet-handovers/${encode(fleetHandoverId)}`;
  if (is("N148", "N149")) return "/fleet-tasks";
  if (is("N156")) return "/(tabs)";
  // Has to stand before the plain requestId case, which would open the same request without the
  // approval.
  if (requestId && is("N183")) return requestPath(requestId, { approval: "REVISION" });
  if (requestId && acceptanceRow) {
    return `/acceptance?requestId=${encode(requestId)}&row=${encode(acceptanceRow)}`;
  }
  if (requestId) return requestPath(requestId);
  if (listingId) return `/exchange/${encode(listingId)}`;
  return PATHS.find(([, ...codes]) => is(...codes))?.[0] ?? null;
}

const encode = encodeURIComponent;

function fieldsOf(data: unknown): Fields {
  const given = (typeof data === "object" ? data : null) as Record<string, unknown> | null;
  // A number counts as absent: id 7 is dropped, "7" is kept.
  const isThere = (name: string) => typeof given?.[name] === "string" && given[name] !== "";
  return Object.fromEntries(FIELDS.filter(isThere).map((name) => [name, given?.[name]]));
}
